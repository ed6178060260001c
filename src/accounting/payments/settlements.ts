import { compareTexts } from '../../domain/collections';
import { formatTimeRu } from '../../domain/format/dates';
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
import { type CustomerDebtProjection, customerDebtProjectionSchema } from '../../domain/records/projections';
import type { LocalPendingChange } from '../../domain/records/sync';
import { writeChange } from '../../sync/queue/write-change';
import { beginAccountingWrite, type RecorderFields, recorderFieldsOf } from '../accounting-write';
import { isCustomerDeleted } from '../customer-rules';
import { loadCustomerDebtProjection, loadCustomerWithAccountingRows } from '../ledger/accounting-rows';
import { withCreditOffset } from '../ledger/credit-offset';
import { computeCustomerCreditBalances, totalAvailableCredit } from '../ledger/customer-credit';
import {
  type AccountingRows,
  allocateToOpenSales,
  checkSettlementAmount,
  listOpenSales,
  totalOutstanding,
} from '../ledger/customer-ledger';
import { offsetCreditAgainstDebt } from '../ledger/debt-projection-rules';
import { groupAllocationsByPayment, normalizeTypedNote } from '../ledger/reversal-links';
import { findVoidedSettlementIds } from '../ledger/voided-payments';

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
  const { session, storeId } = await beginAccountingWrite('canRecordPayments');
  return writeChange(session, async (pendingChanges) => {
    const projection = await loadCustomerDebtProjection(customerId, pendingChanges);
    const settlement = await buildSettlementRecords(input, {
      storeId,
      pendingChanges,
      // The server may know a balance below zero; nobody owes less than nothing.
      totalOutstandingOverride: projection && Math.max(0, projection.outstandingBalance),
      ...(session && { recorder: recorderFieldsOf(session.user) }),
    });
    const { payment, paymentAllocations } = settlement;
    const projected = projection && projectDebtAfterSettlement({ projection, payment });
    return {
      request: await withCreditOffset(
        { type: 'payment.settle', payload: { payment, paymentAllocations } },
        { session, customerId, storeId, pendingChanges, projected },
      ),
      balances: [projected],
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
  const rows = await loadActiveCustomerRows(customerId, pendingChanges);
  const openSales = listOpenSales(rows);
  const availableCredit = customerCreditTotal(customerId, rows);
  const check = checkSettlementAmount({
    paymentAmount,
    totalOutstanding: totalOutstandingOverride ?? totalOutstanding(openSales),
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
    availableCredit,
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

/** Money can only pass to or from a customer who is there and not hidden. */
export async function loadActiveCustomerRows(
  customerId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<AccountingRows> {
  const { customer, ...rows } = await loadCustomerWithAccountingRows({ customerId, pendingChanges });
  if (customer === null) throw new Error('Клиент не найден.');
  if (isCustomerDeleted(customer)) {
    throw new Error('Этот клиент уже скрыт и недоступен для новых операций.');
  }
  return rows;
}

export function customerCreditTotal(customerId: string, rows: AccountingRows): number {
  const credits = computeCustomerCreditBalances(rows);
  return totalAvailableCredit(credits.filter((credit) => credit.customerId === customerId));
}

interface SettlementCandidate extends AccountingRows {
  candidatePayment: Payment;
  candidatePaymentAllocations: readonly PaymentAllocation[];
}

function refuseDuplicate(candidate: SettlementCandidate): void {
  const earlier = findDuplicateSettlement(candidate);
  if (earlier === null) return;
  const time = formatTimeRu(earlier.createdAt);
  throw new Error(
    `Такое погашение долга для этого клиента уже записано сегодня в ${time}. Совпадают клиент, сумма, способ оплаты и распределение по долгам.`,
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

export function projectDebtAfterSettlement({
  projection,
  payment,
}: {
  projection: CustomerDebtProjection;
  payment: Payment;
}): CustomerDebtProjection {
  // A balance that the server put below zero is the customer's money: it becomes credit together with the rest.
  const applied = Math.min(payment.amount, projection.outstandingBalance);
  return customerDebtProjectionSchema.parse(
    offsetCreditAgainstDebt({
      ...projection,
      outstandingBalance: subtractSafeIntegers(
        projection.outstandingBalance,
        applied,
        'Optimistic customer outstanding balance',
      ),
      creditBalance: addSafeIntegers(
        projection.creditBalance,
        subtractSafeIntegers(payment.amount, applied, 'Optimistic settlement credit amount'),
        'Optimistic customer credit balance',
      ),
      updatedAt: Math.max(projection.updatedAt, payment.createdAt),
    }),
  );
}
