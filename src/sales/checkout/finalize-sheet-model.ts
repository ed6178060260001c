// The arithmetic of the checkout: from the draft and the entries to every amount that the sheet shows.
import { isRetailSaleType, isReturnSaleType } from '../../accounting/drafts/draft-rules';
import {
  findStockShortages,
  type StockShortage,
  splitSalePayment,
} from '../../accounting/finalize/finalize-checks';
import { addSafeIntegers, subtractSafeIntegers } from '../../domain/format/integers';
import { toMoneyInputText, tryParseMoneyInput } from '../../domain/format/money';
import { readNumber } from '../../domain/format/typed-numbers';
import type { CheckoutEntries } from '../drafts/draft-memory';
import type { CorrectionSummary } from '../view-model/view-model-types';
import type {
  Checkout,
  CheckoutDraft,
  CheckoutErrors,
  FinalizePaymentMode,
  ReturnCheckout,
  SaleCheckout,
} from './finalize-sheet-types';

/** A correction starts from the way in which the first sale was paid. */
export function startingEntries(correction: CorrectionSummary | null): CheckoutEntries {
  return {
    paymentMode: correction?.suggestedMode ?? 'full',
    partialAmountText: toMoneyInputText(correction?.suggestedPaymentAmount),
    discountText: toMoneyInputText(correction?.originalDiscountAmount),
    paymentMethod: correction?.suggestedPaymentMethod ?? 'cash',
    returnResolution: 'cash',
    refundMethod: 'cash',
    transferRecipient: '',
    additionalDebtText: '',
  };
}

export function priceCheckout(
  draft: CheckoutDraft,
  entries: CheckoutEntries,
  canKeepCustomerCredit: boolean,
): Checkout {
  return isReturnSaleType(draft.saleType)
    ? priceReturn(draft, entries, canKeepCustomerCredit)
    : priceSale(draft, entries);
}

/** Whether the same customer pays, gets and owes the same. */
export function isSameDeal(one: Checkout, other: Checkout): boolean {
  const sums = sumsOf(other);
  return (
    one.kind === other.kind &&
    one.draft.selectedCustomer?.id === other.draft.selectedCustomer?.id &&
    sumsOf(one).every((sum, index) => sum === sums[index])
  );
}

function sumsOf(checkout: Checkout): number[] {
  const { discountedTotal } = checkout;
  if (checkout.kind === 'return') return [discountedTotal, checkout.debtOffsetAmount];
  const { paymentAmountNow, totalOutstandingAmount, createdCustomerCredit } = checkout;
  return [discountedTotal, paymentAmountNow, totalOutstandingAmount, createdCustomerCredit];
}

function priceSale(draft: CheckoutDraft, entries: CheckoutEntries): SaleCheckout {
  const { selectedCustomer } = draft;
  const requiresFullPayment = isRetailSaleType(draft.saleType);
  const paymentMode = requiresFullPayment ? 'full' : entries.paymentMode;

  const discount = parseDiscountInput(entries.discountText, draft.total);
  const discountedTotal = subtractSafeIntegers(draft.total, discount.amount, 'Discounted sale total');
  const availableCustomerCredit = creditForSale(draft);
  const payment = paymentAmountForMode(
    paymentMode,
    discountedTotal,
    entries.partialAmountText,
    availableCustomerCredit,
  );
  const preview = previewPayment({
    saleTotal: discountedTotal,
    paymentAmountNow: payment.amount,
    paymentMethod: payment.amount > 0 ? entries.paymentMethod : null,
    availableCustomerCredit,
    customerId: selectedCustomer?.id ?? null,
  });
  const outstandingAmount = preview.split?.outstandingAmount ?? discountedTotal;

  const canAddAdditionalDebt =
    !requiresFullPayment &&
    draft.correction === null &&
    selectedCustomer !== null &&
    (paymentMode === 'debt' || outstandingAmount > 0);
  const additionalDebt = readAdditionalDebt(
    canAddAdditionalDebt ? entries.additionalDebtText : '',
    outstandingAmount,
  );
  return {
    kind: 'sale',
    draft,
    entries,
    requiresFullPayment,
    paymentMode,
    discount: discount.amount,
    discountedTotal,
    availableCustomerCredit,
    paymentAmountNow: payment.amount,
    appliedCustomerCredit: preview.split?.appliedCustomerCredit ?? 0,
    createdCustomerCredit: preview.split?.createdCustomerCredit ?? 0,
    outstandingAmount,
    canAddAdditionalDebt,
    additionalDebt: additionalDebt.amount,
    totalOutstandingAmount: additionalDebt.totalOutstandingAmount,
    shortages: findShortages(draft),
    errors: {
      discount: discount.errorCode,
      payment: payment.errorCode,
      preview: preview.errorCode,
      additionalDebt: additionalDebt.errorCode,
    },
  };
}

interface AmountReading<Field extends keyof CheckoutErrors> {
  amount: number;
  errorCode: CheckoutErrors[Field];
}

function parseDiscountInput(text: string, total: number): AmountReading<'discount'> {
  const { value, error } = readNumber(text, 'whole');
  if (error !== null) return { amount: 0, errorCode: 'invalid' };
  const amount = value ?? 0;
  return amount > total ? { amount: 0, errorCode: 'exceeds-total' } : { amount, errorCode: null };
}

function paymentAmountForMode(
  mode: FinalizePaymentMode,
  discountedTotal: number,
  partialAmountText: string,
  availableCustomerCredit: number,
): AmountReading<'payment'> {
  switch (mode) {
    case 'full':
      return { amount: amountAfterCredit(discountedTotal, availableCustomerCredit), errorCode: null };
    case 'debt':
      return { amount: 0, errorCode: null };
    case 'partial': {
      const { amount, errorMessage } = tryParseMoneyInput(partialAmountText);
      return { amount, errorCode: errorMessage === null ? null : 'invalid' };
    }
  }
}

function amountAfterCredit(discountedTotal: number, availableCustomerCredit: number): number {
  return Math.max(
    subtractSafeIntegers(discountedTotal, availableCustomerCredit, 'Sale amount after customer credit'),
    0,
  );
}

/** What the customer could spend; for a correction, once the sale that it replaces is voided. */
function creditForSale({ selectedCustomer, correction }: CheckoutDraft): number {
  if (selectedCustomer === null) return 0;
  if (correction === null || correction.sourceCustomerId !== selectedCustomer.id) {
    return selectedCustomer.availableCredit;
  }
  const released = subtractSafeIntegers(
    correction.originalDebtRemaining,
    selectedCustomer.outstandingBalance,
    'Correction preview released customer balance',
  );
  const credit = addSafeIntegers(
    released,
    correction.availableCustomerCreditAdjustment,
    'Correction preview customer credit',
  );
  return Math.max(credit, 0);
}

type Payment = Parameters<typeof splitSalePayment>[0];

function previewPayment(payment: Payment): {
  split: ReturnType<typeof splitSalePayment> | null;
  errorCode: CheckoutErrors['preview'];
} {
  const due = amountAfterCredit(payment.saleTotal, payment.availableCustomerCredit);
  if (payment.customerId === null && payment.paymentAmountNow > due) {
    return { split: null, errorCode: 'overpayment-needs-customer' };
  }
  try {
    return { split: splitSalePayment(payment), errorCode: null };
  } catch {
    return { split: null, errorCode: 'preview-unavailable' };
  }
}

function readAdditionalDebt(
  text: string,
  outstandingAmount: number,
): AmountReading<'additionalDebt'> & { totalOutstandingAmount: number } {
  const unreadable = {
    amount: 0,
    errorCode: 'invalid',
    totalOutstandingAmount: outstandingAmount,
  } as const;
  const { amount, errorMessage } = tryParseMoneyInput(text);
  if (errorMessage !== null) return unreadable;
  try {
    const total = addSafeIntegers(outstandingAmount, amount, 'Sale total outstanding amount');
    return { amount, errorCode: null, totalOutstandingAmount: total };
  } catch {
    return unreadable;
  }
}

/** A correction first puts back what the replaced sale took. */
function findShortages({ lines, correction }: CheckoutDraft): StockShortage[] {
  const onHandByVariant = new Map(
    lines.map(({ variantId, storeOnHand }) => [
      variantId,
      addSafeIntegers(
        storeOnHand,
        correction?.restoredQuantityByVariant.get(variantId) ?? 0,
        'Correction preview stock',
      ),
    ]),
  );
  return findStockShortages(lines, onHandByVariant);
}

function priceReturn(
  draft: CheckoutDraft,
  entries: CheckoutEntries,
  canKeepCustomerCredit: boolean,
): ReturnCheckout {
  const customerOutstanding = Math.max(draft.selectedCustomer?.outstandingBalance ?? 0, 0);
  const isOffset = entries.returnResolution === 'debt-offset';
  const debtOffsetAmount = isOffset ? Math.min(draft.total, customerOutstanding) : 0;
  return {
    kind: 'return',
    draft,
    entries,
    discountedTotal: draft.total,
    customerOutstanding,
    canKeepCustomerCredit,
    debtOffsetAmount,
    customerCreditAmount:
      isOffset && canKeepCustomerCredit
        ? subtractSafeIntegers(draft.total, debtOffsetAmount, 'Return amount kept as customer credit')
        : 0,
  };
}
