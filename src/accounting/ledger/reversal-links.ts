import { groupBy } from '../../domain/collections';
import { textLengthLimits } from '../../domain/records/limits';
import { normalizeOptionalText } from '../../domain/records/names';
import { paymentLinkPrefixes } from '../../domain/records/payment-links';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { Sale } from '../../domain/records/sales';
import { ownNotes } from '../../domain/text/own-notes';

const linkedId = /^[0-9a-f]{8}-[0-9a-f]{4}-[1-5][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;

export const importedOpeningDebtNote = ownNotes.importedDebt;
export const importedOpeningCreditNote = ownNotes.importedCredit;

export function creditReversalTargetId(payment: Payment): string | null {
  return payment.saleId === null ? linkTarget(payment, paymentLinkPrefixes.creditReversal) : null;
}

export function settlementVoidTargetId(payment: Payment): string | null {
  return linkTarget(payment, paymentLinkPrefixes.settlementVoid);
}

export function saleCorrectionCreditSourceId(payment: Payment): string | null {
  return payment.saleId === null ? null : linkTarget(payment, paymentLinkPrefixes.saleCorrectionCredit);
}

export function creditPayoutVoidTargetId(payment: Payment): string | null {
  return payment.saleId === null ? linkTarget(payment, paymentLinkPrefixes.creditPayoutVoid) : null;
}

/** The settlement that a reversal belongs to. */
export function reversedSettlementId(payment: Payment): string | null {
  return settlementVoidTargetId(payment) ?? creditReversalTargetId(payment);
}

/** The return that a reversal undoes: only such a reversal is allocated to other sales than its own. */
export function returnVoidTargetSaleId(payment: Payment, allocatedSaleId: string): string | null {
  return payment.kind === 'void-reversal' && payment.saleId !== allocatedSaleId ? payment.saleId : null;
}

function linkTarget(payment: Payment, prefix: string): string | null {
  const note = payment.kind === 'void-reversal' ? (payment.note ?? '').trim() : '';
  if (!note.startsWith(prefix)) return null;
  const id = note.slice(prefix.length);
  return linkedId.test(id) ? id : null;
}

/** A note that a person typed, in quotation marks where the ledger would read it as one of its own marks. */
export function normalizeTypedNote(text: string | null | undefined): string | null {
  const note = normalizeOptionalText(text);
  const isMark =
    note === importedOpeningDebtNote ||
    note === importedOpeningCreditNote ||
    Object.values(paymentLinkPrefixes).some((prefix) => note?.startsWith(prefix));
  return note !== null && isMark ? `«${note.slice(0, textLengthLimits.text - 2)}»` : note;
}

export function isImportedOpeningDebt(sale: Sale): boolean {
  return sale.originType === 'opening-balance' && sale.note?.trim() === importedOpeningDebtNote;
}

export function isImportedOpeningCredit(payment: Payment): boolean {
  return (
    payment.kind === 'settlement' &&
    payment.saleId === null &&
    payment.note?.trim() === importedOpeningCreditNote
  );
}

/** A debt without goods, added by hand or as an extra charge of a sale. */
export function isDebtEntrySale(sale: Sale): boolean {
  return sale.originType === 'opening-balance' && sale.saleType !== 'return' && !isImportedOpeningDebt(sale);
}

/** What was allocated with the return has its time; anything else spends the return's credit afterwards. */
export function isLaterReturnCreditAllocation(
  payment: Payment,
  allocation: Pick<PaymentAllocation, 'createdAt'>,
): boolean {
  return payment.kind === 'return-debt-offset' && allocation.createdAt !== payment.createdAt;
}

export function isSaleOfPaymentCustomer(sale: Sale | undefined, payment: Payment): boolean {
  if (sale === undefined || payment.customerId === null || sale.customerId !== payment.customerId)
    return false;
  const isActive = sale.status === 'finalized' || (sale.status === 'voided' && isDebtEntrySale(sale));
  return isActive && sale.saleType !== 'return';
}

export function groupAllocationsByPayment(
  allocations: readonly PaymentAllocation[],
): Map<string, PaymentAllocation[]> {
  return groupBy(allocations, (allocation) => allocation.paymentId);
}
