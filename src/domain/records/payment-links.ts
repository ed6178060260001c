/**
 * Payments are never changed or deleted: a new payment of kind "void-reversal" undoes one and names it in its
 * note, by a fixed prefix and the id.
 */
export const paymentLinkPrefixes = {
  creditReversal: 'credit-reversal:',
  settlementVoid: 'settlement-void:',
  saleCorrectionCredit: 'sale-correction-credit:',
  creditPayoutVoid: 'credit-payout-void:',
} as const;

/** Takes back the credit that a voided settlement left with the customer. */
export const creditReversalNote = (settlementId: string) => paymentLinkPrefixes.creditReversal + settlementId;
/** Reopens what a voided settlement had paid on one sale. */
export const settlementVoidNote = (settlementId: string) => paymentLinkPrefixes.settlementVoid + settlementId;
/** Gives credit that was spent on a voided sale back to the customer. */
export const saleCorrectionCreditNote = (paymentId: string) =>
  paymentLinkPrefixes.saleCorrectionCredit + paymentId;
export const creditPayoutVoidNote = (payoutId: string) => paymentLinkPrefixes.creditPayoutVoid + payoutId;
