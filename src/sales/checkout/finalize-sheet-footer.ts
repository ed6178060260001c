// The last look before the tap: how much now, in which way, and what the button does.

import { labelForPaymentMethod } from '../../domain/text/labels';
import type { SalesTextKey } from '../texts/sales-texts';
import type { Checkout, ReturnCheckout, SaleCheckout } from './finalize-sheet-types';
import type { CheckoutWords } from './finalize-sheet-words';

export interface FooterSummary {
  label: string;
  amount: number;
  /** Empty when there is nothing to add. */
  meta: string;
}

export function footerSummary(checkout: Checkout, words: CheckoutWords): FooterSummary {
  return checkout.kind === 'return' ? returnSummary(checkout, words) : saleSummary(checkout, words);
}

function returnSummary(checkout: ReturnCheckout, words: CheckoutWords): FooterSummary {
  const { draft, entries, discountedTotal, debtOffsetAmount, customerCreditAmount } = checkout;
  const customerName = draft.selectedCustomer?.name;
  if (entries.returnResolution === 'cash') {
    return {
      label: words.t('sales.finalize.footer.amount.returnCash'),
      amount: discountedTotal,
      meta: joinParts(labelForPaymentMethod(entries.refundMethod, null, words.locale), customerName),
    };
  }
  const takenOffDebt = customerCreditAmount === 0 ? discountedTotal : debtOffsetAmount;
  return {
    label: words.t(offsetAmountKey(checkout)),
    amount: discountedTotal,
    meta: joinParts(
      (customerCreditAmount === 0 || debtOffsetAmount > 0) &&
        words.withAmount('sales.finalize.footer.meta.debt', takenOffDebt),
      customerCreditAmount > 0 &&
        words.withAmount('sales.finalize.footer.meta.returnCredit', customerCreditAmount),
      customerName,
    ),
  };
}

function offsetAmountKey({ customerCreditAmount, debtOffsetAmount }: ReturnCheckout): SalesTextKey {
  if (customerCreditAmount === 0) return 'sales.finalize.footer.amount.returnDebtOffset';
  return debtOffsetAmount === 0
    ? 'sales.finalize.footer.amount.returnCredit'
    : 'sales.finalize.footer.amount.returnBalance';
}

function saleSummary(checkout: SaleCheckout, words: CheckoutWords): FooterSummary {
  const { paymentAmountNow, outstandingAmount, appliedCustomerCredit } = checkout;
  const part = (key: SalesTextKey, amount: number) => amount > 0 && words.withAmount(key, amount);
  const isPartOfIt = paymentAmountNow > 0 && outstandingAmount > 0;
  // The money of a sale that is corrected is there already, whoever is named now and however he paid: only the
  // difference changes hands.
  const received = checkout.draft.correction?.suggestedPaymentAmount ?? 0;
  const stillToTake = received > 0 ? paymentAmountNow - received : 0;
  return {
    label: words.t(isPartOfIt ? 'sales.finalize.footer.amount.now' : 'sales.finalize.footer.amount.due'),
    amount: paymentAmountNow > 0 ? paymentAmountNow : checkout.discountedTotal,
    meta: joinParts(
      part('sales.finalize.footer.meta.takeMore', stillToTake),
      part('sales.finalize.footer.meta.giveBack', -stillToTake),
      part('sales.finalize.footer.meta.received', received),
      part('sales.finalize.footer.meta.discount', checkout.discount),
      paymentAmountNow > 0 && labelForPaymentMethod(checkout.entries.paymentMethod, null, words.locale),
      part('sales.finalize.footer.meta.credit', appliedCustomerCredit),
      part('sales.finalize.footer.meta.debt', checkout.totalOutstandingAmount),
      part('sales.finalize.footer.meta.additionalDebt', checkout.additionalDebt),
      part('sales.finalize.footer.meta.newCredit', checkout.createdCustomerCredit),
      paymentAmountNow === 0 && appliedCustomerCredit === 0 && words.t('sales.finalize.footer.meta.payLater'),
    ),
  };
}

function joinParts(...parts: (string | false | undefined)[]): string {
  return parts.filter(Boolean).join(' • ');
}

export function confirmLabel(
  checkout: Checkout,
  state: { isCostFixReady: boolean; hasGeneralError: boolean; isSubmitting: boolean },
  { t }: CheckoutWords,
): string {
  if (state.isCostFixReady) return t('sales.finalize.footer.action.fixCost');
  if (state.hasGeneralError) return t('sales.finalize.footer.action.retry');
  if (state.isSubmitting) return t('sales.finalize.footer.action.submitting');
  if (checkout.draft.correction) return t('sales.finalize.footer.action.saveCorrection');
  return t(checkout.kind === 'return' ? returnSubmitKey(checkout) : saleSubmitKey(checkout));
}

function returnSubmitKey({ entries, customerCreditAmount }: ReturnCheckout): SalesTextKey {
  if (entries.returnResolution === 'cash') return 'sales.finalize.footer.action.returnCash';
  return customerCreditAmount > 0
    ? 'sales.finalize.footer.action.returnCredit'
    : 'sales.finalize.footer.action.returnDebtOffset';
}

function saleSubmitKey(checkout: SaleCheckout): SalesTextKey {
  const { paymentAmountNow, appliedCustomerCredit, totalOutstandingAmount } = checkout;
  const isPaidByCreditAlone = paymentAmountNow === 0 && appliedCustomerCredit > 0;
  if (totalOutstandingAmount === 0) {
    return isPaidByCreditAlone ? 'sales.finalize.footer.action.process' : 'sales.finalize.footer.action.pay';
  }
  return paymentAmountNow > 0 || appliedCustomerCredit > 0
    ? 'sales.finalize.footer.action.process'
    : 'sales.finalize.footer.action.debt';
}
