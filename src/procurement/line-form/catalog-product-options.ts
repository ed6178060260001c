// The products of the catalogue that a line can be ordered as.
import type { CatalogPickerOption } from '../../catalog/product-picker/ProductCatalogPickerSheet';
import { sortByLocalizedLabel } from '../../domain/format/collation';
import { formatProductLabel } from '../../domain/records/names';
import type { Product, ProductVariant } from '../../domain/records/products';
import type { UiLocale } from '../../domain/text/translate';
import { activeCatalogProducts } from '../rules/receipt-catalogue';

export interface CatalogProductOption extends CatalogPickerOption {
  /** What the line says about it once it is chosen. */
  label: string;
}

export interface Catalogue {
  products: readonly Product[];
  productVariants: readonly ProductVariant[];
}

export function catalogProductOptions(catalogue: Catalogue, locale: UiLocale): CatalogProductOption[] {
  const options = activeCatalogProducts(catalogue).map((product) => {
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
