import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import {
  allocation,
  closeShop,
  firstCustomerId as customerId,
  fillDraft,
  openShop,
  payment,
  sale,
} from '../../accounting/accounting-fixtures';
import { setSaleDraftLineQuantity } from '../../accounting/drafts/draft-store';
import { buildDebtEntry } from '../../accounting/finalize/debt-entries';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import { localOwnerFinalizerFields } from '../../accounting/ledger/finalizer';
import { recordCreditPayout, voidCreditPayout } from '../../accounting/payments/credit-payouts';
import { voidSettlement } from '../../accounting/payments/settlement-voids';
import { recordSettlement } from '../../accounting/payments/settlements';
import { openCorrectionDraft, saveCorrection } from '../../accounting/voids/corrections';
import { voidSale } from '../../accounting/voids/void-mutators';
import { toDayKey } from '../../domain/format/days';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { computeCurrentStoreContext } from '../../store/store-context';
import { testId, testNow, testStoreId } from '../../store/test-device';
import { createExpense, deleteExpense } from '../expenses/expense-mutators';
import { loadTodayRecords } from './load-today-records';
import { buildTodayViewModel } from './today-view-model';
import type { TodayViewModel } from './today-view-model-types';

afterEach(closeShop);

const dayKey = toDayKey(testNow);
const laterBy = (milliseconds: number) => vi.setSystemTime(testNow + milliseconds);
const reason = 'entry-error' as const;

async function readDay({ isOwner = true } = {}): Promise<TodayViewModel> {
  const pendingChanges = await loadOverlayPendingChanges();
  return buildTodayViewModel({
    dayKey,
    pendingChanges,
    records: await loadTodayRecords(dayKey, pendingChanges),
    currentStoreContext: await computeCurrentStoreContext(),
    isOwner,
    locale: 'ru',
  });
}

async function sell(quantity: number, paymentAmountNow: number): Promise<string> {
  const { saleId } = await finalizeSale({
    draftId: await fillDraft({ quantity }),
    paymentAmountNow,
    paymentMethod: paymentAmountNow > 0 ? 'cash' : null,
  });
  return saleId;
}

async function takeBack(quantity: number, returnResolution: 'cash' | 'debt-offset'): Promise<string> {
  const { saleId } = await finalizeSale({
    draftId: await fillDraft({ saleType: 'return', quantity }),
    paymentAmountNow: 0,
    paymentMethod: null,
    refundMethod: returnResolution === 'cash' ? 'cash' : null,
    returnResolution,
  });
  return saleId;
}

const settle = async (paymentAmount: number) =>
  (await recordSettlement({ customerId, paymentAmount, paymentMethod: 'cash' })).paymentId;

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openShop(mode));

  test('a sale on debt counts whole as sold, and not at all once it is void', async () => {
    expect(await readDay()).toMatchObject({ isActive: false, soldTotal: 0, sales: [] });
    const saleId = await sell(3, 100);
    const day = await readDay();
    expect(day).toMatchObject({
      isActive: true,
      soldTotal: 300,
      salePaymentsCollectedToday: 100,
      outstandingCreatedToday: 200,
      totalSoldQuantityToday: 3,
      owner: { moneyAfterExpenses: 100, costOfGoods: 180, profitAfterExpenses: 120 },
      sales: [
        {
          id: saleId,
          customerName: 'Клиент 1',
          debtLabel: 'Долг 200 сум',
          isPendingSync: mode === 'owner',
          canVoid: true,
          canCorrect: true,
        },
      ],
    });

    await voidSale({ saleId, reason });
    expect(await readDay()).toMatchObject({
      isActive: true,
      soldTotal: 0,
      salePaymentsCollectedToday: 0,
      outstandingCreatedToday: 0,
      voidedSalesCount: 1,
      allSoldVariantsToday: [],
      owner: { moneyAfterExpenses: 0, profitAfterExpenses: 0 },
      sales: [],
      voidedSales: [
        {
          id: saleId,
          debtLabel: 'Аннулирована',
          canVoid: false,
          canCorrect: false,
          hasOutstandingDebt: false,
        },
      ],
    });
  });

  test('a return lowers what was sold; only what was paid out lowers the money', async () => {
    await sell(5, 500);
    await takeBack(1, 'cash');
    await takeBack(2, 'debt-offset');
    const day = await readDay();
    expect(day).toMatchObject({
      soldTotal: 200,
      salePaymentsCollectedToday: 500,
      returnCashRefundsToday: 100,
      returnSalesCount: 2,
      finalizedSalesCount: 1,
      totalSoldQuantityToday: 2,
      owner: { moneyAfterExpenses: 400 },
    });
    expect(day.returns.map(({ debtLabel, canCorrect }) => [debtLabel, canCorrect]).sort()).toEqual([
      ['Выдано клиенту', false],
      ['Оставлено авансом', false],
    ]);
  });

  test('a settlement pays the debt of its sale, and a void takes both back', async () => {
    await sell(2, 0);
    laterBy(1);
    const paymentId = await settle(150);
    expect(await readDay()).toMatchObject({
      outstandingCreatedToday: 200,
      sales: [{ debtLabel: 'Долг 50 сум' }],
      owner: {
        settlementsCollectedToday: 150,
        moneyAfterExpenses: 150,
        settlementRows: [{ paymentId, customerName: 'Клиент 1', amountLabel: '150 сум' }],
      },
    });
    laterBy(2);
    await voidSettlement(paymentId);
    expect(await readDay()).toMatchObject({
      sales: [{ debtLabel: 'Долг 200 сум' }],
      owner: { settlementsCollectedToday: 0, moneyAfterExpenses: 0, settlementRows: [] },
    });
  });

  test('an advance that came in and went out again leaves no money, but a day with business', async () => {
    await settle(100);
    laterBy(1);
    const { paymentId } = await recordCreditPayout({ customerId, amount: 100, method: 'cash' });
    expect(await readDay()).toMatchObject({
      isActive: true,
      creditPayoutsToday: 100,
      owner: { settlementsCollectedToday: 100, moneyAfterExpenses: 0 },
    });
    laterBy(2);
    await voidCreditPayout(paymentId);
    expect(await readDay()).toMatchObject({ creditPayoutsToday: 0, owner: { moneyAfterExpenses: 100 } });
  });

  test('a corrected sale counts once, and says what was changed', async () => {
    const sourceId = await sell(5, 500);
    laterBy(60_000);
    const draftId = await openCorrectionDraft(sourceId);
    const [line] = (await posDatabase.saleDrafts.get(draftId))?.lines ?? [];
    await setSaleDraftLineQuantity(draftId, line?.id ?? '', 4);
    await saveCorrection({ draftId, paymentAmountNow: 400, paymentMethod: 'cash' });
    const day = await readDay();
    expect(day).toMatchObject({
      soldTotal: 400,
      salePaymentsCollectedToday: 400,
      voidedSalesCount: 1,
      sales: [{ correctionLabel: 'Исправленная продажа' }],
      voidedSales: [{ id: sourceId, correctionLabel: 'Исправлена', correctionAudit: null }],
    });
    expect(day.sales[0]?.correctionAudit?.edits).toMatchObject([{ beforeLabel: /5/, afterLabel: /4/ }]);
  });

  test('an expense lowers money and profit until it is deleted', async () => {
    await sell(1, 100);
    const id = await createExpense({ categoryId: null, categoryLabel: 'Чай', amount: 30, note: null });
    expect(await readDay()).toMatchObject({
      owner: {
        expensesTotal: 30,
        moneyAfterExpenses: 70,
        profitAfterExpenses: 10,
        expenseRows: [{ id, categoryLabel: 'Чай' }],
      },
    });
    await deleteExpense(id);
    expect(await readDay()).toMatchObject({ owner: { expensesTotal: 0, expenseRows: [] } });
  });

  test('a day on which only a debt was written down is no empty day', async () => {
    await posDatabase.sales.add(
      buildDebtEntry({
        storeId: testStoreId,
        customerId,
        dayKey,
        note: null,
        amount: 700,
        now: testNow,
        finalizerFields: localOwnerFinalizerFields(),
      }),
    );
    expect(await readDay()).toMatchObject({
      isActive: true,
      soldTotal: 0,
      outstandingCreatedToday: 700,
      sales: [],
    });
  });
});

describe('with several stores', () => {
  const elsewhere = { storeId: testId(9), dayKey };
  const here = { storeId: testStoreId, dayKey, customerId };

  test.each(['owner', 'seller'] as const)('the day of the %s is that of his store', async (mode) => {
    await openShop(mode);
    const { payments, paymentAllocations, customerPurchasePayments, customerPurchasePaymentAllocations } =
      posDatabase;
    const sellers = [customerPurchasePayments, customerPurchasePaymentAllocations] as const;
    const [paidThere, usedThere] = mode === 'seller' ? sellers : [payments, paymentAllocations];
    await posDatabase.sales.bulkAdd([
      sale(81, 100, testNow, here),
      sale(82, 900, testNow, elsewhere),
      sale(84, 20, testNow, { ...here, saleType: 'return' }),
    ]);
    await paidThere.add(payment(83, 'settlement', 30, testNow, { ...elsewhere, customerId }));
    await paymentAllocations.add(allocation(83, 81, 30, testNow));
    await payments.add(payment(85, 'return-debt-offset', 20, testNow, { ...here, saleId: testId(84) }));
    await usedThere.add(allocation(85, 82, 20, testNow));
    const day = await readDay();
    expect(day).toMatchObject({
      soldTotal: 80,
      outstandingCreatedToday: 100,
      // Whatever store took the money, it is paid.
      sales: [{ debtLabel: 'Долг 70 сум' }],
      returns: [{ debtLabel: 'Вычтено из долга' }],
    });
    expect(day.owner).toMatchObject({ settlementsCollectedToday: 0, settlementRows: [] });
  });

  test('a seller gets no figure that needs the cost of the goods', async () => {
    await openShop('seller');
    await sell(2, 150);
    expect(await readDay({ isOwner: false })).toMatchObject({
      soldTotal: 200,
      salePaymentsCollectedToday: 150,
      outstandingCreatedToday: 50,
      owner: null,
    });
  });
});
