// What lies in stock now, and how it moved in a period.
import type { Product, ProductVariant } from '../../domain/records/products';
import type { StockLot, StockMovement } from '../../domain/records/stock';
import type { UiLocale } from '../../domain/text/translate';
import { onHandStockValueAtCost } from '../../store/stock-balances';
import { goodsLabeller } from './goods-labels';
import { buildRecentMovementRows, summarizeMovementsByType } from './movement-rows';
import { rowsOfPeriod } from './period-sales';
import type { ReportRange } from './report-periods';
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
  locale: UiLocale;
}

/** Of all given movements, which must reach back to the first. */
export function buildStockFigures(
  input: StockGoods & { stockLots: readonly StockLot[]; stockMovements: readonly StockMovement[] },
): StockFigures {
  return { currentInventoryValueTotal: onHandStockValueAtCost(input), ...computeStockAlerts(input) };
}

export function buildMovementFigures({
  range,
  stockMovements,
  ...goods
}: StockGoods & { range: ReportRange; stockMovements: readonly StockMovement[] }): MovementFigures {
  const movements = rowsOfPeriod(stockMovements, range);
  return {
    movementRecordCount: movements.length,
    movementSummaryRows: summarizeMovementsByType(movements, goods.locale),
    recentMovementRows: buildRecentMovementRows({
      movements,
      labelsOf: goodsLabeller(goods),
      locale: goods.locale,
    }),
  };
}
