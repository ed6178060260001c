import { findFieldError } from './finalize-sheet-blockers';
import type { Checkout, CheckoutRequest } from './finalize-sheet-types';
import type { CheckoutWords } from './finalize-sheet-words';

/** Fails with the text of the first entry that can't be read. */
export function buildFinalizeRequest(checkout: Checkout, words: CheckoutWords): CheckoutRequest {
  const error = findFieldError(checkout, words);
  if (error !== null) throw new Error(error.text);

  const { entries } = checkout;
  const noteFor = (method: CheckoutRequest['paymentMethod']) =>
    method === 'transfer' ? entries.transferRecipient.trim() || null : null;
  if (checkout.kind === 'return') {
    const refundMethod = entries.returnResolution === 'cash' ? entries.refundMethod : null;
    return {
      paymentAmountNow: 0,
      paymentMethod: null,
      purchaseDiscountAmount: 0,
      additionalDebtAmount: 0,
      returnResolution: entries.returnResolution,
      refundMethod,
      paymentNote: noteFor(refundMethod),
    };
  }
  const paymentMethod = checkout.paymentAmountNow > 0 ? entries.paymentMethod : null;
  return {
    paymentAmountNow: checkout.paymentAmountNow,
    paymentMethod,
    purchaseDiscountAmount: checkout.discount,
    additionalDebtAmount: checkout.additionalDebt,
    paymentNote: noteFor(paymentMethod),
  };
}
