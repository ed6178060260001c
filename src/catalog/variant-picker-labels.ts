import { formatNumber } from '../domain/format/numbers';
import type { UiLocale } from '../domain/text/translate';
import type { ColorOption } from './variant-picker-rows';
import { translateVariantPickerText } from './variant-picker-texts';

export type StockPlace = 'store' | 'warehouse';

export function variantStockText(locale: UiLocale, place: StockPlace, count: number): string {
  return translateVariantPickerText(locale, `sales.variantPicker.stock.${place}`, {
    count: formatNumber(count, locale),
  });
}

export function colorOptionLabel(
  locale: UiLocale,
  option: Pick<ColorOption, 'label' | 'usesNoColorFallback'>,
): string {
  return option.usesNoColorFallback
    ? translateVariantPickerText(locale, 'sales.variantPicker.noColor')
    : option.label;
}
