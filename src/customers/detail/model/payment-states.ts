// What a payment has come to, and where its money went.
import type { PaymentEffectRow } from '../../../accounting/ledger/customer-ledger';
import { isPlaceholderUsername } from '../../../accounting/ledger/finalizer';
import { saleCorrectionCreditSourceId } from '../../../accounting/ledger/reversal-links';
import { settlementVoidReversalAmounts } from '../../../accounting/ledger/voided-payments';
import { subtractSafeIntegers } from '../../../domain/format/integers';
import { sumMoneyAmounts } from '../../../domain/format/money';
import type { Payment } from '../../../domain/records/payments';
import { labelForPaymentMethod } from '../../../domain/text/labels';
import { paymentAllocationText } from '../../balances/balance-labels';
import { type CustomerBooks, splitReturnPayment } from './customer-books';

/** What the payment has come to, where its kind does not tell it. */
export type PaymentState =
  | 'voided-settlement'
  | 'voided-payout'
  /** Money of a sale that was voided or corrected, which the customer keeps. */
  | 'kept-of-debt'
  | 'kept-of-voided-sale'
  | 'kept-of-sale'
  | 'plain';

export function stateOf(payment: Payment, books: CustomerBooks): PaymentState {
  if (payment.kind === 'settlement' && books.voidedSettlementIds.has(payment.id)) return 'voided-settlement';
  if (payment.kind === 'credit-payout' && books.voidedPayoutIds.has(payment.id)) return 'voided-payout';
  if (saleCorrectionCreditSourceId(payment) === null) return 'plain';
  const sale = books.salesById.get(payment.saleId ?? '');
  if (sale?.originType === 'opening-balance') return 'kept-of-debt';
  return sale?.status === 'voided' ? 'kept-of-voided-sale' : 'kept-of-sale';
}

export const isVoided = (state: PaymentState) => state === 'voided-settlement' || state === 'voided-payout';

export function paymentMethodLabel(payment: Payment, { paymentMethodLabels, locale }: CustomerBooks): string {
  return labelForPaymentMethod(payment.method, paymentMethodLabels, locale);
}

/** Names the seller; what the owner records himself needs no name. */
export function recorderOf(
  { recordedByRole, recordedByUsername }: Payment,
  { t }: CustomerBooks,
): string | null {
  if (recordedByRole !== 'seller') return null;
  return isPlaceholderUsername(recordedByUsername)
    ? t('customers.selector.seller')
    : (recordedByUsername ?? '').trim();
}

/** The void of a return that had been set off takes back what that had paid and left. */
function isReturnCreditVoid(payment: Payment, { primaryPaymentOfSale }: CustomerBooks): boolean {
  return (
    payment.kind === 'void-reversal' &&
    primaryPaymentOfSale.get(payment.saleId ?? '')?.kind === 'return-debt-offset'
  );
}

export function allocationRowsOf(payment: Payment, books: CustomerBooks): PaymentEffectRow[] {
  if (payment.kind === 'return-debt-offset') return splitReturnPayment(payment, books).offsetRows;
  const rows = books.effectsOfPayment.get(payment.id) ?? [];
  if (payment.kind === 'settlement') {
    // What a voided or corrected sale gave back has paid nothing there, and may have paid something else since.
    return settlementVoidReversalAmounts({
      settlementPaymentId: payment.id,
      allocations: rows,
      payments: books.releasedCredits,
    }).map(({ allocation, amount }) => ({ ...allocation, amount }));
  }
  return isReturnCreditVoid(payment, books) ? rows.filter(({ saleId }) => saleId !== payment.saleId) : rows;
}

export function allocationTextOf(payment: Payment, state: PaymentState, books: CustomerBooks): string {
  const rows = allocationRowsOf(payment, books);
  const allocatedTotal = sumMoneyAmounts(rows.map(({ amount }) => amount));
  return paymentAllocationText(
    {
      payment,
      allocationCount: rows.length,
      allocatedTotal,
      creditAmount: unallocatedAmount(payment, allocatedTotal),
      isSaleCorrectionCredit: state.startsWith('kept-of'),
      isDebtEntryCredit: state === 'kept-of-debt',
      isVoidedSaleCredit: state === 'kept-of-voided-sale',
      isReturnCreditVoid: isReturnCreditVoid(payment, books),
    },
    books.locale,
  );
}

export function unallocatedAmount({ amount }: Payment, allocatedTotal: number): number {
  return Math.max(0, subtractSafeIntegers(amount, allocatedTotal, 'Customer credit amount'));
}
