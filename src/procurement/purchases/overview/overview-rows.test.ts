import { expect, test } from 'vitest';
import { testId, testNow } from '../../../store/test-device';
import {
  noObstacles,
  nothingMerged,
  testCargo,
  testCargoItem,
  testCorrection,
  testPurchase,
  testPurchaseLine,
  testReceipt,
  testShortage,
  testSupplier,
  testSupplierPayment,
} from '../../procurement-fixtures';
import { overviewRows } from './overview-rows';
import type { ProcurementRecords } from './procurement-overview';

const noRecords: ProcurementRecords = {
  suppliers: [],
  procurementCargoes: [],
  procurementCargoItems: [],
  purchases: [],
  purchaseLines: [],
  purchaseReceipts: [],
  purchaseShortages: [],
  supplierPayments: [],
  procurementCorrections: [],
};
/** One order of ten pieces at 10 CNY. */
const oneOrder = {
  suppliers: [testSupplier()],
  purchases: [testPurchase()],
  purchaseLines: [testPurchaseLine()],
};
const archived = { archivedAt: testNow, archiveReason: 'Дубль' };

const rowsOf = (records: Partial<ProcurementRecords>, obstacles: Partial<typeof noObstacles> = {}) =>
  overviewRows({ ...noRecords, ...records }, { ...noObstacles, ...obstacles }, 'ru');

test('a purchase names its two oldest goods and counts the others', () => {
  const purchaseLines = [4, 2, 5, 1, 3].map((place) =>
    testPurchaseLine({
      id: testId(200 + place),
      modelName: `Товар ${place}`,
      color: 'Синий',
      createdAt: place,
    }),
  );
  const [row] = rowsOf({
    ...oneOrder,
    purchaseLines,
    purchaseReceipts: [testReceipt({ purchaseLineId: testId(202) })],
  }).purchaseRows;
  expect(row).toMatchObject({
    items: [{ label: 'Товар 1 · Синий' }, { label: 'Товар 2 · Синий' }],
    hiddenItemCount: 3,
    orderedTotalLocal: 5_000_000,
    status: 'partially-received',
    lineCount: 5,
    receivedLineCount: 1,
  });
});

test('a purchase without its supplier and without lines is still there', () => {
  const [row] = rowsOf({ purchases: [testPurchase()] }).purchaseRows;
  expect(row).toMatchObject({
    supplierName: 'Неизвестный поставщик',
    currency: 'CNY',
    items: [],
    orderedTotalLocal: 0,
    status: 'in-transit',
  });
  expect(row?.searchText).not.toContain('неизвестный');
});

test('what lies in a cargo waits there, and only the rest waits outside it', () => {
  const inCargo = (allocatedQuantityPieces: number) => ({
    ...oneOrder,
    procurementCargoes: [testCargo()],
    procurementCargoItems: [testCargoItem({ allocatedQuantityPieces })],
  });
  const partly = rowsOf({
    ...inCargo(4),
    purchaseReceipts: [testReceipt({ receivedQuantityPieces: 2, cargoItemId: testId(109) })],
    purchaseShortages: [testShortage({ quantityPieces: 1 })],
  });
  expect(partly.unassignedTransitLineRows).toMatchObject([
    { unassignedQuantityPieces: 3, remainingQuantityPieces: 7, shortageQuantityPieces: 1, status: 'partial' },
  ]);
  expect(partly.cargoRows).toMatchObject([
    {
      outstandingQuantityPieces: 4,
      receivedQuantityPieces: 2,
      status: 'partial',
      items: [{ receiveSource: 'cargo', remainingQuantityPieces: 4, unassignedQuantityPieces: 0 }],
    },
  ]);
  const whole = rowsOf(inCargo(10));
  expect(whole.transitLineRows).toHaveLength(1);
  expect(whole.unassignedTransitLineRows).toEqual([]);
});

test('a cargo waits for no pieces that a correction has brought already', () => {
  const corrected = (receivedQuantityPieces: number, cargoes: number[]) =>
    rowsOf({
      ...oneOrder,
      procurementCargoes: cargoes.map((_, index) => testCargo({ id: testId(401 + index) })),
      procurementCargoItems: cargoes.map((allocatedQuantityPieces, index) =>
        testCargoItem({ id: testId(411 + index), cargoId: testId(401 + index), allocatedQuantityPieces }),
      ),
      purchaseReceipts: [testReceipt({ receivedQuantityPieces, cargoItemId: testId(411) })],
      procurementCorrections: [testCorrection({ quantityDeltaPieces: 4 })],
    });
  const closed = corrected(6, [4]);
  expect(closed).toMatchObject({ transitLineRows: [], cargoRows: [{ status: 'received' }] });
  const open = corrected(1, [3, 6]);
  expect(open.cargoRows.map((row) => row.outstandingQuantityPieces)).toEqual([3, 5]);
  expect(open.unassignedTransitLineRows).toEqual([]);
});

test('an archived purchase waits for nothing and leaves its cargo', () => {
  const rows = rowsOf({
    ...oneOrder,
    purchases: [testPurchase(archived)],
    procurementCargoes: [testCargo({ label: 'A-14' })],
    procurementCargoItems: [testCargoItem()],
  });
  expect(rows).toMatchObject({ transitLineRows: [], cargoRows: [], purchaseRows: [{ archivedAt: testNow }] });
  expect(rows.supplierRows).toMatchObject([{ openPurchaseCount: 0, balanceLocal: 1_000_000 }]);
});

test.each([
  ['a name', { label: 'A-14' }, 1],
  ['a price', { totalCostUsd: 1 }, 1],
  ['nothing written down', {}, 0],
])('an empty cargo with %s is listed %3$d times', (_name, fields, count) => {
  const { cargoRows } = rowsOf({ procurementCargoes: [testCargo(fields)] });
  expect(cargoRows.map(({ status }) => status)).toEqual(Array(count).fill('received'));
});

test('what is expected first stands first, and what has no day after it', () => {
  const order = (number: number, estimatedArrivalDayKey: string | null, orderedDayKey = '2026-12-20') => ({
    purchase: testPurchase({ id: testId(number), estimatedArrivalDayKey, orderedDayKey }),
    line: testPurchaseLine({
      id: testId(number + 50),
      purchaseId: testId(number),
      modelName: `Товар ${number}`,
    }),
  });
  const orders = [
    order(209, null),
    order(210, null),
    order(203, '2026-12-28'),
    order(204, null, '2026-12-10'),
    order(202, '2026-12-25'),
  ];
  const { transitLineRows } = rowsOf({
    purchases: orders.map(({ purchase }) => purchase),
    purchaseLines: orders.map(({ line }) => line),
  });
  expect(transitLineRows.map(({ modelName }) => modelName)).toEqual(
    [202, 203, 204, 209, 210].map((number) => `Товар ${number}`),
  );
});

test('a refused change and a merged product are told of the line and of its cargo', () => {
  const records = {
    ...oneOrder,
    purchaseLines: [testPurchaseLine({ linkedProductId: testId(301), linkedVariantId: testId(302) })],
    procurementCargoes: [testCargo()],
    procurementCargoItems: [testCargoItem()],
  };
  const told = { hasBlockingSyncIssue: true, hasMergedCatalogLink: true };
  const rows = rowsOf(records, {
    blockedRecordIds: new Set([testId(103)]),
    idsBlockedForEdits: new Set([testId(103)]),
    merges: { ...nothingMerged, mergedVariantIds: new Set([testId(302)]) },
  });
  expect(rows.transitLineRows).toMatchObject([told]);
  expect(rows.cargoRows).toMatchObject([{ hasBlockingSyncIssue: true, items: [told] }]);
});

test('whom we owe most stands first; an inactive supplier has no row', () => {
  const suppliers = [1, 2, 3, 4].map((place) =>
    testSupplier({ id: testId(200 + place), name: `Поставщик ${place}`, isActive: place !== 4 }),
  );
  const supplierPayments = [testSupplierPayment({ supplierId: testId(201) })];
  const { supplierRows, debtTotals } = rowsOf({
    suppliers,
    supplierPayments,
    purchases: [testPurchase({ supplierId: testId(203) })],
    purchaseLines: [testPurchaseLine()],
  });
  expect(supplierRows.map(({ supplierName, balanceLocal }) => [supplierName, balanceLocal])).toEqual([
    ['Поставщик 3', 1_000_000],
    ['Поставщик 2', 0],
    ['Поставщик 1', -50_000],
  ]);
  // What he owes us pays nobody else.
  expect(debtTotals).toEqual([{ currency: 'CNY', amount: 1_000_000 }]);
});
