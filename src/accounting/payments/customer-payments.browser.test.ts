import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { hashCommandPayload } from '../../domain/commands/payload-hash';
import { toDayKey } from '../../domain/format/days';
import type { UiLocale } from '../../domain/text/translate';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { persistentStore } from '../../platform/key-value-store';
import { posDatabase } from '../../store/database';
import { testId, testNow, testStoreId } from '../../store/test-device';
import { answerRequests } from '../../sync/test-network';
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
} from '../accounting-fixtures';
import { finalizeSale } from '../finalize/finalize-sale';
import { isImportedOpeningCredit } from '../ledger/reversal-links';
import { voidSale } from '../voids/void-mutators';
import { recordCreditPayout, voidCreditPayout } from './credit-payouts';
import { voidSettlement } from './settlement-voids';
import { recordSettlement } from './settlements';

afterEach(closeShop);

const at = (milliseconds: number) => vi.setSystemTime(testNow + milliseconds);
const sell = async (quantity: number) =>
  finalizeSale({ draftId: await fillDraft({ quantity }), paymentAmountNow: 0, paymentMethod: null });
const settle = (paymentAmount: number, note?: string) =>
  recordSettlement({ customerId, paymentAmount, paymentMethod: 'cash', ...(note && { note }) });
const takeBackIntoBalance = async () =>
  finalizeSale({
    draftId: await fillDraft({ saleType: 'return' }),
    paymentAmountNow: 0,
    paymentMethod: null,
    returnResolution: 'debt-offset',
  });

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openShop(mode));

  test('a settlement pays the oldest sales and leaves its rest as credit', async () => {
    await sell(2);
    at(1);
    await sell(4);
    expect(await settle(500)).toMatchObject({
      remainingOutstanding: 100,
      balanceAfter: 100,
      allocationCount: 2,
    });
    expect(await settle(150)).toMatchObject({
      remainingOutstanding: 0,
      balanceAfter: -50,
      allocationCount: 1,
    });
    expect(await readBalance()).toEqual({ debt: 0, credit: 50 });
  });

  test('the same settlement twice a day is refused, until the first is voided', async () => {
    const { paymentId } = await settle(100);
    at(60_000);
    await expect(settle(100)).rejects.toThrow(
      'Такое погашение долга для этого клиента уже записано сегодня в 17:00. Совпадают клиент, сумма, способ оплаты и распределение по долгам.',
    );
    await settle(100, 'второй раз');
    await voidSettlement(paymentId);
    await settle(100);
    expect(await readBalance()).toEqual({ debt: 0, credit: 200 });
  });

  test('two taps at once take or hand out money once', async () => {
    const payOut = () => recordCreditPayout({ customerId, amount: 100, method: 'cash' });
    for (const tap of [() => settle(100), payOut]) {
      const taps = await Promise.allSettled([tap(), tap()]);
      expect(taps.map(({ status }) => status).sort()).toEqual(['fulfilled', 'rejected']);
    }
    expect(await readBalance()).toEqual({ debt: 0, credit: 0 });
  });

  test('no typed note turns money in the till into something else', async () => {
    await settle(500_000, 'Стартовый кредит (импорт)');
    const [payment] = (await readShop()).payments;
    expect(payment?.note).toBe('«Стартовый кредит (импорт)»');
    expect(payment && isImportedOpeningCredit(payment)).toBe(false);
  });

  test('a payout hands out credit once, whatever the clocks of the other phones said', async () => {
    at(1_000);
    const { paymentId } = await settle(150);
    at(5_000);
    await takeBackIntoBalance();
    at(9_000);
    await voidSettlement(paymentId);
    at(7_000);
    const payout = { customerId, amount: 100, method: 'cash' } as const;
    expect(await recordCreditPayout(payout)).toMatchObject({ creditAfter: 0 });
    expect(await readBalance()).toEqual({ debt: 0, credit: 0 });
    await expect(recordCreditPayout(payout)).rejects.toThrow(
      'Сумма выдачи больше аванса клиента. Обновите данные и повторите.',
    );
  });

  test('what is handed out leaves today, also when the phone that took it was days ahead', async () => {
    at(3 * 86_400_000);
    await settle(100);
    at(0);
    const { paymentId } = await recordCreditPayout({ customerId, amount: 100, method: 'cash' });
    expect((await readShop()).payments.find(({ id }) => id === paymentId)?.dayKey).toBe(toDayKey(testNow));
  });

  test('a voided payout gives the credit back, which pays what is owed by then', async () => {
    await settle(100);
    const { paymentId } = await recordCreditPayout({ customerId, amount: 80, method: 'cash' });
    at(10);
    await sell(1);
    expect(await readBalance()).toEqual({ debt: 80, credit: 0 });
    await voidCreditPayout(paymentId);
    expect(await readBalance()).toEqual({ debt: 0, credit: 0 });
    await expect(voidCreditPayout(paymentId)).rejects.toThrow('Эта выдача аванса уже аннулирована.');
  });

  test('a return voided in the same moment takes its credit back', async () => {
    const { saleId } = await takeBackIntoBalance();
    expect(await readBalance()).toEqual({ debt: 0, credit: 100 });
    await voidSale({ saleId, reason: 'entry-error' });
    expect(await readBalance()).toEqual({ debt: 0, credit: 0 });
  });

  test('credit pays all of a debt, also when an old payment for it has no allocation', async () => {
    await settle(600);
    const { paymentId } = await recordCreditPayout({ customerId, amount: 600, method: 'cash' });
    // The server sends a sale of 1,000, of which 400 were paid at once.
    const old = sale(90, 1_000, 1, { customerId, paidTotal: 400, debtRemaining: 600 });
    await posDatabase.sales.add(old);
    await posDatabase.payments.add(payment(91, 'sale-time', 400, 1, { customerId, saleId: old.id }));
    await posDatabase.localPendingChanges.where({ table: 'customerDebtProjections' }).delete();
    await posDatabase.customerDebtProjections.where({ customerId }).modify({ outstandingBalance: 600 });
    expect(await readBalance()).toEqual({ debt: 600, credit: 0 });

    await voidCreditPayout(paymentId);
    expect(await readBalance()).toEqual({ debt: 0, credit: 0 });
  });

  test('nobody pays who is hidden or gone', async () => {
    await posDatabase.customers.update(customerId, { deletedAt: 1 });
    await expect(settle(100)).rejects.toThrow('Этот клиент уже скрыт и недоступен для новых операций.');
    await posDatabase.customers.delete(customerId);
    await expect(settle(100)).rejects.toThrow('Клиент не найден.');
    expect((await readShop()).payments).toEqual([]);
  });
});

const refusalOf = (write: Promise<unknown>, locale: UiLocale) =>
  write.catch((error: unknown) => localizedValidationMessage(error, locale, ''));

describe('with a server', () => {
  test('a settlement waits as one command, together with the balance that it leaves', async () => {
    await openShop('seller');
    await posDatabase.customerDebtProjections.put(debtProjection(customerId, { outstandingBalance: 300 }));
    const { paymentId, balanceAfter } = await settle(400);
    expect(balanceAfter).toBe(-100);

    const [mutation] = await posDatabase.syncMutations.toArray();
    expect(mutation?.command).toMatchObject({
      type: 'payment.settle',
      payload: {
        payment: {
          id: paymentId,
          storeId: testStoreId,
          recordedByUserId: testId(4),
          recordedByRole: 'seller',
          amount: 400,
        },
        // This phone knows of no open sale: the server spreads the money.
        paymentAllocations: [],
      },
    });
    expect(mutation?.command.payload).not.toHaveProperty('creditOffsetAllocations');
    expect(mutation && hashCommandPayload(mutation.command)).toBe(mutation?.command.payloadHash);
    expect(await posDatabase.payments.count()).toBe(0);
    expect((await readShop()).debtProjections.find((row) => row.customerId === customerId)).toMatchObject({
      outstandingBalance: 0,
      creditBalance: 100,
    });
  });

  test.each([
    { change: 'pays', make: () => settle(50_000), balance: -150_000 },
    { change: 'brings goods back', make: takeBackIntoBalance, balance: -100_100 },
  ])('a customer $change although his balance is below nothing, and keeps it', async ({ make, balance }) => {
    await openShop('seller');
    await posDatabase.customerDebtProjections.put(
      debtProjection(customerId, { outstandingBalance: -100_000 }),
    );
    await make();
    const shown = (await readShop()).debtProjections.find((row) => row.customerId === customerId);
    expect(shown && shown.outstandingBalance - shown.creditBalance).toBe(balance);
  });

  test('a seller hands out what was paid in another store, on a phone whose clock was ahead', async () => {
    await openShop('seller');
    await posDatabase.customerDebtProjections.put(debtProjection(customerId, { creditBalance: 100 }));
    const elsewhere = { customerId, storeId: testId(9) };
    await posDatabase.customerPurchasePayments.add(
      payment(8, 'settlement', 100, testNow + 60_000, elsewhere),
    );
    await recordCreditPayout({ customerId, amount: 100, method: 'cash' });
    const [mutation] = await posDatabase.syncMutations.toArray();
    expect(mutation?.command.payload).toMatchObject({ payment: { createdAt: testNow + 60_001 } });
  });

  test('a seller takes money for what another store’s money has not paid yet', async () => {
    await openShop('seller');
    await posDatabase.customerDebtProjections.put(debtProjection(customerId, { outstandingBalance: 140 }));
    const here = { customerId, storeId: testStoreId };
    await posDatabase.sales.bulkAdd([sale(5, 100, testNow - 9, here), sale(6, 100, testNow - 8, here)]);
    const elsewhere = { customerId, storeId: testId(9) };
    await posDatabase.customerPurchasePayments.add(payment(8, 'settlement', 60, testNow - 7, elsewhere));
    await posDatabase.paymentAllocations.add(allocation(8, 5, 60, testNow - 7));
    await settle(100);
    const [mutation] = await posDatabase.syncMutations.toArray();
    expect(mutation?.command.payload).toMatchObject({
      paymentAllocations: [
        { saleId: testId(5), amount: 40 },
        { saleId: testId(6), amount: 60 },
      ],
    });
  });

  test('a customer whose balance never came can pay, but gets no payout', async () => {
    await openShop('owner');
    await posDatabase.customerDebtProjections.clear();
    expect(await settle(100)).toMatchObject({ balanceAfter: -100 });
    expect((await readShop()).debtProjections).toEqual([]);
    await expect(recordCreditPayout({ customerId, amount: 1, method: 'cash' })).rejects.toThrow(
      'Баланс клиента ещё не загружен. Обновите данные и повторите.',
    );
  });

  test.each([
    ['ru', 'Нет связи с сервером. Чтобы аннулировать выдачу аванса, подключите телефон к интернету'],
    ['uz-Latn', 'Server bilan aloqa yoʻq. Avans berilishini bekor qilish uchun telefonni'],
  ] as const)(
    'whoever takes a payout back before the phone has asked the server reads in %s what it needs',
    async (locale, reason) => {
      await openShop('owner');
      await settle(100);
      const { paymentId } = await recordCreditPayout({ customerId, amount: 100, method: 'cash' });
      persistentStore.remove('quillet.capability.customer-credit-return');
      answerRequests(() => Promise.reject(new TypeError('Failed to fetch')));
      expect(await refusalOf(voidCreditPayout(paymentId), locale)).toContain(reason);
    },
  );

  test('whoever reads Uzbek learns as well why a payout does not fit the books', async () => {
    await openShop('owner');
    await settle(100);
    const payOut = (amount: number) => recordCreditPayout({ customerId, amount, method: 'cash' });
    expect(await refusalOf(payOut(101), 'uz-Latn')).toMatch(/^Mijozning avansi bu summadan kam\./);
    const { paymentId } = await payOut(100);
    await voidCreditPayout(paymentId);
    expect(await refusalOf(voidCreditPayout(paymentId), 'uz-Latn')).toContain('allaqachon bekor qilingan');
    await posDatabase.customerDebtProjections.clear();
    await posDatabase.localPendingChanges.where({ table: 'customerDebtProjections' }).delete();
    expect(await refusalOf(payOut(100), 'uz-Latn')).toMatch(/^Mijoz balansi hali yuklanmagan\./);
  });

  test('only the owner takes payments back', async () => {
    await openShop('seller');
    const { paymentId } = await settle(100);
    await expect(voidSettlement(paymentId)).rejects.toThrow(
      'Только владелец может аннулировать погашение долга.',
    );
  });
});
