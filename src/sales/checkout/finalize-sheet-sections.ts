// What the sections of the checkout list besides their fields.

import { customerBalanceLabel } from '../../customers/balances/balance-labels';
import { addSafeIntegers, subtractSafeIntegers } from '../../domain/format/integers';
import { keepDigitGroupsTogether } from '../../domain/format/money';
import type { SalesTextKey } from '../texts/sales-texts';
import type { CorrectionSummary } from '../view-model/view-model-types';
import type { ReturnCheckout, SaleCheckout } from './finalize-sheet-types';
import type { CheckoutWords } from './finalize-sheet-words';

export interface SummaryChip {
  text: string;
  tone: 'neutral' | 'success' | 'debt';
}

function chipList(words: CheckoutWords, chips: [SalesTextKey, number, SummaryChip['tone']][]): SummaryChip[] {
  return chips
    .filter(([, amount]) => amount > 0)
    .map(([key, amount, tone]) => ({ text: words.withAmount(key, amount), tone }));
}

export function paymentChips(checkout: SaleCheckout, words: CheckoutWords): SummaryChip[] {
  // While a part is paid, the rows under the amount field say what stays as debt.
  const debt = checkout.paymentMode === 'partial' ? 0 : checkout.outstandingAmount;
  return chipList(words, [
    ['sales.finalize.payment.summary.availableCredit', checkout.availableCustomerCredit, 'neutral'],
    ['sales.finalize.payment.summary.appliedCredit', checkout.appliedCustomerCredit, 'success'],
    ['sales.finalize.payment.summary.debt', debt, 'debt'],
    ['sales.finalize.payment.summary.newCredit', checkout.createdCustomerCredit, 'neutral'],
  ]);
}

export function returnChips(checkout: ReturnCheckout, words: CheckoutWords): SummaryChip[] {
  const { draft, entries, discountedTotal, customerCreditAmount } = checkout;
  const chip = (key: SalesTextKey, amount: number): SummaryChip => ({
    text: words.withAmount(key, amount),
    tone: 'neutral',
  });
  const chips = [chip('sales.finalize.return.summary.returnAmount', discountedTotal)];
  if (draft.selectedCustomer) {
    const { outstandingBalance, outstandingLabel } = draft.selectedCustomer;
    const tone = outstandingBalance > 0 ? 'debt' : outstandingBalance < 0 ? 'success' : 'neutral';
    chips.push({ text: keepDigitGroupsTogether(outstandingLabel), tone });
  }
  if (entries.returnResolution === 'cash') {
    return [...chips, chip('sales.finalize.return.summary.cashPayout', discountedTotal)];
  }
  if (customerCreditAmount === 0) {
    return [...chips, chip('sales.finalize.return.summary.debtOffset', discountedTotal)];
  }
  if (checkout.customerOutstanding > 0) {
    chips.push(chip('sales.finalize.return.summary.debtOffset', checkout.debtOffsetAmount));
  }
  return [...chips, chip('sales.finalize.return.summary.credit', customerCreditAmount)];
}

export interface OffsetOption {
  /** Names the texts of the option. */
  kind: 'debtOffset' | 'debtAndCredit' | 'credit';
  disabled: boolean;
}

/** What becomes of a return without money: it lowers the debt, stays as credit, or both. */
export function offsetOption(checkout: ReturnCheckout): OffsetOption {
  const { draft, customerOutstanding, canKeepCustomerCredit, discountedTotal } = checkout;
  const hasCustomer = draft.selectedCustomer !== null;
  const fitsIntoDebt = hasCustomer && customerOutstanding >= discountedTotal;
  const kind =
    !canKeepCustomerCredit || fitsIntoDebt
      ? 'debtOffset'
      : customerOutstanding > 0
        ? 'debtAndCredit'
        : 'credit';
  return { kind, disabled: !hasCustomer || (customerOutstanding === 0 && !canKeepCustomerCredit) };
}

export interface CustomerBalancePreview {
  beforeLabel: string;
  afterLabel: string;
  direction: 'up' | 'down' | 'same';
  /** For a screen reader. */
  description: string;
}

export function customerBalancePreview(
  checkout: SaleCheckout,
  words: CheckoutWords,
): CustomerBalancePreview | null {
  const { selectedCustomer, correction, moneyConfig } = checkout.draft;
  if (selectedCustomer === null || correction !== null || checkout.errors.preview !== null) return null;
  const before = selectedCustomer.outstandingBalance;
  const after = customerBalanceAfterSale(before, checkout);
  if (after === null || (before === 0 && after === 0)) return null;
  const beforeLabel = keepDigitGroupsTogether(selectedCustomer.outstandingLabel);
  const afterLabel = keepDigitGroupsTogether(customerBalanceLabel(after, words.locale, moneyConfig));
  return {
    beforeLabel,
    afterLabel,
    direction: after > before ? 'up' : after < before ? 'down' : 'same',
    description: words.t('sales.finalize.customerDebt.aria', { before: beforeLabel, after: afterLabel }),
  };
}

/** Null for amounts so large that the balance could not be counted. */
function customerBalanceAfterSale(
  before: number,
  sale: Pick<
    SaleCheckout,
    'appliedCustomerCredit' | 'outstandingAmount' | 'additionalDebt' | 'createdCustomerCredit'
  >,
): number | null {
  const label = 'Customer balance preview';
  try {
    const withoutCredit = addSafeIntegers(before, sale.appliedCustomerCredit, `${label}: consumed credit`);
    const withDebt = addSafeIntegers(withoutCredit, sale.outstandingAmount, `${label}: sale debt`);
    const withAll = addSafeIntegers(withDebt, sale.additionalDebt, `${label}: additional debt`);
    return subtractSafeIntegers(withAll, sale.createdCustomerCredit, `${label}: new credit`);
  } catch {
    return null;
  }
}

export interface CorrectionRow {
  row: 'total' | 'discount' | 'paid' | 'debt';
  before: number;
  after: number;
}

export function correctionRows(checkout: SaleCheckout, correction: CorrectionSummary): CorrectionRow[] {
  const { discountedTotal, outstandingAmount } = checkout;
  const paid = subtractSafeIntegers(discountedTotal, outstandingAmount, 'Correction preview paid total');
  return [
    { row: 'total', before: correction.originalTotal, after: discountedTotal },
    { row: 'discount', before: correction.originalDiscountAmount, after: checkout.discount },
    { row: 'paid', before: correction.originalPaidTotal, after: paid },
    { row: 'debt', before: correction.originalDebtRemaining, after: outstandingAmount },
  ];
}
