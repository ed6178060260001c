// Why a draft can't be finalized yet, and what the sheet says about it.

import { formatCount } from '../../domain/format/numbers';
import type { UiLocale } from '../../domain/text/translate';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import { translateSalesText } from '../texts/sales-texts';
import type { SaleViewLine } from '../view-model/view-model-types';
import type { Checkout, CheckoutErrors, ReturnCheckout, SaleCheckout } from './finalize-sheet-types';
import type { CheckoutWords } from './finalize-sheet-words';

export interface FieldError {
  field: 'purchase-discount' | 'payment' | 'additional-debt';
  text: string;
}

/** The one entry that is asked to be put right first. */
export function findFieldError(checkout: Checkout, words: CheckoutWords): FieldError | null {
  if (checkout.kind === 'return') return null;
  const { discount, payment, preview, additionalDebt } = errorTexts(checkout.errors, words);
  if (discount) return { field: 'purchase-discount', text: discount };
  if (payment ?? preview) return { field: 'payment', text: payment ?? preview ?? '' };
  return additionalDebt ? { field: 'additional-debt', text: additionalDebt } : null;
}

const errorKeys = {
  discount: {
    'exceeds-total': 'sales.finalize.discount.error.exceedsTotal',
    invalid: 'sales.finalize.discount.error.invalid',
  },
  payment: { invalid: 'sales.finalize.payment.error.invalid' },
  preview: {
    'overpayment-needs-customer': 'sales.finalize.payment.error.overpaymentNeedsCustomer',
    'preview-unavailable': 'sales.finalize.payment.error.previewUnavailable',
  },
  additionalDebt: { invalid: 'sales.finalize.additionalDebt.error.invalid' },
} as const;

function errorTexts(errors: CheckoutErrors, { withCurrency }: CheckoutWords) {
  return {
    discount: errors.discount && withCurrency(errorKeys.discount[errors.discount]),
    payment: errors.payment && withCurrency(errorKeys.payment[errors.payment]),
    preview: errors.preview && withCurrency(errorKeys.preview[errors.preview]),
    additionalDebt: errors.additionalDebt && withCurrency(errorKeys.additionalDebt[errors.additionalDebt]),
  };
}

/** Null when the draft may be finalized. */
export function findBlocker(checkout: Checkout, words: CheckoutWords): string | null {
  const { lines, selectedCustomer } = checkout.draft;
  if (lines.length === 0) return words.t('sales.finalize.blocker.empty');
  if (selectedCustomer?.isHidden) return words.t('sales.finalize.blocker.customerHidden');
  return checkout.kind === 'return' ? returnBlocker(checkout, words) : saleBlocker(checkout, words);
}

function returnBlocker(checkout: ReturnCheckout, { locale, t }: CheckoutWords): string | null {
  const { draft, entries, customerOutstanding } = checkout;
  const costBlocker = costBlockerText(locale, draft.lines, draft.canFixCost);
  if (costBlocker !== null) return costBlocker;
  if (entries.returnResolution === 'cash') return null;
  if (draft.selectedCustomer === null) return t('sales.finalize.blocker.return.customerRequired');
  if (checkout.canKeepCustomerCredit) return null;
  if (customerOutstanding === 0) return t('sales.finalize.blocker.return.noDebt');
  return checkout.discountedTotal > customerOutstanding
    ? t('sales.finalize.blocker.return.exceedsDebt')
    : null;
}

function saleBlocker(checkout: SaleCheckout, words: CheckoutWords): string | null {
  const { draft, requiresFullPayment } = checkout;
  if (checkout.shortages.length > 0) return words.t('sales.finalize.blocker.stock.title');
  const { discount, payment, preview, additionalDebt } = errorTexts(checkout.errors, words);
  const firstError =
    costBlockerText(words.locale, draft.lines, draft.canFixCost) ??
    discount ??
    payment ??
    additionalDebt ??
    preview;
  if (firstError !== null) return firstError;
  if (requiresFullPayment) {
    return checkout.outstandingAmount > 0 ? words.t('sales.finalize.blocker.retailFullPayment') : null;
  }
  return checkout.totalOutstandingAmount > 0 && draft.selectedCustomer === null
    ? words.t('sales.finalize.blocker.sale.customerRequired')
    : null;
}

function costBlockerText(
  locale: UiLocale,
  lines: readonly SaleViewLine[],
  canFixCost: boolean,
): string | null {
  const issues = lines.filter(({ costIssueLabel }) => costIssueLabel !== null);
  if (issues.length === 0) return null;
  const fixable = canFixCost ? issues.filter(({ isCostFixable }) => isCostFixable) : [];
  if (fixable.length === 0) return issues.map(({ costIssueLabel }) => costIssueLabel).join(' ');
  return translateSalesText(locale, 'sales.finalize.blocker.costFixable', {
    items: fixable.map(({ itemLabel }) => itemLabel).join(', '),
  });
}

/** The line whose unit cost the user can enter right now, before the draft is finalized. */
export function findCostFixLine({ draft }: Checkout): SaleViewLine | null {
  if (!draft.canFixCost) return null;
  return draft.lines.find((line) => line.costIssueLabel !== null && line.isCostFixable) ?? null;
}

export function shortageTexts(checkout: Checkout, { locale, t }: CheckoutWords): string[] {
  if (checkout.kind === 'return') return [];
  return checkout.shortages.map(({ itemLabel, requestedQuantity, onHand }) =>
    t('sales.finalize.blocker.stock.item', {
      item: itemLabel,
      requested: formatCount(requestedQuantity, locale, pieceUnitForms),
      available: formatCount(Math.max(onHand, 0), locale, pieceUnitForms),
    }),
  );
}

export type LocalErrorKind = 'submit' | 'prepare' | 'changed';

/** What went wrong last, whatever the entries say; null when nothing did. */
export function generalErrorText(
  { draft, kind }: Checkout,
  failure: { errorMessage: string | null; hasSubmissionError: boolean; localError: LocalErrorKind | null },
  { t }: CheckoutWords,
): string | null {
  if (failure.errorMessage !== null && failure.localError !== 'changed') return failure.errorMessage;
  if (failure.hasSubmissionError || failure.localError === 'submit') {
    return t(`sales.finalize.error.${draft.correction ? 'correction' : kind}`);
  }
  return failure.localError && t(`sales.finalize.error.${failure.localError}`);
}
