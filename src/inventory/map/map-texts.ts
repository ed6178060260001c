import { type CountForms, formatCount, formatNumber } from '../../domain/format/numbers';
import { type TranslationParameters, translatorOf, type UiLocale } from '../../domain/text/translate';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import type { MapCoordinate } from './map-cells';
import { warehouseMapMessagesRu } from './map-texts.ru';
import { warehouseMapMessagesUzLatn } from './map-texts.uz';

export type MapTextKey = keyof typeof warehouseMapMessagesRu;

export const translateMapText = translatorOf({
  ru: warehouseMapMessagesRu,
  'uz-Latn': warehouseMapMessagesUzLatn,
});

const placeUnitForms: CountForms = { ru: ['место', 'места', 'мест'], 'uz-Latn': 'joy' };
export const rowUnitForms: CountForms = { ru: ['ряд', 'ряда', 'рядов'], 'uz-Latn': 'qator' };
export const placementUnitForms: CountForms = {
  ru: ['размещение', 'размещения', 'размещений'],
  'uz-Latn': 'joylashtirish',
};
export const mapProductUnitForms: CountForms = { ru: ['товар', 'товара', 'товаров'], 'uz-Latn': 'tovar' };

export function formatPlaceCount(count: number, locale: UiLocale): string {
  return formatCount(count, locale, placeUnitForms);
}

/** Whoever stands in a warehouse counts from one. */
export function coordinateParameters({ row, column }: MapCoordinate, locale: UiLocale) {
  return { row: formatNumber(row + 1, locale), column: formatNumber(column + 1, locale) };
}

export function fullCoordinateLabel(coordinate: MapCoordinate, locale: UiLocale): string {
  return translateMapText(locale, 'warehouseMap.coordinate.full', coordinateParameters(coordinate, locale));
}

export function columnCoordinateLabel(coordinate: MapCoordinate, locale: UiLocale): string {
  return translateMapText(locale, 'warehouseMap.coordinate.column', coordinateParameters(coordinate, locale));
}

export function compactCoordinateLabel(coordinate: MapCoordinate, locale: UiLocale): string {
  return translateMapText(
    locale,
    'warehouseMap.coordinate.compact',
    coordinateParameters(coordinate, locale),
  );
}

/** Why the map refused; where that has no words in the language of the reader, which action failed. */
export function mapErrorText(error: unknown, locale: UiLocale, key: MapTextKey): string {
  return localizedValidationMessage(error, locale, translateMapText(locale, key));
}

/** A text that follows the language for as long as it is on the screen. */
export type DeferredMapText = (locale: UiLocale) => string;

export function deferredMapText(
  key: MapTextKey,
  parameters?: TranslationParameters | ((locale: UiLocale) => TranslationParameters),
): DeferredMapText {
  return (locale) =>
    translateMapText(locale, key, typeof parameters === 'function' ? parameters(locale) : parameters);
}
