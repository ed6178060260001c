import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { sampleLot, sampleMovement } from '../../domain/commands/sample-records';
import { posDatabase } from '../../store/database';
import { testId, testNow } from '../../store/test-device';
import { storeAnswered } from '../../sync/exchange/push';
import { discardFailedMutation } from '../../sync/exchange/recovery';
import { loadUnresolvedMutations } from '../../sync/queue/mutation-store';
import { markPushOutcome, markRetryable, sortMutationsByCreation } from '../../sync/queue/mutations';
import { selectPushBatch } from '../../sync/queue/push-batch';
import { closeDevice } from '../../sync/test-modes';
import { savePurchase } from './purchases';
import { voidPurchaseReceipt } from './receipt-voids';
import {
  answerAppVersion,
  correct,
  lineInput,
  locationId,
  openProcurementShop,
  order,
  readBooks,
  receive,
  shopProduct,
  shopVariant,
  startingStock,
  supplierId,
  today,
} from './shop-fixtures';
import { createSupplierPayment, reverseSupplierPayment } from './supplier-payments';
import { saveSupplier } from './suppliers';

afterEach(closeDevice);

const pay = (dayKey = today()) =>
  createSupplierPayment({ supplierId, amountLocal: 50_000, dayKey, note: null });
const takeBack = (paymentId: string, dayKey = today()) =>
  reverseSupplierPayment({ paymentId, dayKey, note: null });

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openProcurementShop(mode));

  test('a payment is taken back once, right after it stands in the account', async () => {
    await expect(
      createSupplierPayment({ supplierId, amountLocal: 0, dayKey: today(), note: null }),
    ).rejects.toThrow('Сумма оплаты должна быть больше нуля.');
    const paymentId = await pay();
    await expect(takeBack(paymentId, '2026-12-21')).rejects.toThrow('Дата сторно не может быть раньше');
    const reversalId = await takeBack(paymentId);
    await expect(takeBack(paymentId)).rejects.toThrow('Эта оплата уже сторнирована.');
    await expect(takeBack(reversalId)).rejects.toThrow('Компенсирующую запись нельзя сторнировать повторно.');
    expect((await readBooks()).payments).toMatchObject([
      { id: paymentId, createdAt: testNow },
      { id: reversalId, originalPaymentId: paymentId, amountLocal: 50_000, createdAt: testNow + 1 },
    ]);
  });

  test('a correction takes the oldest pieces, and adds new ones as a lot of their own', async () => {
    const line = await order({ linkedProductId: shopProduct.id });
    await expect(correct(line, { quantityDeltaPieces: 1 })).rejects.toThrow('не привязана к учетной позиции');
    await receive(line, 10);
    await expect(correct(line, { quantityDeltaPieces: -11 })).rejects.toThrow(
      'Нельзя уменьшить количество сильнее',
    );
    await expect(correct(line, {})).rejects.toThrow('Корректировка должна менять количество или сумму.');

    await correct(line, { quantityDeltaPieces: -startingStock - 1 });
    await correct(line, { quantityDeltaPieces: 3 });
    await correct(line, { amountLocalDelta: -10_000, locationId: null });
    const { onHand, stockMovements, lots, corrections } = await readBooks();
    expect(onHand.get(shopVariant.id)).toBe(12);
    const counted = stockMovements.map(({ quantityDelta, countedOnHand }) => [quantityDelta, countedOnHand]);
    expect(counted).toEqual(
      expect.arrayContaining([
        [-startingStock, 10],
        [-1, 9],
        [3, 12],
      ]),
    );
    expect(lots.at(-1)).toMatchObject({ originType: 'adjustment', unitCost: 20_000 });
    expect(corrections.at(-1)).toMatchObject({ amountLocalDelta: -10_000, variantId: null });
  });
});

test('where two phones have sold the same pieces, a correction adds what came and takes nothing', async () => {
  await openProcurementShop('owner');
  const line = await order({ linkedProductId: shopProduct.id });
  await receive(line, 10);
  const sold = { id: testId(210), lotId: sampleLot().id, quantityDelta: -startingStock - 12 };
  await posDatabase.stockMovements.add(sampleMovement({ ...sold, locationId }));
  await expect(correct(line, { quantityDeltaPieces: -1 })).rejects.toThrow(
    'Недостаточно остатка в выбранной локации.',
  );
  await correct(line, { quantityDeltaPieces: 1 });
  expect((await readBooks()).onHand.get(shopVariant.id)).toBe(-1);
});

test('taking a payment back waits until every phone can read it', async () => {
  await openProcurementShop('owner');
  const paymentId = await pay();
  answerAppVersion({ versionCode: 149, minSupportedAppVersionCode: 148 });
  await expect(takeBack(paymentId)).rejects.toThrow('после обязательного обновления');
  answerAppVersion({ versionCode: 149, minSupportedAppVersionCode: 149 });
  await takeBack(paymentId);
});

test('a purchase, its receipt and a payment wait while the request with their new supplier is lost', async () => {
  await openProcurementShop('owner');
  const newSupplierId = await saveSupplier({ name: 'Чжан', region: 'china', note: null });
  const [lost] = await posDatabase.syncMutations.toArray();
  if (!lost) throw new Error('It is queued.');
  await posDatabase.syncMutations.put(markRetryable(lost, 'network-error', 'Нет связи', testNow));
  const purchaseId = await savePurchase({
    supplierId: newSupplierId,
    mode: 'operational',
    orderedDayKey: today(),
    note: null,
    lines: [lineInput()],
  });
  const purchaseLineId = (await readBooks()).lines[0]?.id ?? '';
  await receive({ purchaseId, purchaseLineId }, 5);
  const paymentId = await createSupplierPayment({
    supplierId: newSupplierId,
    amountLocal: 1,
    dayKey: today(),
    note: null,
  });
  await takeBack(paymentId);

  const mutations = sortMutationsByCreation(await posDatabase.syncMutations.toArray());
  const pendingChanges = await posDatabase.localPendingChanges.toArray();
  expect(mutations).toHaveLength(5);
  expect(selectPushBatch(mutations, pendingChanges, testNow + 2_000)).toEqual([]);
  expect(selectPushBatch(mutations, pendingChanges, testNow + 6_000)).toMatchObject([{ id: lost.id }]);
});

test('a payment and a receipt that were taken back before the server refused them leave nothing', async () => {
  await openProcurementShop('owner');
  await takeBack(await pay());
  await voidPurchaseReceipt(await receive(await order(), 5));
  const entries = (await loadUnresolvedMutations()).filter(({ command }) =>
    ['supplierPayment.create', 'purchase.receive'].includes(command.type),
  );
  const refusal = { status: 'conflict', errorCode: null, errorMessage: null, now: testNow } as const;
  await storeAnswered(entries.map((mutation) => markPushOutcome({ mutation, ...refusal })));

  const { onHand, payments, receipts } = await readBooks();
  expect(onHand.get(shopVariant.id)).toBe(startingStock);
  expect([...payments, ...receipts]).toEqual([]);
  expect(await loadUnresolvedMutations()).toMatchObject([{ command: { type: 'purchase.save' } }]);
});

test('what took back a receipt of new goods is given up with it, and does not undo the one that is entered anew', async () => {
  await openProcurementShop('owner');
  const line = await order({ modelName: 'Куртка' });
  const id = await receive(line, 5);
  await voidPurchaseReceipt(id);
  const refused = (await loadUnresolvedMutations()).find(
    ({ command }) => command.type === 'purchase.receive',
  );
  const refusal = { status: 'rejected', lastErrorCode: 'x', authoritativeRefreshAt: 1 } as const;
  await posDatabase.syncMutations.update(refused?.id ?? '', refusal);
  await discardFailedMutation(refused?.id ?? '', () => undefined);
  await receive(line, 5, { id });
  const { onHand, receipts } = await readBooks();
  expect(onHand.get(receipts[0]?.variantId ?? '')).toBe(5);
});
