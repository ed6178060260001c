import { generateUuid } from '../../domain/records/ids';
import type { StockOverviewStore } from '../../domain/records/projections';
import { buildStockMovement, type MovementType, type StockMovement } from '../../domain/records/stock';
import { onHandAtLocation } from '../../store/stock-balances';
import { allocateTransferLotsOldestFirst, groupStockByVariant, type StockRows } from '../../store/stock-lots';
import { movementStoreIdForLocation } from '../movement-stores';
import { mergeTransferLinesByRoute, type RoutedGoods } from './transfer-lines';

interface TransferBooking {
  /** A transfer list remembers it; a direct transfer gets a new one. */
  transferGroupId?: string;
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
  transferGroupId = generateUuid(),
  ...booking
}: TransferBooking & StockRows & { lines: readonly RoutedGoods[] }): StockMovement[] {
  const stockOf = groupStockByVariant({ stockLots, stockMovements });
  const departures: StockMovement[] = [];
  return mergeTransferLinesByRoute(lines).flatMap((line) => {
    const stock = stockOf(line.variantId);
    const lots = takeFromPlace({
      ...stock,
      stockMovements: [...stock.stockMovements, ...departures],
      variantId: line.variantId,
      locationId: line.fromLocationId,
      quantity: line.quantity,
    });
    return lots.flatMap((lot) => {
      const [departure, arrival] = carryLot(lot, line, { ...booking, transferGroupId });
      departures.push(departure);
      return [departure, arrival];
    });
  });
}

/** Where a lot is below 0, the others say more than there is. */
function takeFromPlace(request: Parameters<typeof allocateTransferLotsOldestFirst>[0]) {
  const { stockMovements, variantId, locationId, quantity } = request;
  if (onHandAtLocation(stockMovements, variantId, locationId) < quantity) {
    throw new Error('Недостаточно остатка в выбранной локации.');
  }
  return allocateTransferLotsOldestFirst(request);
}

function carryLot(
  { lotId, quantity }: { lotId: string; quantity: number },
  { variantId, fromLocationId, toLocationId }: RoutedGoods,
  { transferGroupId, stores, initiatingStoreId, note, now }: Required<TransferBooking>,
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
