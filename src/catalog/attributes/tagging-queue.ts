import { compareRussianTexts } from '../../domain/format/collation';
import { lazily } from '../../domain/format/lazily';
import { livingProducts } from '../../domain/records/merged-goods';
import type { Product, ProductVariant } from '../../domain/records/products';
import { groupVariantsByProduct } from '../variant-labels';
import {
  type CatalogAttributeDefaults,
  guessProductAttributes,
  type ProductAttributeGuess,
} from './attribute-guess';

/** What the queue needs to know of a row of the catalogue. */
export interface TaggingRow {
  /** Of the product. */
  id: string;
  isArchived: boolean;
  totalOnHand: number;
  /** In the last 30 days. */
  recentSoldQuantity: number;
}

export interface TaggingQueueEntry {
  product: Product;
  /** All of them, also merged and hidden ones. */
  variants: readonly ProductVariant[];
  onHand: number;
  recentSoldQuantity: number;
  readonly guess: ProductAttributeGuess;
}

interface TaggingCatalog {
  products: readonly Product[];
  variants: readonly ProductVariant[];
  rows: readonly TaggingRow[];
  defaults: CatalogAttributeDefaults;
}

/** The products in stock that the owner has not tagged yet. */
export function untaggedProducts({ products, rows }: Pick<TaggingCatalog, 'products' | 'rows'>): Product[] {
  const inStock = new Set(rows.filter((row) => !row.isArchived && row.totalOnHand > 0).map(({ id }) => id));
  return livingProducts(products).filter(({ id, tagsConfirmedAt }) => inStock.has(id) && !tagsConfirmedAt);
}

/** What lies unsold comes first: there a recommendation helps most. */
export function buildUntaggedProductQueue(catalog: TaggingCatalog): TaggingQueueEntry[] {
  const entryOf = taggingEntryBuilder(catalog);
  return untaggedProducts(catalog)
    .map(entryOf)
    .sort(
      (left, right) =>
        Number(left.recentSoldQuantity > 0) - Number(right.recentSoldQuantity > 0) ||
        right.onHand - left.onHand ||
        compareRussianTexts(left.product.modelName, right.product.modelName),
    );
}

/** A product opened by name comes whether or not it is tagged, archived or sold out. */
export function focusedTaggingEntry({
  productId,
  ...catalog
}: TaggingCatalog & { productId: string }): TaggingQueueEntry | null {
  const product = livingProducts(catalog.products).find(({ id }) => id === productId);
  return product ? taggingEntryBuilder(catalog)(product) : null;
}

function taggingEntryBuilder({ variants, rows, defaults }: TaggingCatalog) {
  const variantsByProduct = groupVariantsByProduct(variants);
  const rowById = new Map(rows.map((row) => [row.id, row]));
  return (product: Product): TaggingQueueEntry => {
    const ownVariants = variantsByProduct.get(product.id) ?? [];
    const row = rowById.get(product.id);
    const guess = lazily(() => guessProductAttributes({ product, variants: ownVariants, defaults }));
    return {
      product,
      variants: ownVariants,
      onHand: row?.totalOnHand ?? 0,
      recentSoldQuantity: row?.recentSoldQuantity ?? 0,
      // Of thousands that wait, only the next one is looked at.
      get guess() {
        return guess();
      },
    };
  };
}
