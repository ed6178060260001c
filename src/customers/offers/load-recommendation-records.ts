import { type DayKey, toDayKey } from '../../domain/format/days';
import { defaultSeasonSellingMonths, type SeasonSellingMonths } from '../../domain/records/app-settings';
import type { Sale, SaleLine } from '../../domain/records/sales';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import type { StockScope, StockSources } from '../../inventory/stock-figures';
import { type Goods, loadCurrentGoods, rowsOfGoods, withGoodsOf } from '../../store/figures/current-goods';
import { type LastSale, loadLastSales } from '../../store/figures/last-sales';
import { loadSoldSums, type SoldSums, soldOfGoods } from '../../store/figures/sold-sums';
import { loadStockSums } from '../../store/figures/stock-sums';
import { loadOtherStoreGoods } from '../../store/other-stores';
import { loadOverlayPendingChanges } from '../../store/overlay';
import {
  loadLocalAppSettings,
  loadLocalStockLocations,
  loadLocalStores,
  loadRecordsWhere,
  loadStockAvailabilityProjections,
} from '../../store/table-readers';
import { loadBoughtLines } from './bought-lines';

export interface RecommendationRequest {
  customerId: string | null;
  /** Then only what lies in the store and its warehouses counts as stock. */
  forSale: boolean;
  isOwner: boolean;
  currentStore: LocalCurrentStoreContext | null;
}

export interface RecommendationRecords extends StockSources, Goods {
  request: RecommendationRequest;
  stockScope: StockScope;
  today: DayKey;
  sold: SoldSums;
  lastSales: readonly LastSale[];
  /** Those of the customer. */
  sales: readonly Sale[];
  saleLines: readonly SaleLine[];
  /** What he took in stores whose sales are not on this device. */
  elsewhere: Awaited<ReturnType<typeof loadOtherStoreGoods>>;
  seasonSellingMonths: SeasonSellingMonths;
}

export async function loadRecommendationRecords(
  request: RecommendationRequest,
): Promise<RecommendationRecords> {
  const { customerId, forSale, isOwner, currentStore } = request;
  const pendingChanges = await loadOverlayPendingChanges();
  const stockScope = forSale || !isOwner ? 'current-store' : 'all-visible';
  const storeId = stockScope === 'current-store' ? currentStore?.storeId : null;
  const today = toDayKey(Date.now());
  const [currentGoods, locations, stores, movements, projections, sales, sold, lastSales, settings] =
    await Promise.all([
      loadCurrentGoods(pendingChanges),
      loadLocalStockLocations(pendingChanges),
      loadLocalStores(pendingChanges),
      loadStockSums(pendingChanges),
      storeId ? loadStockAvailabilityProjections(pendingChanges) : [],
      loadRecordsWhere('sales', 'customerId', [customerId], pendingChanges),
      loadSoldSums(pendingChanges, today),
      loadLastSales(pendingChanges),
      loadLocalAppSettings(pendingChanges),
    ]);
  const [saleLines, elsewhere] = await Promise.all([
    loadBoughtLines(customerId, sales, pendingChanges),
    customerId ? loadOtherStoreGoods(customerId, sales) : { sales: [], saleLines: [] },
  ]);
  const bought = [...saleLines, ...elsewhere.saleLines].map(({ variantId }) => variantId);
  const goods = await withGoodsOf(bought, currentGoods, pendingChanges);
  return {
    request,
    stockScope,
    today,
    ...goods,
    locations,
    stores,
    currentStoreContext: currentStore,
    movements: rowsOfGoods(goods, movements),
    stockAvailabilityProjections: projections.filter((row) => row.storeId === storeId),
    sold: soldOfGoods(goods, sold),
    lastSales: rowsOfGoods(goods, lastSales),
    sales,
    saleLines,
    elsewhere,
    seasonSellingMonths: settings?.seasonSellingMonths ?? defaultSeasonSellingMonths,
  };
}
