import { compareTexts, groupBy } from '../../domain/collections';
import { subtractSafeIntegers } from '../../domain/format/integers';
import { multiplyMoneyAmount } from '../../domain/format/money';
import { defaultStoreLocationId } from '../../domain/records/locations';
import type { StockLot, StockMovement } from '../../domain/records/stock';
import { stockBalanceByLot } from '../../store/stock-balances';

export interface StockRows {
  stockLots: readonly StockLot[];
  stockMovements: readonly StockMovement[];
}

/** A cart of many lines asks for the stock of each: the rows are sorted out once. */
export function groupStockByVariant({
  stockLots,
  stockMovements,
}: StockRows): (variantId: string) => StockRows {
  const lots = groupBy(stockLots, ({ variantId }) => variantId);
  const movements = groupBy(stockMovements, ({ variantId }) => variantId);
  return (variantId) => ({
    stockLots: lots.get(variantId) ?? [],
    stockMovements: movements.get(variantId) ?? [],
  });
}

interface LotRequest extends StockRows {
  variantId: string;
  locationId: string;
  quantity: number;
}

interface OldestLots {
  takes: { lot: StockLot; quantity: number }[];
  /** What no lot at the location covers. */
  missing: number;
}

/** The oldest pieces go first. Stock without a lot can't be taken this way. */
function takeOldestLots({
  variantId,
  locationId,
  quantity,
  stockLots,
  stockMovements,
}: LotRequest): OldestLots {
  const balances = stockBalanceByLot(stockMovements, { variantIds: [variantId], locationIds: [locationId] });
  const lots = stockLots
    .filter((lot) => lot.variantId === variantId)
    .sort((a, b) => a.createdAt - b.createdAt || compareTexts(a.id, b.id));
  const takes: OldestLots['takes'] = [];
  let missing = quantity;
  for (const lot of lots) {
    const taken = Math.min(balances.get(lot.id) ?? 0, missing);
    if (taken <= 0) continue;
    takes.push({ lot, quantity: taken });
    missing = subtractSafeIntegers(missing, taken, 'Remaining lot quantity');
  }
  return { takes, missing };
}

/** For goods that only change their place, or are written off. */
export function allocateTransferLotsOldestFirst(
  variantId: string,
  locationId: string,
  quantity: number,
  stockLots: readonly StockLot[],
  stockMovements: readonly StockMovement[],
): { lotId: string; quantity: number }[] {
  const { takes, missing } = takeOldestLots({ variantId, locationId, quantity, stockLots, stockMovements });
  if (missing > 0) throw new Error('Недостаточно остатка в выбранной локации.');
  return takes.map((take) => ({ lotId: take.lot.id, quantity: take.quantity }));
}

/** Pieces that a sale line takes from one lot, at that lot's cost. */
export interface LotTake {
  lotId: string;
  quantity: number;
  unitCost: number;
  costTotal: number;
}

interface SaleLotRequest extends StockRows {
  variantId: string;
  requestedQuantity: number;
  storeLocationId?: string;
}

export function allocateLotsOldestFirst({
  variantId,
  requestedQuantity: quantity,
  storeLocationId: locationId = defaultStoreLocationId,
  ...stock
}: SaleLotRequest): LotTake[] {
  const { takes, missing } = takeOldestLots({ variantId, locationId, quantity, ...stock });
  if (takes.some(({ lot }) => lot.unitCost <= 0)) {
    throw new Error(
      'Оформление заблокировано: в истории осталась партия без себестоимости. Сначала выполните проверку и исправление истории.',
    );
  }
  if (missing > 0) {
    throw new Error('В магазине не хватает партий для списания. Сначала пополните магазин со склада.');
  }
  return takes.map(({ lot: { id: lotId, unitCost }, quantity: taken }) => ({
    lotId,
    quantity: taken,
    unitCost,
    costTotal: multiplyMoneyAmount(unitCost, taken),
  }));
}

/** Whether the sale would reach a lot from before costs were kept. */
export function scanLotsForZeroCost({
  variantId,
  requestedQuantity: quantity,
  storeLocationId: locationId = defaultStoreLocationId,
  ...stock
}: SaleLotRequest): { hasNonPositiveUnitCost: boolean } {
  const { takes } = takeOldestLots({ variantId, locationId, quantity, ...stock });
  return { hasNonPositiveUnitCost: takes.some(({ lot }) => lot.unitCost <= 0) };
}

/** A variant that was never kept in lots is costed by its current unit cost. */
export function variantHasLotHistory(variantId: string, { stockLots, stockMovements }: StockRows): boolean {
  return (
    stockLots.some((lot) => lot.variantId === variantId) &&
    stockMovements.some((movement) => movement.variantId === variantId && Boolean(movement.lotId))
  );
}
