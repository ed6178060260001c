// The list of goods and the pickers find the same goods for the same letters.
import { normalizeForSearch } from '../domain/records/names';
import type { Product, ProductVariant } from '../domain/records/products';

/** What a product can be found by, ready for comparing: it is searched at every letter. */
export interface ProductSearchTexts {
  modelName: string;
  productText: string;
  variantTexts: string;
}

export function productSearchTexts(
  product: Product,
  variants: readonly ProductVariant[],
): ProductSearchTexts {
  return {
    modelName: normalizeForSearch(product.modelName),
    productText: normalizeForSearch(product.searchText),
    variantTexts: variants.map(({ searchText }) => normalizeForSearch(searchText)).join('\n'),
  };
}

/** Best matches first; products that match equally well keep their order. */
export function searchProducts<Entry extends { texts: ProductSearchTexts }>(
  index: readonly Entry[],
  typed: string,
): readonly Entry[] {
  const query = normalizeForSearch(typed);
  if (query === '') return index;
  const words = query.split(' ');
  const ranked: Entry[][] = [[], [], [], [], []];
  for (const entry of index) {
    const rank = catalogSearchRank(entry.texts, query, words);
    if (rank !== null) ranked[rank]?.push(entry);
  }
  return ranked.flat();
}

/** Null when nothing of the product holds the query. */
function catalogSearchRank(
  { modelName, productText, variantTexts }: ProductSearchTexts,
  query: string,
  words: readonly string[],
): 0 | 1 | 2 | 3 | 4 | null {
  if (modelName.startsWith(query)) return 0;
  if (modelName.includes(query)) return 1;
  if (productText.includes(query)) return 2;
  if (variantTexts.includes(query)) return 3;
  // "2512 чёрный" names a model and a colour, with other words between them.
  return words.every((word) => productText.includes(word) || variantTexts.includes(word)) ? 4 : null;
}
