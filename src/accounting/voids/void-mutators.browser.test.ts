import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { sampleSaleLine } from '../../domain/commands/sample-records';
import { defaultStoreLocationId } from '../../domain/records/locations';
import type { Sale, SaleLine } from '../../domain/records/sales';
import { loadEditableVariant, setVariantActive } from '../../inventory/variant-settings';
import { posDatabase } from '../../store/database';
import { testBusinessId, testId, testNow, testStoreId } from '../../store/test-device';
import {
  allocation,
  closeShop,
  firstCustomerId as customerId,
  debtProjection,
  fillDraft,
  openShop,
  payment,
  readBalance,
  readShop,
  sale,
  secondCustomerId,
  shopVariant,
} from '../accounting-fixtures';
import { setSaleDraftLineQuantity, updateSaleDraftDetails } from '../drafts/draft-store';
import { finalizeSale } from '../finalize/finalize-sale';
import { recordSettlement } from '../payments/settlements';
import { openCorrectionDraft, saveCorrection } from './corrections';
import { loadReturnedSince } from './returned-since';
import { loadSaleVoidReview } from './void-inputs';
import { correctDebtEntry, voidSale } from './void-mutators';

afterEach(closeShop);

const nextDay = () => vi.setSystemTime(testNow + 86_400_000);
const reason = 'entry-error' as const;
const sell = async (money: number, quantity = 10, additionalDebtAmount = 0) =>
  (
    await finalizeSale({
      draftId: await fillDraft({ quantity }),
      paymentAmountNow: money,
      paymentMethod: 'cash',
      additionalDebtAmount,
    })
  ).saleId;
const findSale = async (id: string) => (await readShop()).sales.find((sale) => sale.id === id);
const lastCommand = async () => (await posDatabase.syncMutations.orderBy('createdAt').last())?.command;

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openShop(mode));

  test('a voided sale stays, with a mirror image that undoes it', async () => {
    const saleId = await sell(300);
    const { reversalSaleId } = await voidSale({ saleId, reason, note: ' ошибка ' });

    expect(await findSale(saleId)).toMatchObject({
      status: 'voided',
      voidedBySaleId: reversalSaleId,
      paidTotal: 300,
      debtRemaining: 700,
    });
    expect(await findSale(reversalSaleId)).toMatchObject({
      status: 'void-reversal',
      voidsSaleId: saleId,
      note: 'ошибка',
      paidTotal: 0,
      debtRemaining: 0,
    });
    const { payments, stockMovements } = await readShop();
    const reversal = payments.find(({ kind }) => kind === 'void-reversal');
    expect(reversal).toMatchObject({ saleId, amount: 300 });
    const moved = stockMovements.filter(({ refSaleId }) => refSaleId !== null);
    expect(new Set(moved.map(({ lotId, locationId }) => `${lotId} ${locationId}`)).size).toBe(1);
    expect(moved.map(({ quantityDelta }) => quantityDelta).sort()).toEqual([-10, 10]);
    expect(await readBalance()).toEqual({ debt: 0, credit: 0 });
    await expect(voidSale({ saleId, reason })).rejects.toThrow('Эта продажа уже аннулирована.');
  });

  test('pieces that come back are for sale, also when the goods were put away as sold out', async () => {
    const isOffered = async () => (await loadEditableVariant(shopVariant.id)).isActive;
    const saleId = await sell(1_000, 10);
    await setVariantActive(shopVariant.id, false);
    const draftId = await openCorrectionDraft(saleId);
    const corrected = await saveCorrection({ draftId, paymentAmountNow: 900, paymentMethod: 'cash' });
    expect(await isOffered()).toBe(false);
    await voidSale({ saleId: corrected.saleId, reason });
    expect(await isOffered()).toBe(true);

    const returnId = await fillDraft({ saleType: 'return' });
    await setVariantActive(shopVariant.id, false);
    await finalizeSale({
      draftId: returnId,
      paymentAmountNow: 0,
      paymentMethod: null,
      refundMethod: 'cash',
    });
    expect(await isOffered()).toBe(true);
  });

  test('credit that paid for the sale comes back, and pays the next debt', async () => {
    await recordSettlement({ customerId, paymentAmount: 400, paymentMethod: 'cash' });
    const saleId = await sell(0, 3);
    await sell(0, 2);
    expect(await readBalance()).toEqual({ debt: 100, credit: 0 });
    await voidSale({ saleId, reason });
    expect(await readBalance()).toEqual({ debt: 0, credit: 200 });
  });

  test('money without an allocation goes back once', async () => {
    const saleId = await sell(0, 10);
    const [stored] = (await readShop()).sales;
    if (!stored) throw new Error('The sale is there.');
    // As the server may send it: one payment for the whole sale, and no allocation.
    await posDatabase.sales.put({ ...stored, paidTotal: 1_000, debtRemaining: 0 });
    await posDatabase.localPendingChanges.where({ table: 'sales' }).delete();
    await posDatabase.payments.put({
      ...allocation(11, 1, 1_000, testNow),
      id: testId(11),
      saleId,
      customerId,
      dayKey: stored.dayKey,
      kind: 'sale-time',
      method: 'cash',
      note: null,
    });
    await voidSale({ saleId, reason });
    expect(await readBalance()).toEqual({ debt: 0, credit: 0 });
  });

  test('a debt entry gets another amount through a new entry', async () => {
    const saleId = await sell(0, 1, 500);
    const entry = (await readShop()).sales.find(({ id }) => id !== saleId);
    if (!entry) throw new Error('The entry is there.');
    const correct = (amount: number) => correctDebtEntry({ saleId: entry.id, amount, note: 'меньше' });
    await expect(correct(500)).rejects.toThrow(
      'Новая сумма совпадает с текущей. Введите исправленную сумму.',
    );
    await expect(correct(0)).rejects.toThrow('Новая сумма долга должна быть целым числом больше нуля.');
    await expect(correctDebtEntry({ saleId, amount: 5 })).rejects.toThrow(
      'Исправить сумму можно только у долга, добавленного вручную или как арава.',
    );

    const { replacementSaleId } = await correct(700);
    expect(await findSale(entry.id)).toMatchObject({ status: 'voided' });
    expect(await findSale(replacementSaleId)).toMatchObject({
      correctsSaleId: entry.id,
      note: 'Doziv',
      total: 700,
      debtRemaining: 700,
      finalizedAt: testNow + 1,
    });
    expect(await readBalance()).toEqual({ debt: 800, credit: 0 });
  });

  test('the delivery stays owed when its sale is voided, and is named before, whatever was corrected', async () => {
    const saleId = await sell(0, 1, 500);
    expect(await loadSaleVoidReview(saleId)).toMatchObject({ deliveryCharge: 500 });
    const charge = (await readShop()).sales.find(({ id }) => id !== saleId);
    vi.setSystemTime(testNow + 60_000);
    await correctDebtEntry({ saleId: charge?.id ?? '', amount: 700 });
    const draftId = await openCorrectionDraft(saleId);
    const corrected = await saveCorrection({ draftId, paymentAmountNow: 0, paymentMethod: null });
    const anotherSaleId = await sell(0, 2);

    expect(await loadSaleVoidReview(anotherSaleId)).toMatchObject({ deliveryCharge: 0 });
    expect(await loadSaleVoidReview(corrected.saleId)).toMatchObject({ deliveryCharge: 700 });
    await voidSale({ saleId: corrected.saleId, reason });
    expect(await readBalance()).toEqual({ debt: 900, credit: 0 });
  });

  test('money of an earlier day is named before the void, but no debt and no credit of that day', async () => {
    const paidId = await sell(300);
    const owedId = await sell(0, 2);
    expect(await loadSaleVoidReview(paidId)).toMatchObject({ pastPayment: null });
    vi.setSystemTime(testNow + 24 * 3_600_000);
    expect(await loadSaleVoidReview(paidId)).toMatchObject({ pastPayment: { amount: 300 } });
    expect(await loadSaleVoidReview(owedId)).toMatchObject({ pastPayment: null });
  });

  test('what came back since is told of a sale and its corrections, unless they have as many pieces', async () => {
    const returnedSince = async (saleId: string) => (await loadSaleVoidReview(saleId))?.returnedSince;
    const saleId = await sell(1_000);
    vi.setSystemTime(testNow + 1_000);
    const { saleId: returnId } = await finalizeSale({
      draftId: await fillDraft({ saleType: 'return', quantity: 4 }),
      paymentAmountNow: 0,
      paymentMethod: null,
      refundMethod: 'cash',
    });
    vi.setSystemTime(testNow + 2_000);
    const nextId = await sell(900, 9);
    const draftId = await openCorrectionDraft(saleId);
    const paid = { paymentAmountNow: 1_000, paymentMethod: 'cash' } as const;
    const { saleId: correctedId } = await saveCorrection({ draftId, ...paid });
    expect(await returnedSince(correctedId)).toBe(4);
    expect(await returnedSince(nextId)).toBe(0);
    expect(await returnedSince(returnId)).toBe(0);

    const { id: variantId } = shopVariant;
    expect(await loadReturnedSince(correctedId, [{ variantId, quantity: 10 }])).toBe(0);
    expect(await loadReturnedSince(correctedId, [{ variantId, quantity: 6 }])).toBe(4);
    await voidSale({ saleId: returnId, reason });
    expect(await returnedSince(correctedId)).toBe(0);
  });

  test('a correction is one void and one new sale, also for another customer', async () => {
    const saleId = await sell(300);
    const draftId = await openCorrectionDraft(saleId);
    expect(await openCorrectionDraft(saleId)).toBe(draftId);
    await expect(finalizeSale({ draftId, paymentAmountNow: 0, paymentMethod: null })).rejects.toThrow(
      'Исправление оформленной продажи нужно сохранять целиком.',
    );

    const [line] = (await posDatabase.saleDrafts.get(draftId))?.lines ?? [];
    await setSaleDraftLineQuantity(draftId, line?.id ?? '', 4);
    await updateSaleDraftDetails({ draftId, customerId: secondCustomerId });
    const corrected = await saveCorrection({ draftId, paymentAmountNow: 100, paymentMethod: 'cash' });
    expect(corrected.outstandingAmount).toBe(300);
    expect(await findSale(corrected.saleId)).toMatchObject({ correctsSaleId: saleId, status: 'finalized' });
    expect(await readBalance(customerId)).toEqual({ debt: 0, credit: 0 });
    expect(await readBalance(secondCustomerId)).toEqual({ debt: 300, credit: 0 });
    await expect(openCorrectionDraft(saleId)).rejects.toThrow('Эта продажа уже аннулирована.');
  });

  test('a correction may make the sale equal to another one of the day, a new sale may not', async () => {
    await sell(0, 4);
    const saleId = await sell(0, 5);
    const draftId = await openCorrectionDraft(saleId);
    const [line] = (await posDatabase.saleDrafts.get(draftId))?.lines ?? [];
    await setSaleDraftLineQuantity(draftId, line?.id ?? '', 4);
    await saveCorrection({ draftId, paymentAmountNow: 0, paymentMethod: null });
    expect(await readBalance()).toEqual({ debt: 800, credit: 0 });
    await expect(sell(0, 4)).rejects.toThrow('Такая продажа для этого клиента уже оформлена');
  });

  test('a correction that can’t be saved leaves the sale as it was', async () => {
    const saleId = await sell(0);
    const draftId = await openCorrectionDraft(saleId);
    const before = await readShop();
    await expect(
      saveCorrection({ draftId, paymentAmountNow: 0, paymentMethod: null, additionalDebtAmount: 5 }),
    ).rejects.toThrow('Доплату к долгу можно добавить только при оформлении новой продажи.');
    expect(await readShop()).toEqual(before);
    expect((await posDatabase.saleDrafts.get(draftId))?.status).toBe('draft');
  });
});

test('a seller takes back only what was sold today', async () => {
  await openShop('seller');
  const saleId = await sell(0);
  await openCorrectionDraft(saleId);
  nextDay();
  const tooLate =
    'Продавец может аннулировать только сегодняшние продажи. Для старых продаж обратитесь к владельцу.';
  await expect(voidSale({ saleId, reason })).rejects.toThrow(tooLate);
  await expect(openCorrectionDraft(saleId)).rejects.toThrow(tooLate);
});

test('a seller takes back a return though he has sold more than what he knows to have come', async () => {
  await openShop('seller');
  await posDatabase.stockMovements.clear();
  await posDatabase.stockAvailabilityProjections.put({
    ...{ id: testId(95), businessId: testBusinessId, storeId: testStoreId, variantId: shopVariant.id },
    ...{ locationId: defaultStoreLocationId, quantityOnHand: 5, opaqueLotKey: null, updatedAt: 1 },
  });
  const draftId = await fillDraft({ saleType: 'return', quantity: 3 });
  const asCash = { paymentAmountNow: 0, paymentMethod: null, refundMethod: 'cash' } as const;
  const { saleId } = await finalizeSale({ draftId, ...asCash });
  await sell(0, 4);
  await voidSale({ saleId, reason });
  expect(await lastCommand()).toMatchObject({ type: 'sale.void' });
  await expect(sell(0, 2)).rejects.toThrow('не хватает остатка');
});

const elsewhere = { customerId, storeId: testId(9) };

const duplicate = { ...shopVariant, id: testId(81), mergedIntoVariantId: shopVariant.id };
const [tomorrow, yesterday] = ['2026-12-23', '2026-12-21'];
const nobody = { customerId: null };

test.each<[count: number, name: string, returned?: Partial<Sale>, line?: Partial<SaleLine>, sold?: object]>([
  [4, 'by the customer'],
  [10, 'more than he bought then', {}, { quantity: 15 }],
  [0, 'before the sale', { finalizedAt: testNow - 1 }],
  [4, 'on a later day, though entered first', { dayKey: tomorrow, finalizedAt: testNow - 1 }],
  [0, 'on an earlier day, though entered last', { dayKey: yesterday }],
  [0, 'by another customer', { customerId: secondCustomerId }],
  [0, 'by nobody known', nobody],
  [0, 'other goods', {}, { variantId: testId(82) }],
  [4, 'as a duplicate that was merged since', {}, { variantId: duplicate.id }],
  [4, 'by nobody known, as the sale', nobody, {}, nobody],
  [
    4,
    'before its correction for this customer',
    {},
    {},
    { correctsSaleId: testId(3), finalizedAt: testNow + 2 },
  ],
  [0, 'by nobody known on another day', { ...nobody, dayKey: tomorrow }, {}, nobody],
  [0, 'by nobody known in another store', { ...nobody, storeId: testId(9) }, {}, nobody],
])(
  'a void would bring back %i of ten pieces twice: returned %s',
  async (count, _name, returned, line, sold) => {
    await openShop('owner');
    const place = { customerId, dayKey: '2026-12-22', storeId: testStoreId };
    await posDatabase.productVariants.add(duplicate);
    await posDatabase.sales.bulkAdd([
      sale(1, 1_000, testNow, { ...place, ...sold }),
      sale(2, 400, testNow + 1, { ...place, saleType: 'return', originType: 'return', ...returned }),
      sale(3, 1_000, testNow, { ...place, ...nobody, status: 'voided' }),
    ]);
    await posDatabase.saleLines.bulkAdd([
      sampleSaleLine({ id: testId(11), saleId: testId(1), quantity: 10 }),
      sampleSaleLine({ id: testId(12), saleId: testId(2), quantity: 4, ...line }),
    ]);
    expect(await loadSaleVoidReview(testId(1))).toMatchObject({ returnedSince: count });
  },
);

test('a seller reads also what came back in a store whose amounts he does not see', async () => {
  await openShop('seller');
  const saleId = await sell(1_000);
  const returned = { id: testId(8), ...elsewhere, status: 'finalized', saleType: 'return' } as const;
  await posDatabase.customerPurchaseSales.add({ ...returned, finalizedAt: testNow + 1 });
  const { id: variantId } = shopVariant;
  const { storeId } = elsewhere;
  const line = { id: testId(7), saleId: returned.id, storeId, variantId, quantity: 4 };
  await posDatabase.customerPurchaseLines.add(line);
  expect(await loadSaleVoidReview(saleId)).toMatchObject({ returnedSince: 4 });
});

test.each([
  ['has paid', true],
  ['will pay, when it gets to the server,', false],
])('a seller takes back a return that %s a debt in another store', async (_when, isAnswered) => {
  await openShop('seller');
  await posDatabase.table('customerPurchaseSales').add(sale(8, 250, testNow - 1, elsewhere));
  await posDatabase.customerDebtProjections.put(debtProjection(customerId, { outstandingBalance: 250 }));
  const { saleId } = await finalizeSale({
    draftId: await fillDraft({ saleType: 'return', quantity: 2 }),
    paymentAmountNow: 0,
    paymentMethod: null,
    returnResolution: 'debt-offset',
  });
  const [returned] = (await readShop()).payments;
  if (isAnswered) {
    await posDatabase.localPendingChanges.where({ table: 'paymentAllocations' }).delete();
    await posDatabase.customerPurchasePaymentAllocations.add({
      ...allocation(7, 8, 200, returned?.createdAt ?? 0),
      paymentId: returned?.id ?? '',
    });
  }
  await voidSale({ saleId, reason });
  expect(await lastCommand()).toMatchObject({
    payload: { reversalPaymentAllocations: [{ saleId: testId(8), amount: 200 }] },
  });
  const [balance] = (await readShop()).debtProjections;
  expect(balance).toMatchObject({ outstandingBalance: 250, creditBalance: 0 });
});

test('a return pays a debt in another store also after one that was taken back', async () => {
  await openShop('seller');
  await posDatabase.table('customerPurchaseSales').add(sale(8, 250, testNow - 9, elsewhere));
  await posDatabase.customerDebtProjections.put(debtProjection(customerId, { outstandingBalance: 250 }));
  const takenBack = { customerId, saleId: testId(7) };
  await posDatabase.payments.bulkAdd([
    payment(5, 'return-debt-offset', 200, testNow - 8, takenBack),
    payment(6, 'void-reversal', 200, testNow - 7, takenBack),
  ]);
  await posDatabase.customerPurchasePaymentAllocations.add(allocation(5, 8, 200, testNow - 8));
  await posDatabase.paymentAllocations.add(allocation(6, 8, 200, testNow - 7));
  await finalizeSale({
    draftId: await fillDraft({ saleType: 'return' }),
    paymentAmountNow: 0,
    paymentMethod: null,
    returnResolution: 'debt-offset',
  });
  const { paymentAllocations } = await readShop();
  expect(paymentAllocations.map(({ saleId, amount }) => [saleId, amount])).toContainEqual([testId(8), 100]);
});

test('a seller sells for an advance from another store, and takes that back at once', async () => {
  await openShop('seller');
  await posDatabase.customerDebtProjections.put(debtProjection(customerId, { creditBalance: 300 }));
  // What he has paid here is spent there.
  await posDatabase.table('customerPurchaseSales').add(sale(8, 300, testNow - 9, elsewhere));
  await posDatabase.payments.add(payment(5, 'settlement', 300, testNow - 8, { customerId }));
  await posDatabase.customerPurchasePaymentAllocations.add(allocation(5, 8, 300, testNow - 8));
  await posDatabase.customerPurchasePayments.add(payment(6, 'settlement', 300, testNow - 7, elsewhere));
  const saleId = await sell(0, 3);
  expect((await lastCommand())?.payload).not.toHaveProperty('creditOffsetAllocations');
  await voidSale({ saleId, reason });
  expect(await lastCommand()).toMatchObject({
    payload: { creditReleasePayments: [{ amount: 300, note: `sale-correction-credit:${testId(6)}` }] },
  });
});

test('a seller takes back a sale with a delivery that an advance has paid in part', async () => {
  let number = 90_000;
  const uuid = vi.spyOn(crypto, 'randomUUID');
  uuid.mockImplementation(() => testId(--number) as ReturnType<typeof crypto.randomUUID>);
  await openShop('seller');
  await recordSettlement({ customerId, paymentAmount: 100, paymentMethod: 'cash' });
  vi.setSystemTime(testNow + 1_000);
  const saleId = await sell(0, 2, 50);
  await voidSale({ saleId, reason });
  expect(await lastCommand()).toMatchObject({ payload: { creditReleasePayments: [{ amount: 100 }] } });
});

test('without the balance of the customer a seller can’t void, and the owner sends none', async () => {
  await openShop('seller');
  const saleId = await sell(0);
  await posDatabase.customerDebtProjections.clear();
  await posDatabase.localPendingChanges.where({ table: 'customerDebtProjections' }).delete();
  await expect(voidSale({ saleId, reason })).rejects.toThrow(
    'Серверная проекция долга клиента не готова. Обновите данные и повторите аннулирование.',
  );

  await openShop('owner');
  const ownSaleId = await sell(0);
  await posDatabase.customerDebtProjections.clear();
  await posDatabase.localPendingChanges.where({ table: 'customerDebtProjections' }).delete();
  await voidSale({ saleId: ownSaleId, reason });
  expect((await lastCommand())?.payload).not.toHaveProperty('creditOffsetAllocations');
  expect((await readShop()).debtProjections).toEqual([]);
});

test('whose sale was paid while he corrected it reads so in his language, with the way out', async () => {
  await openShop('owner');
  const draftId = await openCorrectionDraft(await sell(0));
  vi.setSystemTime(testNow + 60_000);
  await recordSettlement({ customerId, paymentAmount: 100, paymentMethod: 'cash' });
  const saving = saveCorrection({ draftId, paymentAmountNow: 0, paymentMethod: null });
  const refusal = await saving.catch((error) => error);
  expect(refusal.wordsIn('uz-Latn')).toBe(
    'Keyin qarz toʻlovi yozilgan savdoni hozircha bekor qilib boʻlmaydi. Hali qaytarilmagan tovarni qaytarish mumkin: «Amallar» → «Qaytarish», qanchaga sotilgan boʻlsa, shunchaga. «Pulini berish»ni faqat pul berayotganda tanlang.',
  );
});

test('a sale from before there were stores is corrected in the store that shows it', async () => {
  await openShop('owner');
  const saleId = await sell(0);
  const [stored] = (await readShop()).sales;
  if (!stored) throw new Error('The sale is there.');
  await posDatabase.sales.put({ ...stored, storeId: null });
  await posDatabase.localPendingChanges.where({ table: 'sales' }).delete();

  const draftId = await openCorrectionDraft(saleId);
  expect(await posDatabase.saleDrafts.get(draftId)).toMatchObject({ storeId: testStoreId });
  // As an earlier version left it.
  await posDatabase.saleDrafts.update(draftId, { storeId: null });
  await saveCorrection({ draftId, paymentAmountNow: 0, paymentMethod: null });
  expect(await lastCommand()).toMatchObject({
    type: 'sale.replace',
    baseUpdatedAt: testNow,
    payload: {
      sourceSaleId: saleId,
      replacementRecords: { finalizedDraft: { storeId: testStoreId }, sale: { storeId: testStoreId } },
    },
  });
});
