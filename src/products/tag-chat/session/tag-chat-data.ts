// What the chat needs of the catalogue.
import { catalogAttributeDefaults } from '../../../catalog/attributes/attribute-guess';
import type { DescribedProduct, GoodsDescriptions } from '../../../catalog/attributes/described-products';
import {
  buildUntaggedProductQueue,
  focusedTaggingEntry,
  type TaggingQueueEntry,
} from '../../../catalog/attributes/tagging-queue';
import { sizeRunOptions } from '../../../catalog/attributes/values-in-use';
import type { SearchableCatalogRow } from '../../../catalog/rows/catalog-rows';
import type { CatalogRecords } from '../../../catalog/rows/load-catalog-records';
import { prepareProductCatalogData } from '../../../catalog/rows/product-catalog-data';
import { whileSameRows } from '../../../domain/while-same-rows';
import { pause } from '../../../platform/idle';
import { findRow } from '../../../store/row-copies';
import { confirmedTagCatalog, countTagUsage, storedTagWords } from '../rules/catalog-context';
import type { TagChatContext } from '../rules/conversation';

/** The goods as they were at a moment of `performance.now()`. */
export interface TagChatRecords {
  readAt: number;
  /** Without the archive, but with the product that is asked for. */
  catalog: CatalogRecords;
  /** Of all goods that there ever were. */
  descriptions: GoodsDescriptions;
}

export interface TagChatData {
  readAt: number;
  /** The untagged products in stock, in the order in which they come up. */
  entries: readonly TaggingQueueEntry[];
  /** What is said of any product that was not merged into another, archived or not. */
  descriptionOf: (productId: string) => DescribedProduct | undefined;
  /** Any product that is not archived, and the one that is asked for. */
  entryOf: (productId: string) => TaggingQueueEntry | null;
  rows: readonly SearchableCatalogRow[];
  /** What was confirmed before this visit, and what products have in common. */
  known: Pick<TagChatContext, 'catalog' | 'sizeOptions' | 'storedValues' | 'usage'>;
}

/** Goes through the whole catalogue, so it lets the phone answer taps between its steps. */
export async function loadTagChatData({
  readAt,
  catalog,
  descriptions,
}: TagChatRecords): Promise<TagChatData> {
  const { rows } = (await prepareProductCatalogData(catalog, { isOwner: true, locale: 'ru' })).index;
  await pause();
  const { products, variants } = catalog;
  return { readAt, ...(await describeForChat({ rows, products, variants, descriptions })) };
}

interface GoodsOfChat extends Pick<CatalogRecords, 'products' | 'variants'> {
  rows: readonly SearchableCatalogRow[];
  descriptions: GoodsDescriptions;
}

/** Kept for the next product that he opens by name, or from its own screen. */
export const describeForChat = whileSameRows(
  async ({ rows, products, variants, descriptions }: GoodsOfChat): Promise<Omit<TagChatData, 'readAt'>> => {
    const known = await learnFromGoods(descriptions);
    const defaults = catalogAttributeDefaults(descriptions.products);
    await pause();
    const catalog = { products, variants, rows: rows.map(({ row }) => row), defaults };
    const entries = buildUntaggedProductQueue(catalog);
    return {
      entries,
      descriptionOf: (productId) => findRow(productId, descriptions.products),
      entryOf: (productId) =>
        entries.find(({ product }) => product.id === productId) ??
        focusedTaggingEntry({ ...catalog, productId }),
      rows,
      known,
    };
  },
);

async function learnFromGoods(descriptions: GoodsDescriptions): Promise<TagChatData['known']> {
  const { products } = descriptions;
  const catalog = confirmedTagCatalog(products);
  await pause();
  const sizeOptions = sizeRunOptions(descriptions);
  const storedValues = storedTagWords(products);
  await pause();
  return { catalog, sizeOptions, storedValues, usage: countTagUsage(products) };
}
