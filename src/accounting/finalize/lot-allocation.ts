import { multiplyMoneyAmount } from '../../domain/format/money';
import { defaultStoreLocationId } from '../../domain/records/locations';
import { type StockRows, takeOldestLots } from '../../store/figures/variant-stock';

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
