// What a customer likes to buy, read from what he kept.
import { guessProductAttributes } from '../../catalog/attributes/attribute-guess';
import { normalizeAttributeText } from '../../catalog/attributes/attribute-words';
import { compareRussianTexts } from '../../domain/format/collation';
import { addSafeIntegers } from '../../domain/format/integers';
import { type DecodedProductTags, decodeProductTags } from '../../domain/records/product-tags';
import type { Product, ProductVariant } from '../../domain/records/products';
import type { CustomerPurchase } from './customer-purchases';
import { sizeRunDisplayForm } from './size-run-ranges';

export interface AttributePreference {
  /** The form in which values are compared. */
  key: string;
  /** As it was written where it was met first. */
  value: string;
  quantity: number;
}

export const preferenceGroups = [
  'garmentTypes',
  'cuts',
  'fabrics',
  'details',
  'styles',
  'categories',
  'sizeRuns',
] as const;
export type PreferenceGroup = (typeof preferenceGroups)[number];

/** Each list begins with what the customer bought most of. */
export interface PurchaseProfile extends Readonly<Record<PreferenceGroup, readonly AttributePreference[]>> {
  purchasedProductIds: ReadonlySet<string>;
  returnedProductIds: ReadonlySet<string>;
  /** Of today's wholesale prices. */
  wholesalePriceRange: { min: number; max: number } | null;
}

export interface ProductCatalog {
  /** Without those that were merged. */
  productsById: ReadonlyMap<string, Product>;
  /** Those that were not merged, by the product that stands for them in the end. */
  variantsOf: (productId: string) => readonly ProductVariant[];
}

export function buildPurchaseProfile(
  purchases: readonly CustomerPurchase[],
  { productsById, variantsOf }: ProductCatalog,
): PurchaseProfile {
  const preferences = new Map(
    preferenceGroups.map((group) => [group, new Map<string, AttributePreference>()]),
  );
  const purchasedProductIds = new Set<string>();
  const returnedProductIds = new Set<string>();
  const prices: number[] = [];
  for (const { productId, quantity } of purchases.toSorted((a, b) => b.quantity - a.quantity)) {
    if (quantity <= 0) {
      returnedProductIds.add(productId);
      continue;
    }
    purchasedProductIds.add(productId);
    const product = productsById.get(productId);
    if (product === undefined) continue;
    const variants = variantsOf(productId);
    for (const [group, values] of Object.entries(preferredValues(product, variants))) {
      const known = preferences.get(group as PreferenceGroup);
      if (known) addPreferences(known, values, quantity);
    }
    prices.push(...wholesalePricesOf(variants));
  }
  const listOf = (group: PreferenceGroup) =>
    [...(preferences.get(group)?.values() ?? [])].sort(
      (a, b) => b.quantity - a.quantity || compareRussianTexts(a.value, b.value),
    );
  return {
    purchasedProductIds,
    returnedProductIds,
    garmentTypes: listOf('garmentTypes'),
    cuts: listOf('cuts'),
    fabrics: listOf('fabrics'),
    details: listOf('details'),
    styles: listOf('styles'),
    categories: listOf('categories'),
    sizeRuns: listOf('sizeRuns'),
    wholesalePriceRange: prices.length > 0 ? { min: Math.min(...prices), max: Math.max(...prices) } : null,
  };
}

export function wholesalePricesOf(variants: readonly ProductVariant[]): number[] {
  return variants.map(({ defaultWholesalePrice }) => defaultWholesalePrice).filter((price) => price > 0);
}

type ValuesByKey = ReadonlyMap<string, string>;

/** One value of each comparison form, however often the product names it. */
function preferredValues(
  product: Product,
  variants: readonly ProductVariant[],
): Record<PreferenceGroup, ValuesByKey> {
  const { garmentType, sizeRuns, cut, fabric, style, details } = purchasedProductAttributes(
    product,
    variants,
  );
  return {
    garmentTypes: byKey([garmentType], String),
    cuts: byKey([cut], normalizeAttributeText),
    fabrics: byKey([fabric], normalizeAttributeText),
    details: byKey(details, normalizeAttributeText),
    styles: byKey([style], normalizeAttributeText),
    categories: byKey([product.category], normalizeAttributeText),
    sizeRuns: byKey(sizeRuns.map(sizeRunDisplayForm), (run) => run.toLowerCase()),
  };
}

export function byKey(
  values: readonly (string | null | undefined)[],
  keyOf: (value: string) => string,
): Map<string, string> {
  const found = new Map<string, string>();
  for (const value of values) {
    const key = value ? keyOf(value) : '';
    if (value && key !== '' && !found.has(key)) found.set(key, value);
  }
  return found;
}

function addPreferences(
  known: Map<string, AttributePreference>,
  values: ValuesByKey,
  quantity: number,
): void {
  for (const [key, value] of values) {
    const preference = known.get(key) ?? { key, value, quantity: 0 };
    const sum = addSafeIntegers(preference.quantity, quantity, 'Customer preference quantity');
    known.set(key, { ...preference, quantity: sum });
  }
}

interface PurchasedAttributes extends Pick<DecodedProductTags, 'cut' | 'fabric' | 'details' | 'style'> {
  garmentType: string | null;
  sizeRuns: readonly string[];
}

/** Without confirmed tags only what the product itself says counts, not what most of the catalogue is. */
function purchasedProductAttributes(
  product: Product,
  variants: readonly ProductVariant[],
): PurchasedAttributes {
  if (product.tagsConfirmedAt) {
    const tags = decodeProductTags(product.tags);
    return { ...tags, garmentType: product.garmentType ?? null, sizeRuns: product.sizeRuns ?? [] };
  }
  const { garmentType, sizeRuns } = guessProductAttributes({ product, variants });
  return { garmentType, sizeRuns, cut: null, fabric: null, details: [], style: null };
}
