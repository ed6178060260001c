import type { CatalogPickerCopy } from '../../../catalog/product-picker/catalog-picker-copy';
import { ProductCatalogPickerSheet } from '../../../catalog/product-picker/ProductCatalogPickerSheet';
import { formatCount, formatNumber, perLocale } from '../../../domain/format/numbers';
import { itemUnitForms } from '../../../domain/text/unit-forms';
import { useLocale } from '../../../ui/LocaleProvider';
import type { DuplicatePicker } from '../actions/use-duplicate-merge';
import { translateProductDetailText } from '../model/detail-texts';

export function DuplicatePickerSheet({ picker }: { picker: DuplicatePicker }) {
  const { locale } = useLocale();
  return (
    <ProductCatalogPickerSheet
      query={picker.query}
      options={picker.options}
      copy={mergePickerCopy(locale)}
      onQueryChange={picker.search}
      onSelect={picker.choose}
      onClose={picker.close}
    />
  );
}

type OwnWording = 'formatFoundCount' | 'formatVisibleLimit' | 'footerActionLabel';
type PickerText = Exclude<keyof CatalogPickerCopy, OwnWording> | 'found' | 'visibleLimit';

const mergePickerCopy = perLocale((locale): CatalogPickerCopy => {
  const text = (key: PickerText, parameters = {}) =>
    translateProductDetailText(locale, `mobileProductDetail.management.picker.${key}`, parameters);
  return {
    title: text('title'),
    description: text('description'),
    searchLabel: text('searchLabel'),
    searchPlaceholder: text('searchPlaceholder'),
    formatFoundCount: (found) => text('found', { count: formatCount(found, locale, itemUnitForms) }),
    formatVisibleLimit: (limit) => text('visibleLimit', { limit: formatNumber(limit, locale) }),
    emptyTitle: text('emptyTitle'),
    emptyDescription: text('emptyDescription'),
    categoryFallback: text('categoryFallback'),
    footerActionLabel: null,
  };
});
