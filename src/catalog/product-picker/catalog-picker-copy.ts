import { formatNumber, perLocale } from '../../domain/format/numbers';
import { translatorOf } from '../../domain/text/translate';
import { catalogPickerMessagesRu } from './catalog-picker-texts.ru';
import { catalogPickerMessagesUzLatn } from './catalog-picker-texts.uz';

/** What the picker says; a screen that picks for another reason brings its own words. */
export interface CatalogPickerCopy {
  title: string;
  description: string;
  searchLabel: string;
  searchPlaceholder: string;
  formatFoundCount: (count: number) => string;
  formatVisibleLimit: (limit: number) => string;
  emptyTitle: string;
  emptyDescription: string;
  /** Stands in a row in place of a missing category. */
  categoryFallback: string;
  /** Null for no footer. */
  footerActionLabel: string | null;
}

export const translateCatalogPickerText = translatorOf({
  ru: catalogPickerMessagesRu,
  'uz-Latn': catalogPickerMessagesUzLatn,
});

export const catalogPickerDefaultCopy = perLocale((locale): CatalogPickerCopy => {
  const text = (key: keyof typeof catalogPickerMessagesRu, parameters = {}) =>
    translateCatalogPickerText(locale, key, parameters);
  return {
    title: text('mobileProcurementProductPicker.title'),
    description: text('mobileProcurementProductPicker.description'),
    searchLabel: text('mobileProcurementProductPicker.search.label'),
    searchPlaceholder: text('mobileProcurementProductPicker.search.placeholder'),
    formatFoundCount: (count) =>
      count === 1
        ? text('mobileProcurementProductPicker.found.one')
        : text('mobileProcurementProductPicker.found.many', { count: formatNumber(count, locale) }),
    formatVisibleLimit: (limit) =>
      text('mobileProcurementProductPicker.visibleLimit', { limit: formatNumber(limit, locale) }),
    emptyTitle: text('mobileProcurementProductPicker.empty.title'),
    emptyDescription: text('mobileProcurementProductPicker.empty.description'),
    categoryFallback: text('mobileProcurementProductPicker.categoryFallback'),
    footerActionLabel: text('mobileProcurementProductPicker.footer.manualEntry'),
  };
});
