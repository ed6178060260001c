import { expect, test } from 'vitest';
import { randomSource } from '../../../tests/random';
import { addDaysToDayKey } from '../../domain/format/days';
import { computeSaleBalances, totalOutstanding } from '../ledger/customer-ledger';
import { countMovementDays } from './movement-days';
import { rowsOfPeriod } from './period-sales';
import { type DiaryEntry, firstDay, randomBooks } from './report-fixtures';
import { customReportRange, periodRangeForPreset, type ReportRange } from './report-periods';
import { buildReportSummary } from './report-summary';
import type { ReportSummary } from './report-summary-types';
import { buildMovementFigures, type MovementFigures } from './stock-figures';

const goods = { products: [], variants: [], customers: [], locale: 'ru' } as const;
const dayCount = 20;

type Figures = Record<string, number>;

function recount(diary: readonly DiaryEntry[], { startDayKey, endDayKey }: ReportRange): Figures {
  const figures: Figures = {};
  for (const { dayKey, figure, amount } of diary) {
    if (dayKey >= startDayKey && dayKey <= endDayKey) figures[figure] = (figures[figure] ?? 0) + amount;
  }
  return withoutZeros(figures);
}

function figuresOf(summary: ReportSummary & MovementFigures): Figures {
  const totals = Object.entries(summary).filter(([, value]) => typeof value === 'number');
  return withoutZeros(
    Object.fromEntries([
      ...totals,
      ...summary.collectedByMethodRows.map((row) => [`by ${row.method}`, row.amountTotal]),
      ...summary.settlementCustomerRows.map((row) => [`settled by ${row.customerId}`, row.amountTotal]),
      ...summary.sellerRows.map((row) => [`sold by ${row.key}`, row.grossSalesTotal]),
      ...summary.sellerRows.map((row) => [`earned by ${row.key}`, row.profitTotal]),
      ...summary.expenseCategoryRows.map((row) => [`spent on ${row.categoryKey}`, row.amountTotal]),
      ...summary.movementSummaryRows.map((row) => [`moved by ${row.movementType}`, row.netQuantityDelta]),
    ]),
  );
}

const withoutZeros = (figures: Figures): Figures =>
  Object.fromEntries(Object.entries(figures).filter(([, amount]) => amount !== 0));

test.each([1, 2, 3, 4, 5])('any period adds up to what happened in it (shop %d)', (seed) => {
  const { rows, diary, owedNow } = randomBooks({ seed, operationCount: 600, dayCount });
  expect(totalOutstanding(computeSaleBalances(rows))).toBe(owedNow);
  const random = randomSource(seed);
  const ranges = Array.from({ length: 12 }, (_, days) => {
    const start = addDaysToDayKey(firstDay, random.upTo(dayCount - days));
    return customReportRange(start, addDaysToDayKey(start, days));
  });
  for (const range of [periodRangeForPreset('all', '2026-12-31'), ...ranges]) {
    const summary = buildReportSummary({ ...goods, ...rows, range });
    const days = countMovementDays(rowsOfPeriod(rows.stockMovements, range));
    const movements = buildMovementFigures({ ...goods, days, newest: [] }, 'ru');
    expect(figuresOf({ ...summary, ...movements })).toEqual(recount(diary, range));
    for (const { dayKey, ...day } of summary.dailySalesRows) {
      const told = recount(diary, customReportRange(dayKey, dayKey));
      expect([day.salesCount, day.grossSalesTotal, day.collectedTotal]).toEqual([
        told.finalizedSalesCount ?? 0,
        told.grossSalesTotal ?? 0,
        told.collectedTotal ?? 0,
      ]);
    }
  }
});
