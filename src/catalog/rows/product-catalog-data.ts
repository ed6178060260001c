import { computeStockAlerts, type StockAlerts } from '../../accounting/report/stock-alerts';
import { lazily } from '../../domain/format/lazily';
import { livingProducts } from '../../domain/records/merged-goods';
import type { StoreLocationAccess } from '../../domain/records/stores';
import type { UiLocale } from '../../domain/text/translate';
import { whileSameRows } from '../../domain/while-same-rows';
import { resolveStockSources, type StockScope, type StockSources } from '../../inventory/stock-figures';
import { withOtherStores } from '../../inventory/stock-overview';
import type { TransferLineLabel, TransferRow } from '../../inventory/transfer-rows';
import { pause, workInSteps } from '../../platform/idle';
import { untilNobodyReads } from '../../ui/use-live-query';
import { untaggedProducts } from '../attributes/tagging-queue';
import { buildTransferLineLabels, buildTransferRows, movableVariants } from '../transfer-rows';
import type { CatalogIndex } from './catalog-listing';
import {
  type CatalogIndexSources,
  catalogRowMaker,
  indexCatalogRows,
  type KeptCatalogRows,
} from './catalog-rows';
import type { CatalogRecords } from './load-catalog-records';
import { sortCatalogRowsByName } from './product-sort';
import { soldQuantities } from './sold-quantities';

/** Where the catalogue counts stock. */
export interface CatalogPlaces extends Pick<StockSources, 'locations' | 'stores' | 'currentStoreContext'> {
  storeLocationAccess: readonly Pick<StoreLocationAccess, 'storeId' | 'locationId' | 'canViewStock'>[];
  /** Of all stores, and not only what the current one was given to see. */
  canViewAll: boolean;
}

export interface ProductCatalogData {
  hasArchive: boolean;
  index: CatalogIndex;
  places: CatalogPlaces;
  /** Of every variant in use, whatever the list shows. */
  stockAlerts: StockAlerts;
  /** Products in stock that customers can't be offered yet. */
  untaggedCount: number;
  transferGoods: TransferGoods;
}

/** What the sheet of transfer lists works with; it is put together when the sheet opens. */
export interface TransferGoods {
  hasGoods: boolean;
  rows: () => TransferRow[];
  lineLabels: () => TransferLineLabel[];
}

// They outlive the screen, so that it opens at once the next time.
const resolveVisibleStock = whileSameRows(resolveStockSources);
const resolveOwnStock = whileSameRows(resolveStockSources);
const countSold = whileSameRows(soldQuantities);
const keptRows: KeptCatalogRows = new Map();
const indexRows = whileSameRows((sources: CatalogIndexSources) => indexCatalogRows(sources, keptRows));

/** An owner sees the whole business; a seller his store, and what lies elsewhere as far as the server tells him. */
export function buildProductCatalogData(
  records: CatalogRecords,
  { isOwner, locale }: { isOwner: boolean; locale: UiLocale },
): ProductCatalogData {
  const { products, variants, storeLocationAccess, currentStoreContext } = records;
  const { ownSources, businessSources } = stockSourcesOf(records, isOwner);
  const visibleSources = businessSources ?? ownSources;
  const indexSources = indexSourcesOf(records, isOwner);
  const { figures } = indexSources;
  const rows = indexRows(indexSources);
  const { stockByVariant } = businessSources ? resolveOwnStock(ownSources) : figures;
  return {
    hasArchive: records.withArchive,
    index: { rows, rowsByName: lazily(() => sortCatalogRowsByName(rows, locale)) },
    places: {
      locations: visibleSources.locations,
      stores: visibleSources.stores,
      currentStoreContext,
      storeLocationAccess,
      canViewAll: isOwner || businessSources !== null,
    },
    stockAlerts: computeStockAlerts({ products, variants, stockByVariant, locale }),
    untaggedCount: untaggedProducts({ products, rows: rows.map(({ row }) => row) }).length,
    transferGoods: {
      hasGoods: movableVariants(variants, figures).length > 0,
      rows: lazily(() =>
        buildTransferRows({ products, variants, locations: visibleSources.locations, figures }),
      ),
      lineLabels: lazily(() => buildTransferLineLabels({ products, variants })),
    },
  };
}

/** In steps, so that no tap has to wait for all of them. */
export async function prepareProductCatalogData(
  records: CatalogRecords,
  options: { isOwner: boolean; locale: UiLocale },
): Promise<ProductCatalogData> {
  await countGoods(records, options.isOwner);
  return buildProductCatalogData(records, options);
}

/** All rows of the list, before anybody opens it. */
export async function describeGoodsAhead(records: CatalogRecords, isOwner: boolean): Promise<void> {
  await countGoods(records, isOwner);
  const rowOf = catalogRowMaker(indexSourcesOf(records, isOwner), keptRows);
  await workInSteps(livingProducts(records.products), rowOf, () => untilNobodyReads().then(() => true));
}

async function countGoods(records: CatalogRecords, isOwner: boolean): Promise<void> {
  const { ownSources, businessSources } = stockSourcesOf(records, isOwner);
  resolveVisibleStock(businessSources ?? ownSources);
  await pause();
  countSold(soldGoodsOf(records, isOwner));
  await pause();
}

function indexSourcesOf(records: CatalogRecords, isOwner: boolean): CatalogIndexSources {
  const { products, variants, stockSyncTrustByVariant } = records;
  const { ownSources, businessSources } = stockSourcesOf(records, isOwner);
  const visibleSources = businessSources ?? ownSources;
  return {
    products,
    variants,
    locations: visibleSources.locations,
    stockSyncTrustByVariant,
    figures: resolveVisibleStock(visibleSources),
    sold: countSold(soldGoodsOf(records, isOwner)),
  };
}

function soldGoodsOf({ currentStoreContext, sold, today }: CatalogRecords, isOwner: boolean) {
  return { sold, today, store: isOwner ? null : currentStoreContext };
}

const scopeOf = (isOwner: boolean): StockScope => (isOwner ? 'all-visible' : 'current-store');

/** The second ones are there when the server tells of other stores. */
function stockSourcesOf(records: CatalogRecords, isOwner: boolean) {
  const { currentStoreContext, stores, locations, movements, stockAvailabilityProjections } = records;
  const ownSources = {
    currentStoreContext,
    stores,
    locations,
    movements,
    stockAvailabilityProjections,
    stockScope: scopeOf(isOwner),
  };
  return { ownSources, businessSources: isOwner ? null : withOtherStores(ownSources, records.overview) };
}
