import { expect, test } from 'vitest';
import { testId } from '../../../store/test-device';
import {
  noObstacles,
  testPurchase,
  testPurchaseLine,
  testSupplier,
  testSupplierPayment,
} from '../../procurement-fixtures';
import { overviewRows } from '../overview/overview-rows';
import type { ProcurementOverview } from '../overview/procurement-overview';
import { hasReportData, procurementReport, reportFileName } from './procurement-report';

const records = {
  suppliers: [testSupplier(), testSupplier({ id: testId(201), name: 'Чэнь' })],
  purchases: [testPurchase({ orderedDayKey: '2026-11-01' })],
  purchaseLines: [testPurchaseLine()],
  procurementCargoes: [],
  procurementCargoItems: [],
  purchaseReceipts: [],
  purchaseShortages: [],
  supplierPayments: [testSupplierPayment({ dayKey: '2026-12-20' })],
  procurementCorrections: [],
};
const overview: ProcurementOverview = {
  ...records,
  stockLocations: [],
  ...overviewRows(records, noObstacles, 'ru'),
};

const december = { startDayKey: '2026-12-01', endDayKey: '2026-12-31' };
const october = { startDayKey: '2026-10-01', endDayKey: '2026-10-31' };

/** None was ordered in these days. */
const reportOf = (supplierId: string | null, range: typeof december) =>
  procurementReport(overview, { supplierId, range, purchases: [], purchaseIds: new Set() });

test('a payment alone brings its supplier into the report, with all that he is owed today', () => {
  const { summary, supplierRows } = reportOf(null, december);
  expect(hasReportData(summary)).toBe(true);
  expect(summary).toMatchObject({
    purchaseCount: 0,
    paymentTotalsByCurrency: { CNY: 50_000 },
    positiveBalanceTotalsByCurrency: { CNY: 950_000 },
  });
  expect(supplierRows.map(({ supplierId }) => supplierId)).toEqual([testId(101)]);
});

test('a chosen supplier is told of in any days, the others only when something happened', () => {
  expect(reportOf(testId(101), october).summary.positiveBalanceTotalsByCurrency.CNY).toBe(950_000);
  expect(hasReportData(reportOf(null, october).summary)).toBe(false);
  expect(hasReportData(reportOf(testId(201), december).summary)).toBe(false);
});

test.each([
  [null, null, 'procurement-report-all.csv'],
  [null, december, 'procurement-report-2026-12-01-to-2026-12-31.csv'],
  ['abc', null, 'procurement-report-all-abc.csv'],
])('the file for supplier %s and the days %j is called %s', (supplierId, range, name) => {
  expect(reportFileName(supplierId, range)).toBe(name);
});
