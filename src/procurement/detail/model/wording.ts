// How amounts and pieces are said on the page of a purchase.
import { formatCount, formatSignedCount } from '../../../domain/format/numbers';
import { formatScaledAmountWithCurrency, withMinusSign } from '../../../domain/format/scaled-decimals';
import type { SupplierCurrency } from '../../../domain/records/procurement';
import type { UiLocale } from '../../../domain/text/translate';
import { pieceUnitForms } from '../../../domain/text/unit-forms';

export const receiptUnitForms = { ru: ['приёмка', 'приёмки', 'приёмок'], 'uz-Latn': 'qabul' } as const;
export const shortageUnitForms = {
  ru: ['недостача', 'недостачи', 'недостач'],
  'uz-Latn': 'kamomad',
} as const;
export const correctionUnitForms = {
  ru: ['корректировка', 'корректировки', 'корректировок'],
  'uz-Latn': 'tuzatish',
} as const;

export const piecesText = (count: number, locale: UiLocale) => formatCount(count, locale, pieceUnitForms);

/** What is added says so by its plus. */
const withSign = (value: number, text: string) => (value > 0 ? `+${text}` : withMinusSign(text));

export const signedPiecesText = (count: number, locale: UiLocale) =>
  withSign(count, formatSignedCount(count, locale, pieceUnitForms));

/** Only what the correction changed: pieces, an amount, or both. */
export function correctionTexts(
  { quantityDeltaPieces, amountLocalDelta }: { quantityDeltaPieces: number; amountLocalDelta: number },
  currency: SupplierCurrency,
  locale: UiLocale,
): string[] {
  const amount = formatScaledAmountWithCurrency(amountLocalDelta, currency, locale);
  return [
    ...(quantityDeltaPieces === 0 ? [] : [signedPiecesText(quantityDeltaPieces, locale)]),
    ...(amountLocalDelta === 0 ? [] : [withSign(amountLocalDelta, amount)]),
  ];
}
