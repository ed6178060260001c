// What lies in stock now, and how it moved in a period.
import { sumByKey } from '../../domain/collections';
import type { Product, ProductVariant } from '../../domain/records/products';
import type { StockMovement } from '../../domain/records/stock';
import type { UiLocale } from '../../domain/text/translate';
import { type LotStock, stockValueAtCost } from '../../store/figures/lot-stocks';
import type { StockSum } from '../../store/figures/stock-sums';
import { goodsLabeller } from './goods-labels';
import type { MovementDay } from './movement-days';
import { buildRecentMovementRows, countMovements, summarizeMovementsByType } from './movement-rows';
import type { MovementSummaryRow, RecentMovementRow } from './report-rows';
import { computeStockAlerts, type StockAlerts } from './stock-alerts';

export interface StockFigures extends StockAlerts {
  /** At cost. */
  currentInventoryValueTotal: number;
}

export interface MovementFigures {
  movementRecordCount: number;
  movementSummaryRows: MovementSummaryRow[];
  recentMovementRows: RecentMovementRow[];
}

interface StockGoods {
  products: readonly Product[];
  variants: readonly ProductVariant[];
}

export interface StockRows extends StockGoods {
  stockSums: readonly StockSum[];
  lotStocks: readonly LotStock[];
}

export function buildStockFigures(
  { stockSums, lotStocks, ...goods }: StockRows,
  locale: UiLocale,
): StockFigures {
  const stockByVariant = sumByKey(
    stockSums,
    ({ variantId }) => variantId,
    ({ quantityDelta }) => quantityDelta,
    'Остаток товара',
  );
  return {
    currentInventoryValueTotal: stockValueAtCost(lotStocks, goods.variants),
    ...computeStockAlerts({ ...goods, stockByVariant, locale }),
  };
}

/** Of a period. The goods are those of its newest movements. */
export interface PeriodMovements extends StockGoods {
  days: readonly MovementDay[];
  newest: readonly StockMovement[];
}

export function buildMovementFigures(
  { days, newest, ...goods }: PeriodMovements,
  locale: UiLocale,
): MovementFigures {
  return {
    movementRecordCount: countMovements(days),
    movementSummaryRows: summarizeMovementsByType(days, locale),
    recentMovementRows: buildRecentMovementRows({
      movements: newest,
      labelsOf: goodsLabeller({ ...goods, locale }),
      locale,
    }),
  };
}
