// The products of the catalogue that a line can be ordered as.
import { type CatalogProductOption, pickerOptionsOf } from '../../catalog/product-picker/picker-options';
import type { Product, ProductVariant } from '../../domain/records/products';
import type { UiLocale } from '../../domain/text/translate';
import { activeCatalogProducts } from '../rules/receipt-catalogue';

export interface Catalogue {
  products: readonly Product[];
  productVariants: readonly ProductVariant[];
}

export function catalogProductOptions(catalogue: Catalogue, locale: UiLocale): CatalogProductOption[] {
  return pickerOptionsOf(activeCatalogProducts(catalogue), locale);
}
