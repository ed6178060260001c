// What a product's own texts and sizes tell about it, so that the owner is asked only for the rest.
import { groupBy } from '../../domain/collections';
import { compareRussianNumbers } from '../../domain/format/collation';
import { livingVariants } from '../../domain/records/merged-goods';
import {
  type GarmentType,
  maxSizeRunsPerProduct,
  type Product,
  type ProductVariant,
  type Season,
} from '../../domain/records/products';
import {
  denimWords,
  garmentTypeKeywordTable,
  type KeywordTable,
  seasonKeywordTable,
} from './attribute-keywords';
import { normalizeAttributeText } from './attribute-words';
import type { DescribedProduct } from './described-products';
import { normalizeSizeRun } from './size-runs';

type KeywordReason = { kind: 'keyword'; word: string };
type CatalogDefaultReason = { kind: 'catalogDefault' };
type CategoryReason = { kind: 'category'; category: string };
type VariantSizeReason = { kind: 'variantSize'; text: string };

export interface ProductAttributeGuess {
  season: Season | null;
  seasonReason: KeywordReason | null;
  garmentType: GarmentType | null;
  garmentTypeReason: CategoryReason | KeywordReason | CatalogDefaultReason | null;
  sizeRuns: string[];
  sizeRunReason: VariantSizeReason | CatalogDefaultReason | null;
}

/** What most of the tagged products are. */
export interface CatalogAttributeDefaults {
  garmentType: GarmentType | null;
  sizeRun: string | null;
}

type GuessedProduct = Pick<Product, 'modelName' | 'category' | 'notes'>;

export function guessProductAttributes({
  product,
  variants,
  defaults = { garmentType: null, sizeRun: null },
}: {
  product: GuessedProduct;
  variants: readonly ProductVariant[];
  defaults?: CatalogAttributeDefaults;
}): ProductAttributeGuess {
  const text = [product.modelName, product.category ?? '', product.notes ?? ''].join(' ');
  const season = guessSeason(text);
  return {
    season: season?.season ?? null,
    seasonReason: season && { kind: 'keyword', word: season.word },
    ...guessTypeOf(product.category, text, defaults.garmentType),
    ...guessSizeRuns(variants, defaults.sizeRun),
  };
}

export function guessSeason(text: string): { season: Season; word: string } | null {
  const match = findKeyword(text, seasonKeywordTable);
  return match && { season: match.value, word: match.word };
}

export function guessGarmentType(text: string): { garmentType: GarmentType; word: string } | null {
  const match = findKeyword(text, garmentTypeKeywordTable);
  const denim = findKeyword<GarmentType>(text, [['jeans', denimWords]]);
  const found = denim && (match === null || match.value === 'pants') ? denim : match;
  return found && { garmentType: found.value, word: found.word };
}

export function catalogAttributeDefaults(products: readonly DescribedProduct[]): CatalogAttributeDefaults {
  const tagged = products.filter(({ tagsConfirmedAt }) => tagsConfirmedAt);
  const [garmentType = null] = rankByFrequency(tagged.flatMap((product) => product.garmentType ?? []));
  const [sizeRun = null] = rankByFrequency(tagged.flatMap(({ sizeRuns }) => sizeRuns));
  return { garmentType, sizeRun };
}

function guessTypeOf(
  category: string | null,
  text: string,
  fallback: GarmentType | null,
): Pick<ProductAttributeGuess, 'garmentType' | 'garmentTypeReason'> {
  const byCategory = category && guessGarmentType(category);
  if (byCategory) {
    return { garmentType: byCategory.garmentType, garmentTypeReason: { kind: 'category', category } };
  }
  const byText = guessGarmentType(text);
  if (byText) {
    return { garmentType: byText.garmentType, garmentTypeReason: { kind: 'keyword', word: byText.word } };
  }
  return { garmentType: fallback, garmentTypeReason: fallback && { kind: 'catalogDefault' } };
}

function guessSizeRuns(
  variants: readonly ProductVariant[],
  fallback: string | null,
): Pick<ProductAttributeGuess, 'sizeRuns' | 'sizeRunReason'> {
  const sized = livingVariants(variants).flatMap(({ sizeRangeText }) => {
    const run = normalizeSizeRun(sizeRangeText);
    return run === null ? [] : { run, text: sizeRangeText ?? '' };
  });
  const ranked = rankByFrequency(sized, ({ run }) => run).slice(0, maxSizeRunsPerProduct);
  const [mostFrequent] = ranked;
  if (mostFrequent) {
    return {
      sizeRuns: ranked.map(({ run }) => run).sort(compareRussianNumbers),
      sizeRunReason: { kind: 'variantSize', text: mostFrequent.text },
    };
  }
  return fallback === null
    ? { sizeRuns: [], sizeRunReason: null }
    : { sizeRuns: [fallback], sizeRunReason: { kind: 'catalogDefault' } };
}

/** Each kind of item once, the most frequent first; of equally frequent ones that which came first. */
function rankByFrequency<Item>(
  items: readonly Item[],
  keyOf: (item: Item) => unknown = (item) => item,
): Item[] {
  return [...groupBy(items, keyOf).values()]
    .sort((left, right) => right.length - left.length)
    .flatMap((group) => group.slice(0, 1));
}

function findKeyword<Value>(text: string, table: KeywordTable<Value>): { value: Value; word: string } | null {
  const words = normalizeAttributeText(text).split(' ');
  const padded = ` ${words.join(' ')} `;
  for (const [value, stems] of table) {
    const stem = stems.find((candidate) => padded.includes(candidate));
    if (stem) return { value, word: words.find((word) => ` ${word} `.includes(stem)) ?? stem.trim() };
  }
  return null;
}
