// What the chat needs of the catalogue.
import {
  buildUntaggedProductQueue,
  focusedTaggingEntry,
  type TaggingQueueEntry,
} from '../../../catalog/attributes/tagging-queue';
import { sizeRunOptions } from '../../../catalog/attributes/values-in-use';
import type { SearchableCatalogRow } from '../../../catalog/rows/catalog-rows';
import type { CatalogRecords } from '../../../catalog/rows/load-catalog-records';
import { prepareProductCatalogData } from '../../../catalog/rows/product-catalog-data';
import { byId } from '../../../domain/collections';
import { livingProducts } from '../../../domain/records/merged-goods';
import type { Product } from '../../../domain/records/products';
import { whileSameRows } from '../../../domain/while-same-rows';
import { pause } from '../../../platform/idle';
import { confirmedTagCatalog, countTagUsage, storedTagWords } from '../rules/catalog-context';
import type { TagChatContext } from '../rules/conversation';

/** The catalogue as it was at a moment of `performance.now()`. */
export interface DatedCatalogRecords {
  readAt: number;
  records: CatalogRecords;
}

export interface TagChatData {
  readAt: number;
  /** The untagged products in stock, in the order in which they come up. */
  entries: readonly TaggingQueueEntry[];
  /** Without those that were merged into others. */
  products: ReadonlyMap<string, Product>;
  /** Any product, tagged or not. */
  entryOf: (productId: string) => TaggingQueueEntry | null;
  rows: readonly SearchableCatalogRow[];
  /** What was confirmed before this visit, and what products have in common. */
  known: Pick<TagChatContext, 'catalog' | 'sizeOptions' | 'storedValues' | 'usage'>;
}

/** Goes through the whole catalogue, so it lets the phone answer taps between its steps. */
export async function loadTagChatData({ readAt, records }: DatedCatalogRecords): Promise<TagChatData> {
  const { rows } = (await prepareProductCatalogData(records, { isOwner: true, locale: 'ru' })).index;
  await pause();
  const { products, variants } = records;
  return { readAt, ...(await describeForChat({ rows, products, variants })) };
}

interface DescribedCatalog extends Pick<CatalogRecords, 'products' | 'variants'> {
  rows: readonly SearchableCatalogRow[];
}

/** Kept for the next product that he opens by name, or from its own screen. */
export const describeForChat = whileSameRows(
  async ({ rows, products, variants }: DescribedCatalog): Promise<Omit<TagChatData, 'readAt'>> => {
    const catalog = { products, variants, rows: rows.map(({ row }) => row) };
    const entries = buildUntaggedProductQueue(catalog);
    await pause();
    const confirmed = confirmedTagCatalog(products);
    await pause();
    const sizeOptions = sizeRunOptions(products, variants);
    await pause();
    const storedValues = storedTagWords(products);
    await pause();
    return {
      entries,
      products: byId(livingProducts(products)),
      entryOf: (productId) =>
        entries.find(({ product }) => product.id === productId) ??
        focusedTaggingEntry({ ...catalog, productId }),
      rows,
      known: { catalog: confirmed, sizeOptions, storedValues, usage: countTagUsage(products) },
    };
  },
);
