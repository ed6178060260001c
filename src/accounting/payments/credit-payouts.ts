import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { toDayKey } from '../../domain/format/days';
import { subtractSafeIntegers } from '../../domain/format/integers';
import { generateUuid } from '../../domain/records/ids';
import { creditPayoutVoidNote } from '../../domain/records/payment-links';
import { type Payment, type PaymentMethod, paymentSchema } from '../../domain/records/payments';
import { beginWrite } from '../../session/begin-write';
import { uniqueById } from '../../store/record-lists';
import { loadRecordsWhere } from '../../store/table-readers';
import { writeChange } from '../../sync/queue/write-change';
import {
  loadCustomerAccountingRows,
  loadCustomerDebtProjection,
  loadPayingCustomerRows,
  withPurchasesElsewhere,
} from '../ledger/accounting-rows';
import { settledChange } from '../ledger/credit-offset';
import { customerBalance } from '../ledger/customer-balance';
import { creditUsableForSale } from '../ledger/customer-credit';
import { changeBalance } from '../ledger/debt-projection-rules';
import { creditPayoutVoidTargetId, normalizeTypedNote } from '../ledger/reversal-links';
import { findVoidedCreditPayoutIds } from '../ledger/voided-payments';
import { payoutRefusal, requireCreditPayouts } from './payout-refusals';
import { type RecorderFields, recorderFieldsOf } from './recorder';

export interface CreditPayoutInput {
  customerId: string;
  amount: number;
  method: PaymentMethod;
  note?: string | null;
}

export interface CreditPayoutResult {
  paymentId: string;
  creditAfter: number;
}

export async function recordCreditPayout(input: CreditPayoutInput): Promise<CreditPayoutResult> {
  const { session, storeId } = await beginWrite('canRecordPayments');
  await requireCreditPayouts('payOut');
  return writeChange(session, async (pendingChanges) => {
    const { newestCreditAt, ...ownBalance } = await loadCustomerCreditState(input.customerId, pendingChanges);
    const projection = await loadCustomerDebtProjection(input.customerId, pendingChanges);
    if (session !== null && projection === null) throw payoutRefusal('balanceMissing');
    const availableCredit = creditUsableForSale(projection ?? ownBalance);
    const payment = buildCreditPayoutPayment({
      ...input,
      availableCredit,
      newestCreditAt,
      storeId,
      ...(session && { recorder: recorderFieldsOf(session.user) }),
    });
    return {
      commands: [{ type: 'payment.credit-payout', payload: { payment } }],
      balances: [projection && changeBalance(projection, { credit: -payment.amount, at: payment.createdAt })],
      result: toResult(payment, availableCredit),
    };
  });
}

function toResult({ id, amount }: Payment, availableCredit: number): CreditPayoutResult {
  return {
    paymentId: id,
    creditAfter: subtractSafeIntegers(availableCredit, amount, 'Customer credit after payout'),
  };
}

export interface CustomerCreditState {
  creditBalance: number;
  outstandingBalance: number;
  /** A payout must come after every payment of the customer, or the ledger lets it take credit that is gone. */
  newestCreditAt: number;
}

export async function loadCustomerCreditState(
  customerId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<CustomerCreditState> {
  const own = await loadPayingCustomerRows(customerId, pendingChanges);
  const rows = await withPurchasesElsewhere(customerId, own, pendingChanges);
  const { creditBalance, outstandingBalance } = customerBalance(customerId, rows);
  return {
    creditBalance,
    outstandingBalance,
    newestCreditAt: Math.max(0, ...rows.payments.map(({ createdAt }) => createdAt)),
  };
}

export function buildCreditPayoutPayment({
  customerId,
  amount,
  method,
  note,
  availableCredit,
  newestCreditAt,
  storeId,
  recorder,
}: CreditPayoutInput & {
  availableCredit: number;
  newestCreditAt: number;
  storeId: string | null;
  recorder?: RecorderFields;
}): Payment {
  if (!Number.isSafeInteger(amount) || amount <= 0) throw new Error('Сумма выдачи должна быть больше нуля.');
  if (amount > availableCredit) throw payoutRefusal('aboveCredit');
  const now = Date.now();
  return paymentSchema.parse({
    id: generateUuid(),
    storeId,
    saleId: null,
    customerId,
    // The money leaves today, although the credit may be from a phone whose clock was days ahead.
    dayKey: toDayKey(now),
    amount,
    kind: 'credit-payout',
    method,
    note: normalizeTypedNote(note),
    ...recorder,
    createdAt: Math.max(now, newestCreditAt + 1),
  });
}

export async function voidCreditPayout(payoutId: string): Promise<void> {
  const { session } = await beginWrite('canVoidPayments');
  await requireCreditPayouts('void');
  return writeChange(session, async (pendingChanges) => {
    const { payout, payments } = await loadCreditPayout(payoutId, pendingChanges);
    const reversalPayment: Payment = {
      ...buildCreditPayoutVoid({ payout, payments, id: generateUuid(), now: Date.now() }),
      ...(session && recorderFieldsOf(session.user)),
    };
    const projection = await loadCustomerDebtProjection(payout.customerId, pendingChanges);
    const { amount: credit, createdAt: at } = reversalPayment;
    const projected = projection && changeBalance(projection, { credit, at });
    const { customerId, storeId } = payout;
    return {
      ...(await settledChange(
        {
          type: 'payment.void-credit-payout',
          payload: { paymentId: payout.id, reversalPayment },
        },
        { session, customerId, storeId, pendingChanges, projected },
      )),
      result: undefined,
    };
  });
}

type CustomerPayment = Payment & { customerId: string };

export async function loadCreditPayout(
  payoutId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<{ payout: CustomerPayment; payments: Payment[] }> {
  const [payout] = await loadRecordsWhere('payments', 'id', [payoutId], pendingChanges);
  if (payout?.kind !== 'credit-payout' || payout.customerId === null) {
    throw new Error('Выдача аванса не найдена.');
  }
  const { customerId } = payout;
  const additionalPaymentIds = [payoutId];
  const rows = await loadCustomerAccountingRows({ customerId, pendingChanges, additionalPaymentIds });
  return { payout: { ...payout, customerId }, payments: uniqueById([payout, ...rows.payments]) };
}

export function buildCreditPayoutVoid({
  payout,
  payments,
  id,
  now,
}: {
  payout: Payment;
  payments: readonly Payment[];
  id: string;
  now: number;
}): Payment {
  if (payout.kind !== 'credit-payout' || payout.customerId === null || payout.saleId !== null) {
    throw new Error('Аннулировать можно только выдачу аванса клиенту.');
  }
  const isVoided =
    findVoidedCreditPayoutIds(payments).has(payout.id) ||
    payments.some((payment) => creditPayoutVoidTargetId(payment) === payout.id);
  if (isVoided) throw payoutRefusal('voidedBefore');
  const { storeId, customerId, dayKey, amount, method } = payout;
  return paymentSchema.parse({
    id,
    storeId,
    saleId: null,
    customerId,
    dayKey,
    amount,
    kind: 'void-reversal',
    method,
    note: creditPayoutVoidNote(payout.id),
    createdAt: Math.max(now, payout.createdAt + 1),
  });
}
