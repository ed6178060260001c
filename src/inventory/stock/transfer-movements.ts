import type { StockOverviewStore } from '../../domain/records/projections';
import { buildStockMovement, type MovementType, type StockMovement } from '../../domain/records/stock';
import {
  allocateTransferLotsOldestFirst,
  groupStockByVariant,
  type StockRows,
} from '../../store/figures/variant-stock';
import { movementStoreIdForLocation } from '../movement-stores';
import { mergeTransferLinesByRoute, type RoutedGoods } from './transfer-lines';

export interface TransferBooking {
  /** Ties what left to what arrived; a transfer list remembers it. */
  transferGroupId: string;
  stores: readonly StockOverviewStore[];
  initiatingStoreId: string | null;
  note: string | null;
  now: number;
}

/**
 * Each lot leaves one place and reaches the other with its cost. What a line brings somewhere is not there yet for the
 * lines after it: all of them are carried at once.
 */
export function buildRoutedTransferMovements({
  lines,
  stockLots,
  stockMovements,
  ...booking
}: TransferBooking & StockRows & { lines: readonly RoutedGoods[] }): StockMovement[] {
  const stockOf = groupStockByVariant({ stockLots, stockMovements });
  const departures: StockMovement[] = [];
  return mergeTransferLinesByRoute(lines).flatMap((line) => {
    const stock = stockOf(line.variantId);
    const lots = allocateTransferLotsOldestFirst({
      ...stock,
      stockMovements: [...stock.stockMovements, ...departures],
      variantId: line.variantId,
      locationId: line.fromLocationId,
      quantity: line.quantity,
    });
    return lots.flatMap((lot) => {
      const [departure, arrival] = carryGoods({ ...line, ...lot }, booking);
      departures.push(departure);
      return [departure, arrival];
    });
  });
}

export function carryGoods(
  { variantId, fromLocationId, toLocationId, lotId, quantity }: RoutedGoods & Pick<StockMovement, 'lotId'>,
  { transferGroupId, stores, initiatingStoreId, note, now }: TransferBooking,
): [departure: StockMovement, arrival: StockMovement] {
  const move = (movementType: MovementType, locationId: string, quantityDelta: number) =>
    buildStockMovement({
      storeId: movementStoreIdForLocation(locationId, stores, initiatingStoreId),
      variantId,
      locationId,
      lotId,
      movementType,
      quantityDelta,
      note,
      transferGroupId,
      createdAt: now,
    });
  return [move('transfer-out', fromLocationId, -quantity), move('transfer-in', toLocationId, quantity)];
}
