import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { compareTexts } from '../../domain/format/collation';
import { formatTime } from '../../domain/format/dates';
import { toDayKey } from '../../domain/format/days';
import { addSafeIntegers, subtractSafeIntegers } from '../../domain/format/integers';
import { generateUuid } from '../../domain/records/ids';
import { normalizeOptionalText } from '../../domain/records/names';
import {
  type Payment,
  type PaymentAllocation,
  type PaymentMethod,
  paymentAllocationSchema,
  paymentSchema,
} from '../../domain/records/payments';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import { TranslatedError } from '../../domain/text/validation-texts';
import { beginWrite } from '../../session/begin-write';
import { writeChange } from '../../sync/queue/write-change';
import {
  loadOrStartDebtProjection,
  loadPayingCustomerRows,
  withPurchasesElsewhere,
} from '../ledger/accounting-rows';
import { settledChange } from '../ledger/credit-offset';
import { customerBalance } from '../ledger/customer-balance';
import { type AccountingRows, allocateToOpenSales, checkSettlementAmount } from '../ledger/customer-ledger';
import { changeBalance } from '../ledger/debt-projection-rules';
import { groupAllocationsByPayment, normalizeTypedNote } from '../ledger/reversal-links';
import { translateSaleRecordText } from '../ledger/sale-record-texts';
import { findVoidedSettlementIds } from '../ledger/voided-payments';
import { type RecorderFields, recorderFieldsOf } from './recorder';

export interface SettlementInput {
  customerId: string;
  paymentAmount: number;
  paymentMethod: PaymentMethod | null;
  /** Empty or absent: today. */
  dayKey?: string | null;
  note?: string | null;
}

interface BuiltSettlement {
  payment: Payment;
  paymentAllocations: PaymentAllocation[];
  remainingOutstanding: number;
  balanceAfter: number;
}

export interface SettlementResult {
  paymentId: string;
  remainingOutstanding: number;
  /** Above 0 the customer still owes, below 0 he holds credit. */
  balanceAfter: number;
  allocationCount: number;
}

export async function recordSettlement(input: SettlementInput): Promise<SettlementResult> {
  const { customerId } = input;
  const writer = await beginWrite('canRecordPayments');
  const { session, storeId } = writer;
  return writeChange(session, async (pendingChanges) => {
    const projection = await loadOrStartDebtProjection(customerId, writer, pendingChanges, Date.now());
    const settlement = await buildSettlementRecords(input, {
      storeId,
      pendingChanges,
      // The server may know a balance below zero; nobody owes less than nothing.
      totalOutstandingOverride: projection && Math.max(0, projection.outstandingBalance),
      ...(session && { recorder: recorderFieldsOf(session.user) }),
    });
    const { payment, paymentAllocations } = settlement;
    const projected = projection && projectDebtAfterSettlement(projection, payment);
    return {
      ...(await settledChange(
        { type: 'payment.settle', payload: { payment, paymentAllocations } },
        { session, customerId, storeId, pendingChanges, projected },
      )),
      result: toResult(settlement, projected),
    };
  });
}

function toResult(settlement: BuiltSettlement, projected: CustomerDebtProjection | null): SettlementResult {
  const { payment, paymentAllocations, remainingOutstanding, balanceAfter } = settlement;
  return {
    paymentId: payment.id,
    remainingOutstanding,
    balanceAfter: projected
      ? subtractSafeIntegers(
          projected.outstandingBalance,
          projected.creditBalance,
          'Optimistic customer balance after settlement',
        )
      : balanceAfter,
    allocationCount: paymentAllocations.length,
  };
}

export async function buildSettlementRecords(
  { customerId, paymentAmount, paymentMethod, dayKey, note }: SettlementInput,
  {
    storeId,
    pendingChanges,
    totalOutstandingOverride,
    recorder,
  }: {
    storeId: string | null;
    pendingChanges: readonly LocalPendingChange[];
    totalOutstandingOverride?: number | null;
    recorder?: RecorderFields;
  },
): Promise<BuiltSettlement> {
  const rows = await loadPayingCustomerRows(customerId, pendingChanges);
  // Another store may have taken the money for a sale of this one.
  const everyStore = await withPurchasesElsewhere(customerId, rows, pendingChanges);
  const { outstandingBalance, creditBalance, ...balance } = customerBalance(customerId, everyStore);
  const ownSaleIds = new Set(rows.sales.map(({ id }) => id));
  const openSales = balance.openSales.filter(({ saleId }) => ownSaleIds.has(saleId));
  const check = checkSettlementAmount({
    paymentAmount,
    totalOutstanding: totalOutstandingOverride ?? outstandingBalance,
    paymentMethod,
  });

  const now = Date.now();
  const payment = paymentSchema.parse({
    id: generateUuid(),
    storeId,
    saleId: null,
    customerId,
    dayKey: dayKey || toDayKey(now),
    amount: check.paymentAmount,
    kind: 'settlement',
    method: check.paymentMethod,
    note: normalizeTypedNote(note),
    ...recorder,
    createdAt: now,
  });
  const storeBySale = new Map(openSales.map((sale) => [sale.saleId, sale.storeId]));
  const paymentAllocations = allocateToOpenSales({ paymentAmount, openSales }).map(({ saleId, amount }) =>
    paymentAllocationSchema.parse({
      id: generateUuid(),
      storeId: storeBySale.get(saleId) ?? storeId,
      paymentId: payment.id,
      saleId,
      amount,
      createdAt: now,
    }),
  );
  refuseDuplicate({ ...rows, candidatePayment: payment, candidatePaymentAllocations: paymentAllocations });

  const creditAfter = addSafeIntegers(
    creditBalance,
    check.createdCreditAmount,
    'Customer credit after settlement',
  );
  return {
    payment,
    paymentAllocations,
    remainingOutstanding: check.remainingOutstanding,
    balanceAfter: subtractSafeIntegers(
      check.remainingOutstanding,
      creditAfter,
      'Customer balance after settlement',
    ),
  };
}

interface SettlementCandidate extends AccountingRows {
  candidatePayment: Payment;
  candidatePaymentAllocations: readonly PaymentAllocation[];
}

function refuseDuplicate(candidate: SettlementCandidate): void {
  const earlier = findDuplicateSettlement(candidate);
  if (earlier === null) return;
  const time = formatTime(earlier.createdAt);
  throw new TranslatedError((locale) =>
    translateSaleRecordText(locale, 'sales.repeated.settlement', { time }),
  );
}

export function findDuplicateSettlement({
  candidatePayment: candidate,
  candidatePaymentAllocations,
  ...rows
}: SettlementCandidate): Payment | null {
  if (candidate.customerId === null) return null;
  const voidedIds = findVoidedSettlementIds(rows);
  const allocationsByPayment = groupAllocationsByPayment(rows.paymentAllocations);
  const signature = allocationSignature(candidatePaymentAllocations);
  const repeats = rows.payments
    .filter(
      (payment) =>
        payment.id !== candidate.id &&
        payment.kind === 'settlement' &&
        !voidedIds.has(payment.id) &&
        payment.customerId === candidate.customerId &&
        payment.dayKey === candidate.dayKey &&
        payment.amount === candidate.amount &&
        payment.method === candidate.method &&
        normalizeOptionalText(payment.note) === candidate.note &&
        allocationSignature(allocationsByPayment.get(payment.id) ?? []) === signature,
    )
    .sort((a, b) => a.createdAt - b.createdAt || compareTexts(a.id, b.id));
  return repeats[0] ?? null;
}

function allocationSignature(allocations: readonly PaymentAllocation[]): string {
  return allocations
    .toSorted((a, b) => compareTexts(a.saleId, b.saleId) || a.amount - b.amount)
    .map(({ saleId, amount }) => `${saleId}:${amount}`)
    .join('|');
}

function projectDebtAfterSettlement(
  projection: CustomerDebtProjection,
  { amount, createdAt }: Payment,
): CustomerDebtProjection {
  // A balance that the server put below zero is the customer's money: it becomes credit together with the rest.
  const paidDebt = Math.min(amount, projection.outstandingBalance);
  const credit = subtractSafeIntegers(amount, paidDebt, 'Credit left by a settlement');
  return changeBalance(projection, { debt: -paidDebt, credit, at: createdAt });
}
