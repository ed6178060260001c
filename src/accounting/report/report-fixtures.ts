// A made-up shop for the tests of the reports: its rows, and beside them a diary of what really happened.
import { randomSource } from '../../../tests/random';
import {
  sampleId,
  sampleMovement,
  samplePayment,
  samplePaymentAllocation,
  sampleSale,
  sampleSaleLine,
  sampleVoidedSales,
} from '../../domain/commands/sample-records';
import { addDaysToDayKey, type DayKey } from '../../domain/format/days';
import type { Expense } from '../../domain/records/expenses';
import {
  creditPayoutVoidNote,
  creditReversalNote,
  settlementVoidNote,
} from '../../domain/records/payment-links';
import {
  type Payment,
  type PaymentAllocation,
  type PaymentKind,
  paymentMethodSchema,
} from '../../domain/records/payments';
import type { Sale, SaleLine } from '../../domain/records/sales';
import type { StockMovement } from '../../domain/records/stock';
import { importedOpeningCreditNote } from '../ledger/reversal-links';
import type { ReportRange } from './report-periods';
import { buildReportSummary } from './report-summary';
import type { ReportSummary } from './report-summary-types';

export interface DiaryEntry {
  dayKey: DayKey;
  figure: string;
  amount: number;
}

export const firstDay: DayKey = '2026-01-20';

export function sampleExpense(changes: Partial<Expense> = {}): Expense {
  return {
    id: sampleId(14),
    businessId: sampleId(15),
    storeId: null,
    categoryId: null,
    categoryLabel: 'Обед',
    amount: 5_000,
    dayKey: firstDay,
    note: null,
    createdAt: 1_000,
    voidedAt: null,
    ...changes,
  };
}

export function emptyReportSummary(range: ReportRange): ReportSummary {
  const noRows = { products: [], variants: [], customers: [], sales: [], saleLines: [], payments: [] };
  return buildReportSummary({ ...noRows, range, locale: 'ru' });
}

export function randomBooks({
  seed,
  operationCount,
  dayCount,
}: {
  seed: number;
  operationCount: number;
  dayCount: number;
}) {
  const random = randomSource(seed);
  const sales: Sale[] = [];
  const saleLines: SaleLine[] = [];
  const payments: Payment[] = [];
  const paymentAllocations: PaymentAllocation[] = [];
  const expenses: Expense[] = [];
  const stockMovements: StockMovement[] = [];
  const diary: DiaryEntry[] = [];
  const openDebts: { saleId: string; customerId: string | null; owed: number }[] = [];

  let lastId = 1_000;
  const stamp = () => {
    lastId += 1;
    return { id: sampleId(lastId), createdAt: lastId };
  };
  const one = (firstId: number, count: number) => sampleId(firstId + random.upTo(count));
  const isVoided = () => random.chance(0.2);
  const write = (dayKey: DayKey, figures: Record<string, number>) => {
    for (const [figure, amount] of Object.entries(figures)) diary.push({ dayKey, figure, amount });
  };

  function pay(kind: PaymentKind, amount: number, fields: Partial<Payment>): Payment {
    const method = random.pick(paymentMethodSchema.options) ?? 'cash';
    const payment = samplePayment({ ...stamp(), kind, amount, method, ...fields });
    payments.push(payment);
    return payment;
  }

  function allocate({ id: paymentId, amount, createdAt }: Payment, saleId: string): void {
    paymentAllocations.push(
      samplePaymentAllocation({ id: stamp().id, paymentId, saleId, amount, createdAt }),
    );
  }

  function writeCollected({ dayKey, method }: Payment, effect: number): void {
    write(dayKey, { collectedTotal: effect, [`by ${method}`]: effect });
    if (method === 'cash') write(dayKey, { cashTotal: effect });
  }

  function trade(dayKey: DayKey): void {
    const { id, createdAt } = stamp();
    const saleType = random.pick(['wholesale', 'retail', 'return'] as const) ?? 'retail';
    const isReturn = saleType === 'return';
    const lines = Array.from({ length: 1 + random.upTo(3) }, () =>
      sampleSaleLine({
        id: stamp().id,
        saleId: id,
        variantId: one(100, 5),
        quantity: 1 + random.upTo(9),
        lineTotal: random.upTo(1_000),
        costTotal: random.upTo(1_000),
      }),
    );
    const sum = (amountOf: (line: SaleLine) => number) =>
      lines.reduce((total, line) => total + amountOf(line), 0);
    const subtotal = sum(({ lineTotal }) => lineTotal);
    const total = subtotal - random.upTo(subtotal / 2);
    const paidTotal = isReturn ? total : random.upTo(total + 1);
    const sellerId = one(200, 3);
    const sale = {
      id,
      saleType,
      dayKey,
      subtotal,
      total,
      paidTotal,
      debtRemaining: total - paidTotal,
      originType: isReturn ? ('return' as const) : ('sale' as const),
      customerId: one(300, 3),
      finalizedByUserId: sellerId,
      finalizedAt: createdAt,
    };
    const isOffset = isReturn && random.chance(0.5);
    const kind = isReturn ? (isOffset ? 'return-debt-offset' : 'return-cash') : 'sale-time';
    const payment = pay(kind, paidTotal, { saleId: id, customerId: sale.customerId, dayKey });
    if (!isReturn && paidTotal > 0) allocate(payment, id);
    saleLines.push(...lines);
    write(dayKey, { salesRowCount: 1 });

    if (isVoided()) {
      const reversalId = stamp().id;
      const { originalSale, reversalSale } = sampleVoidedSales(sale);
      sales.push(
        { ...originalSale, voidedBySaleId: reversalId },
        { ...reversalSale, id: reversalId, voidsSaleId: id },
      );
      pay('void-reversal', paidTotal, { saleId: id, customerId: sale.customerId, dayKey });
      write(dayKey, { voidedSalesCount: 1, voidedSalesTotal: total });
      return;
    }
    sales.push(sampleSale(sale));
    const sign = isReturn ? -1 : 1;
    const cost = sum(({ costTotal }) => costTotal);
    write(dayKey, {
      soldTotal: sign * total,
      costOfGoodsSoldTotal: sign * cost,
      profitTotal: sign * (total - cost),
      totalSoldQuantity: sign * sum(({ quantity }) => quantity),
    });
    if (!isOffset) writeCollected(payment, sign * paidTotal);
    if (isReturn) {
      write(dayKey, { returnSalesCount: 1, returnSalesTotal: total });
      if (!isOffset) write(dayKey, { returnCashRefundsTotal: total });
      return;
    }
    write(dayKey, {
      finalizedSalesCount: 1,
      grossSalesTotal: total,
      salePaymentsCollectedTotal: paidTotal,
      outstandingCreatedTotal: total - paidTotal,
      salesOutstandingCreatedTotal: total - paidTotal,
      [`sold by user:${sellerId}`]: total,
      [`earned by user:${sellerId}`]: total - cost,
    });
    openDebts.push({ saleId: id, customerId: sale.customerId, owed: total - paidTotal });
  }

  function writeDebt(dayKey: DayKey): void {
    const { id, createdAt } = stamp();
    const total = 1 + random.upTo(1_000);
    const customerId = one(300, 3);
    const amounts = { subtotal: total, total, debtRemaining: total };
    sales.push(
      sampleSale({
        id,
        dayKey,
        originType: 'opening-balance',
        customerId,
        finalizedAt: createdAt,
        ...amounts,
      }),
    );
    write(dayKey, { outstandingCreatedTotal: total });
    openDebts.push({ saleId: id, customerId, owed: total });
  }

  function settle(dayKey: DayKey): void {
    const debt = random.pick(openDebts);
    if (!debt || debt.owed === 0) return;
    const { saleId, customerId } = debt;
    const settlement = pay('settlement', 1 + random.upTo(debt.owed), { customerId, dayKey });
    const { id, amount, method } = settlement;
    allocate(settlement, saleId);
    if (isVoided()) {
      const note = settlementVoidNote(id);
      allocate(pay('void-reversal', amount, { saleId, customerId, dayKey, method, note }), saleId);
      return;
    }
    debt.owed -= amount;
    write(dayKey, { settlementsCollectedTotal: amount, [`settled by ${customerId}`]: amount });
    writeCollected(settlement, amount);
  }

  function moveAdvance(dayKey: DayKey): void {
    const isPayout = random.chance(0.5);
    const customerId = one(300, 3);
    const kind = isPayout ? 'credit-payout' : 'settlement';
    const payment = pay(kind, 1 + random.upTo(1_000), { customerId, dayKey });
    const { id, amount, method } = payment;
    if (isVoided()) {
      const note = isPayout ? creditPayoutVoidNote(id) : creditReversalNote(id);
      pay('void-reversal', amount, { customerId, dayKey, method, note });
      return;
    }
    writeCollected(payment, isPayout ? -amount : amount);
    if (isPayout) write(dayKey, { creditPayoutsTotal: amount });
    else write(dayKey, { settlementsCollectedTotal: amount, [`settled by ${customerId}`]: amount });
  }

  function importAdvance(dayKey: DayKey): void {
    pay('settlement', 1_000, { customerId: one(300, 3), dayKey, note: importedOpeningCreditNote });
  }

  function spend(dayKey: DayKey): void {
    const categoryId = one(400, 3);
    const expense = sampleExpense({ ...stamp(), dayKey, categoryId, amount: 1 + random.upTo(500) });
    const voidedAt = isVoided() ? expense.createdAt : null;
    expenses.push({ ...expense, voidedAt });
    if (voidedAt !== null) return;
    write(dayKey, { expensesTotal: expense.amount, [`spent on category:${categoryId}`]: expense.amount });
  }

  function moveStock(dayKey: DayKey): void {
    const quantityDelta = 1 + random.upTo(20);
    stockMovements.push(sampleMovement({ ...stamp(), dayKey, variantId: one(100, 5), quantityDelta }));
    write(dayKey, { movementRecordCount: 1, 'moved by receive': quantityDelta });
  }

  const operations = [
    trade,
    trade,
    trade,
    writeDebt,
    settle,
    settle,
    moveAdvance,
    importAdvance,
    spend,
    moveStock,
  ];
  for (let count = 0; count < operationCount; count += 1) {
    random.pick(operations)?.(addDaysToDayKey(firstDay, random.upTo(dayCount)));
  }
  return {
    rows: { sales, saleLines, payments, paymentAllocations, expenses, stockMovements },
    diary,
    owedNow: openDebts.reduce((total, { owed }) => total + owed, 0),
  };
}
