import { expect, test } from 'vitest';
import { buildDailySalesRows } from '../../../accounting/report/daily-sales-rows';
import { countReportDays } from '../../../accounting/report/report-days';
import { emptyReportSummary } from '../../../accounting/report/report-fixtures';
import { monthReportRange, periodRangeForPreset } from '../../../accounting/report/report-periods';
import type { SoldVariantRow } from '../../../accounting/report/report-rows';
import type { MovementFigures } from '../../../accounting/report/stock-figures';
import { sampleSale } from '../../../domain/commands/sample-records';
import { addDaysToDayKey } from '../../../domain/format/days';
import type { StockSnapshot } from '../loading/load-stock-snapshot';
import { describeReportTab, type ReportDetailTabKey } from './detail-tabs';
import { profitSharePercent, reportDeltaBadge } from './report-figures';
import { summarizeTrend, trendUnitScale } from './trend';

const plain = (text: string | undefined) => text?.replaceAll('\u00a0', ' ');

const million = 1_000_000;
const sales = [0, 1, 2, 3, 4].map((day) =>
  sampleSale({ dayKey: addDaysToDayKey('2025-03-01', day), total: million }),
);
const march = buildDailySalesRows(
  countReportDays({ sales, saleLines: [], countedPayments: [] }),
  monthReportRange(2025, 3),
  { locale: 'ru' },
);

test.each([
  { today: '2025-03-05', average: million, emptyDayCount: 0, countedDayCount: 5 },
  { today: '2025-04-20', average: 161_290, emptyDayCount: 26, countedDayCount: 31 },
  { today: '2025-02-20', average: million, emptyDayCount: 0, countedDayCount: 5 },
])('on $today the days to come have not been without sales', ({ today, ...figures }) => {
  const trend = summarizeTrend(march, 5 * million, today);
  expect(trend).toMatchObject({ ...figures, max: million, bestDay: { dayKey: '2025-03-01' } });
});

test('a month that is still to come is counted whole', () => {
  const empty = march.map((row) => ({ ...row, grossSalesTotal: 0 }));
  expect(summarizeTrend(empty, 0, '2025-02-20')).toMatchObject({ emptyDayCount: 31, countedDayCount: 31 });
});

test.each([
  [9_999, 'сум', 9_999, '9 999'],
  [10_000, 'тыс. сум', 400, '0'],
  [million, 'млн сум', 1_250_000, '1,3'],
])('a best day of %d is told in %s', (max, unitLabel, value, text) => {
  const scale = trendUnitScale(max, 'ru');
  expect([scale.unitLabel, plain(scale.format(value))]).toEqual([unitLabel, text]);
});

test.each([
  [201, 200, 'up', { tone: 'good', label: '+1%' }],
  [1_004, 1_000, 'up', null],
  [50, -100, 'up', { tone: 'good', label: '+150%' }],
  [0, 500, 'up', { tone: 'bad', label: '−100%' }],
  [80, 100, 'down', { tone: 'good', label: '−20%' }],
  [5, 0, 'up', null],
] as const)('%d after %d, good when it goes %s: %j', (current, previous, goodWhen, badge) => {
  expect(reportDeltaBadge({ current, previous, goodWhen, locale: 'ru' })).toEqual(badge);
});

test('a loss may be many times what was sold', () => {
  expect([-2_500, -3, 0, 510].map((profit) => profitSharePercent(profit, 1_000, 'ru'))).toEqual([
    '−250%',
    '0%',
    '0%',
    '51%',
  ]);
});

const soldVariant = { variantId: '1', quantity: 3 } as SoldVariantRow;
const noStock = { lowStockVariants: [], outOfStockVariants: [], movementRecordCount: 0 };

test.each<{ tab: ReportDetailTabKey; report?: object; stock?: object | null; summary: string }>([
  {
    tab: 'sales',
    report: { salesRowCount: 3, finalizedSalesCount: 2, grossSalesTotal: 1_001 },
    summary: '2 чека · 1 001 сум · средний 501 сум',
  },
  {
    tab: 'settlements',
    report: {
      settlementCustomerRows: [{ paymentCount: 2 }, { paymentCount: 1 }],
      settlementsCollectedTotal: 9,
    },
    summary: '3 оплаты от 2 клиентов · 9 сум',
  },
  // As many pieces came back as were sold, but not of the same goods.
  {
    tab: 'products',
    report: { totalSoldQuantity: 0, topSoldVariants: [soldVariant], grossSalesTotal: 900_000 },
    summary: '0 шт. · 1 позиция · 900 000 сум',
  },
  { tab: 'products', summary: 'За выбранный период записей нет' },
  {
    tab: 'movements',
    stock: {
      movementRecordCount: 4,
      movementSummaryRows: [{ netQuantityDelta: 8 }, { netQuantityDelta: -3 }],
    },
    summary: '4 записи · остаток +5 шт.',
  },
  { tab: 'movements', stock: null, summary: 'Считаем по складу…' },
  { tab: 'stock', stock: null, summary: 'Считаем по складу…' },
  { tab: 'stock', summary: 'Нет дефицита' },
  {
    tab: 'stock',
    stock: { lowStockVariants: [1, 2, 3] },
    summary: '3 позиции заканчиваются, 0 позиций закончились',
  },
])('the tab $tab sums up: $summary', ({ tab, report = {}, stock = {}, summary }) => {
  const figures = stock && ({ ...noStock, ...stock } as unknown as StockSnapshot & MovementFigures);
  const records = {
    report: { ...emptyReportSummary(periodRangeForPreset('today', '2025-03-05')), ...report },
    stock: figures,
    movements: figures,
  };
  const described = describeReportTab(tab, records, 'ru');
  expect(plain(described.summary)).toBe(summary);
  expect(described.count === null).toBe(stock === null);
});
