// Products as the picker offers them, in the order of their names.
import { sortByLocalizedLabel } from '../../domain/format/collation';
import { formatProductLabel } from '../../domain/records/names';
import type { Product } from '../../domain/records/products';
import type { UiLocale } from '../../domain/text/translate';
import type { CatalogPickerOption } from './ProductCatalogPickerSheet';

export interface CatalogProductOption extends CatalogPickerOption {
  /** What a form says about it once it is chosen. */
  label: string;
}

export function pickerOptionsOf(products: readonly Product[], locale: UiLocale): CatalogProductOption[] {
  const options = products.map((product) => {
    const modelName = formatProductLabel(product.modelName);
    const category = product.category ?? '';
    return {
      id: product.id,
      modelName,
      category,
      searchText: `${modelName} ${category}`,
      label: catalogProductLabel({ modelName, category }),
    };
  });
  return sortByLocalizedLabel({
    items: options,
    labelOf: ({ label }) => label,
    stableKeyOf: ({ id }) => id,
    locale,
  });
}

export function catalogProductLabel({
  modelName,
  category,
}: {
  modelName: string;
  category: string | null;
}): string {
  return category ? `${modelName} • ${category}` : modelName;
}
