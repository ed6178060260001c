import { expect, test } from 'vitest';
import { randomBooks } from '../../accounting/report/report-fixtures';
import { periodRangeForPreset } from '../../accounting/report/report-periods';
import { buildReportSummary } from '../../accounting/report/report-summary';
import { sumSoldGoods } from '../../accounting/report/sold-goods';
import { computeProductEarnings } from './product-earnings';

test.each([1, 2, 3])('all products together earned what the report says (shop %d)', (seed) => {
  const { rows } = randomBooks({ seed, operationCount: 600, dayCount: 20 });
  const report = buildReportSummary({
    ...rows,
    products: [],
    variants: [],
    customers: [],
    locale: 'ru',
    range: periodRangeForPreset('all', '2026-12-31'),
  });
  const variantIds = new Set(rows.saleLines.map(({ variantId }) => variantId));
  expect(variantIds.size).toBeGreaterThan(1);
  const goods = sumSoldGoods(rows.sales, rows.saleLines);
  const earnings = [...variantIds].map((id) => computeProductEarnings(new Set([id]), goods));
  const sumOf = (figure: 'revenue' | 'cost' | 'profit') =>
    earnings.reduce((sum, product) => sum + product[figure], 0);
  expect([sumOf('revenue'), sumOf('cost'), sumOf('profit')]).toEqual([
    report.soldTotal,
    report.costOfGoodsSoldTotal,
    report.profitTotal,
  ]);
});
