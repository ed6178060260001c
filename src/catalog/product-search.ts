// The list of goods and the pickers find the same goods for the same letters.
import { normalizeForMatching } from '../domain/records/names';
import type { Product, ProductVariant } from '../domain/records/products';

/** What a product can be found by, ready for comparing: it is searched at every letter. */
export interface ProductSearchTexts {
  modelName: string;
  productText: string;
  variantTexts: string;
}

/** Who types in a hurry writes "черный" and means what is stored as "Чёрный". */
export function normalizeForProductSearch(text: string): string {
  return normalizeForMatching(text).replaceAll('ё', 'е');
}

export function productSearchTexts(
  product: Product,
  variants: readonly ProductVariant[],
): ProductSearchTexts {
  return {
    modelName: normalizeForProductSearch(product.modelName),
    productText: normalizeForProductSearch(product.searchText),
    variantTexts: variants.map(({ searchText }) => normalizeForProductSearch(searchText)).join('\n'),
  };
}

/** Best matches first; products that match equally well keep their order. */
export function searchProducts<Entry extends { texts: ProductSearchTexts }>(
  index: readonly Entry[],
  typed: string,
): readonly Entry[] {
  const query = normalizeForProductSearch(typed);
  if (query === '') return index;
  const ranked: Entry[][] = [[], [], [], []];
  for (const entry of index) {
    const rank = catalogSearchRank(entry.texts, query);
    if (rank !== null) ranked[rank]?.push(entry);
  }
  return ranked.flat();
}

/** Null when nothing of the product holds the query. */
function catalogSearchRank(
  { modelName, productText, variantTexts }: ProductSearchTexts,
  query: string,
): 0 | 1 | 2 | 3 | null {
  if (modelName.startsWith(query)) return 0;
  if (modelName.includes(query)) return 1;
  if (productText.includes(query)) return 2;
  return variantTexts.includes(query) ? 3 : null;
}
