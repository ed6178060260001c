import type { ProductMovementRow } from '../../../catalog/summary/product-history';
import { formatDayKey } from '../../../domain/format/dates';
import { type CountForms, formatCount } from '../../../domain/format/numbers';
import { shownNote } from '../../../domain/text/own-notes';
import type { UiLocale } from '../../../domain/text/translate';
import { locationPointUnitForms, pieceUnitForms } from '../../../domain/text/unit-forms';
import { translateProductDetailText } from './detail-texts';

const movementUnitForms: CountForms = {
  ru: ['движение', 'движения', 'движений'],
  'uz-Latn': 'ta harakat',
};

const typeKeys = {
  opening: 'opening',
  receive: 'receive',
  sale: 'sale',
  return: 'return',
  'sale-void': 'saleVoid',
  adjustment: 'adjustment',
  'transfer-in': 'transferIn',
  'transfer-out': 'transferOut',
  'merge-out': 'mergeOut',
  'merge-in': 'mergeIn',
} as const satisfies Record<ProductMovementRow['movementType'], string>;

/** Short, as they stand over the place: «Перенос в», «Чорсу». */
export function movementTypeLabel(
  movementType: ProductMovementRow['movementType'],
  locale: UiLocale,
): string {
  return translateProductDetailText(locale, `mobileProductDetail.movements.type.${typeKeys[movementType]}`);
}

/** Where it happened, and what is known of a single movement or how many there were. */
export function movementDetails(row: ProductMovementRow, locale: UiLocale): string {
  if (row.movementCount > 1) {
    return `${placesLabel(row.locationLabels, locale)} • ${formatCount(row.movementCount, locale, movementUnitForms)}`;
  }
  const details = [countedLabel(row, locale), row.locationLabels[0], shownNote(row.note, locale)].filter(
    Boolean,
  );
  return details.join(', ') || formatDayKey(row.dayKey, locale);
}

function placesLabel([label, ...others]: readonly string[], locale: UiLocale): string {
  if (others.length > 0) return formatCount(others.length + 1, locale, locationPointUnitForms);
  return label ?? translateProductDetailText(locale, 'mobileProductDetail.movements.locationFallback');
}

function countedLabel({ movementType, countedOnHand }: ProductMovementRow, locale: UiLocale): string | null {
  if (movementType !== 'adjustment' || countedOnHand === null) return null;
  const count = formatCount(countedOnHand, locale, pieceUnitForms);
  return translateProductDetailText(locale, 'mobileProductDetail.movements.counted', { count });
}
