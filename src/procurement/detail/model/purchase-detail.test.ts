import { expect, test } from 'vitest';
import { procurementCargoItemSchema } from '../../../domain/records/procurement';
import { storedMutation, testId, testNow } from '../../../store/test-device';
import type { PurchaseBundle } from '../../commands/purchase-bundle';
import {
  nothingMerged,
  testCorrection,
  testPurchase,
  testPurchaseLine,
  testReceipt,
  testShortage,
  testSupplier,
  testSupplierPayment,
} from '../../procurement-fixtures';
import { isArrivalOverdue, type PurchaseDetailRecords, purchaseDetailView } from './purchase-detail';

const cargoItem = (allocatedQuantityPieces: number) =>
  procurementCargoItemSchema.parse({
    id: testId(108),
    cargoId: testId(109),
    purchaseLineId: testId(103),
    allocatedQuantityPieces,
    createdAt: testNow,
    updatedAt: testNow,
  });

/** Ten pieces were ordered and nothing has happened yet. */
function viewOf(bundle: Partial<PurchaseBundle> = {}, records: Partial<PurchaseDetailRecords> = {}) {
  return purchaseDetailView({
    bundle: {
      purchase: testPurchase(),
      lines: [testPurchaseLine()],
      receipts: [],
      shortages: [],
      corrections: [],
      cargoItems: [],
      ...bundle,
    },
    supplier: testSupplier(),
    payments: [],
    cargoes: [],
    blockingMutations: [],
    merges: nothingMerged,
    locationLabels: new Map(),
    ...records,
  });
}

test('void records count as history and for nothing else', () => {
  const view = viewOf({
    receipts: [testReceipt({ voidedAt: testNow })],
    shortages: [testShortage({ voidedAt: testNow })],
  });
  expect(view).toMatchObject({
    status: 'in-transit',
    totalReceivedQuantity: 0,
    totalShortageQuantity: 0,
    hasActiveStockEffect: false,
    deleteRefusal: 'accounting',
  });
  expect(view.lineRows).toMatchObject([
    { remainingQuantity: 10, shortages: [], receipts: [{ id: testId(104) }], lock: 'history' },
  ]);
  expect(view.timelineRows.map((row) => 'isVoided' in row && row.isVoided)).toEqual([
    true,
    true,
    false,
    false,
  ]);
});

test('corrections raise what a line has got, but are counted apart from receipts', () => {
  const view = viewOf({
    receipts: [testReceipt({ receivedQuantityPieces: 4 })],
    shortages: [testShortage({ quantityPieces: 1 })],
    corrections: [testCorrection({ quantityDeltaPieces: 3 })],
  });
  expect(view).toMatchObject({
    totalOrderedQuantity: 10,
    totalReceivedQuantity: 4,
    totalCorrectionQuantity: 3,
    totalShortageQuantity: 1,
    // Nine pieces at 10 CNY: the missing one is not owed.
    supplierContribution: 900_000,
  });
  expect(view.lineRows).toMatchObject([{ receivedQuantity: 7, remainingQuantity: 2, status: 'partial' }]);
});

const archived = { archivedAt: testNow, archiveReason: 'Дубль' };
const refused = storedMutation({}, { id: testId(201), status: 'rejected' });

test.each([
  ['nothing has happened', {}, {}, { deleteRefusal: null, archiveOffered: false }],
  [
    'it is archived',
    { purchase: testPurchase(archived), receipts: [testReceipt()] },
    {},
    { deleteRefusal: 'archived', archiveOffered: false },
  ],
  [
    'the server has refused a change',
    { receipts: [testReceipt()] },
    { blockingMutations: [refused] },
    { deleteRefusal: 'sync', archiveOffered: false },
  ],
  [
    'it comes from the notebook',
    { purchase: testPurchase({ mode: 'historical' }) },
    {},
    { deleteRefusal: 'historical', archiveOffered: true },
  ],
  [
    'its pieces travel in a cargo',
    { cargoItems: [cargoItem(6)] },
    {},
    { deleteRefusal: 'cargo', archiveOffered: false },
  ],
  [
    'its cargo is empty by now',
    { cargoItems: [cargoItem(0)] },
    {},
    { deleteRefusal: 'cargo', archiveOffered: true },
  ],
  [
    'goods have come',
    { receipts: [testReceipt()] },
    {},
    { deleteRefusal: 'accounting', archiveOffered: true },
  ],
])('how a purchase can go when %s', (_, bundle, records, expected) => {
  expect(viewOf(bundle, records)).toMatchObject(expected);
});

test('a line can be taken out while nothing hangs on it and others are left', () => {
  const other = testPurchaseLine({ id: testId(113), createdAt: testNow - 1 });
  const canDelete = (...input: Parameters<typeof viewOf>) =>
    viewOf(...input).lineRows.map((row) => row.canDeleteLine);
  const lines = [testPurchaseLine(), other];
  expect(canDelete()).toEqual([false]);
  expect(canDelete({ lines })).toEqual([true, true]);
  expect(canDelete({ lines, receipts: [testReceipt()] })).toEqual([true, false]);
  expect(canDelete({ lines }, { blockingMutations: [refused] })).toEqual([false, false]);
});

test('the newest event comes first, and those of one moment keep one order', () => {
  const view = viewOf(
    { receipts: [testReceipt({ createdAt: testNow + 1 })] },
    { payments: [testSupplierPayment()] },
  );
  expect(view.timelineRows.map(({ event }) => event)).toEqual([
    'receipt',
    'purchase-created',
    'payment',
    'line-ordered',
  ]);
});

test('a purchase is overdue from the day after it was expected until it is closed', () => {
  const purchase = testPurchase({ estimatedArrivalDayKey: '2026-12-21' });
  expect(isArrivalOverdue(viewOf({ purchase }), '2026-12-21')).toBe(false);
  expect(isArrivalOverdue(viewOf({ purchase }), '2026-12-22')).toBe(true);
  expect(isArrivalOverdue(viewOf({ purchase, receipts: [testReceipt()] }), '2026-12-22')).toBe(false);
  expect(isArrivalOverdue(viewOf(), '2026-12-22')).toBe(false);
});
