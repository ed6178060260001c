import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  purchaseLineSchema,
  purchaseSchema,
  supplierPaymentSchema,
  supplierSchema,
} from '../../domain/records/procurement';
import { buildSettings } from '../../platform/build-settings';
import { testCorrection, testReceipt } from '../../procurement/procurement-fixtures';
import { posDatabase } from '../../store/database';
import { signInOnDevice, testId, testNow } from '../../store/test-device';
import { markRetryable, sortMutationsByCreation } from './mutations';
import { selectPushBatch } from './push-batch';
import { registerSyncRun } from './queue';
import { type CommandRequest, requireAuthSession } from './sync-command';
import { writeChange } from './write-change';

const times = { businessId: null, createdAt: testNow, updatedAt: testNow, note: null };
const supplier = supplierSchema.parse({
  ...times,
  id: testId(70),
  name: 'Ли',
  searchText: 'ли',
  region: 'china',
  currency: 'CNY',
  isActive: true,
});
const purchase = purchaseSchema.parse({
  ...times,
  id: testId(71),
  supplierId: supplier.id,
  mode: 'operational',
  orderedDayKey: '2026-12-22',
  orderedAt: testNow,
});
const line = purchaseLineSchema.parse({
  ...times,
  id: testId(72),
  purchaseId: purchase.id,
  modelName: 'Куртка',
  category: null,
  color: null,
  sizeRangeText: null,
  piecesPerPack: 1,
  orderedQuantityPieces: 10,
  orderedUnitPriceLocal: 600_000,
  linkedProductId: null,
  linkedVariantId: null,
});
const supplierPayment = supplierPaymentSchema.parse({
  ...times,
  id: testId(73),
  supplierId: supplier.id,
  originalPaymentId: null,
  dayKey: '2026-12-22',
  amountLocal: 100,
});
const cargoItem = {
  ...times,
  id: testId(75),
  cargoId: testId(74),
  purchaseLineId: line.id,
  allocatedQuantityPieces: 4,
};
const cargo = { ...times, id: testId(74), cargoKind: 'bag' as const, label: null, totalCostUsd: 0 };
const ofLine = { purchaseId: purchase.id, purchaseLineId: line.id };
const shortage = {
  ...{ ...times, id: testId(77), purchaseId: purchase.id, purchaseLineId: line.id, quantityPieces: 3 },
  ...{ dayKey: '2026-12-22' as const, shortageAt: testNow, voidedAt: null },
};
const reversalPayment = {
  ...supplierPayment,
  id: testId(76),
  kind: 'reversal' as const,
  originalPaymentId: supplierPayment.id,
};

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: testNow });
  vi.spyOn(buildSettings, 'apiBaseUrl', 'get').mockReturnValue('https://server.test');
  registerSyncRun(async () => undefined);
  await signInOnDevice();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

async function enter(request: CommandRequest): Promise<void> {
  await writeChange(await requireAuthSession(), async () => ({ commands: [request], result: undefined }));
}

const saveSupplier: CommandRequest = { type: 'supplier.upsert', payload: { supplier } };
const savePurchase: CommandRequest = { type: 'purchase.save', payload: { purchase, lines: [line] } };
const changeSupplier: CommandRequest = { ...saveSupplier, baseUpdatedAt: testNow };
const pay: CommandRequest = { type: 'supplierPayment.create', payload: { supplierPayment } };

test.each<[string, CommandRequest, CommandRequest]>([
  ['a purchase waits for its new supplier', saveSupplier, savePurchase],
  ['a payment waits for its new supplier', saveSupplier, pay],
  [
    'a supplier changes only after the purchase that was made over him',
    { type: 'purchase.save', payload: { purchase, lines: [line], supplierBaseUpdatedAt: testNow } },
    changeSupplier,
  ],
  ['a payment waits for the purchase that it pays', savePurchase, pay],
  [
    'a cargo waits for the purchase of its goods',
    savePurchase,
    { type: 'cargo.save', payload: { cargo, items: [cargoItem] } },
  ],
  [
    'a cargo waits for the void of the receipt that had brought its pieces',
    {
      type: 'purchase.void-receipt',
      payload: { purchase, receipt: testReceipt(ofLine), cargoItem: null, reversalMovement: null },
    },
    { type: 'cargo.save', payload: { cargo, items: [cargoItem] } },
  ],
  [
    'a cargo waits for the correction that says how many pieces are still to come',
    {
      type: 'procurement.correct',
      payload: {
        purchase,
        correction: testCorrection({ ...ofLine, quantityDeltaPieces: -4 }),
        lot: null,
        movements: [],
      },
    },
    { type: 'cargo.save', payload: { cargo, items: [cargoItem] } },
  ],
  [
    'a shortage waits for the cargo that its pieces were taken out of',
    { type: 'cargo.save', payload: { cargo, items: [cargoItem] } },
    { type: 'purchase.record-shortage', payload: { purchase, shortage } },
  ],
  [
    'the reversal waits for its payment',
    pay,
    { type: 'supplierPayment.reverse', payload: { reversalPayment } },
  ],
])('%s', async (_name, first, second) => {
  await enter(first);
  const [lost] = await posDatabase.syncMutations.toArray();
  if (!lost) throw new Error('It is queued.');
  await posDatabase.syncMutations.put(markRetryable(lost, 'network-error', 'Нет связи', testNow));
  await enter(second);

  const mutations = sortMutationsByCreation(await posDatabase.syncMutations.toArray());
  const pendingChanges = await posDatabase.localPendingChanges.toArray();
  const batchAt = (now: number) =>
    selectPushBatch(mutations, pendingChanges, now).map(({ command }) => command.type);
  expect(batchAt(testNow + 2_000)).toEqual([]);
  expect(batchAt(testNow + 6_000)).toEqual([first.type]);
});

test('a purchase that is entered anew does not wait for what was refused for want of it', async () => {
  await enter({ type: 'purchase.set-estimated-arrival', payload: { purchase }, baseUpdatedAt: testNow });
  await posDatabase.syncMutations.toCollection().modify({ status: 'conflict' });
  await enter(savePurchase);
  const mutations = sortMutationsByCreation(await posDatabase.syncMutations.toArray());
  const pendingChanges = await posDatabase.localPendingChanges.toArray();
  const batch = selectPushBatch(mutations, pendingChanges, testNow + 2_000);
  expect(batch.map(({ command }) => command.type)).toEqual(['purchase.save']);
});
