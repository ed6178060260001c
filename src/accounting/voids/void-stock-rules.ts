import { addToSum } from '../../domain/collections';
import { defaultStoreLocationId } from '../../domain/records/locations';
import type { Sale, SaleLine } from '../../domain/records/sales';
import type { StockMovement } from '../../domain/records/stock';
import { type MovedLotPieces, onHandAtLocation, stockBalanceByLot } from '../../store/stock-balances';
import type { VoidBlockingCode } from './void-blocking';

export interface StockMatch {
  blockingCode: VoidBlockingCode | null;
  movements: StockMovement[];
}

export function expectedVoidMovementType(sale: Sale): 'sale' | 'return' {
  return sale.originType === 'return' ? 'return' : 'sale';
}

/** The void turns each movement round, so they must be exactly what the sale's lines took or brought. */
export function matchSaleStockMovements(
  sale: Sale,
  saleLines: readonly SaleLine[],
  stockMovements: readonly StockMovement[],
): StockMatch {
  const movements = stockMovements.filter(({ refSaleId }) => refSaleId === sale.id);
  if (saleLines.length === 0) return { blockingCode: 'sale-lines-missing', movements: [] };
  if (movements.length === 0) return { blockingCode: 'stock-movements-missing', movements };

  const expectedType = expectedVoidMovementType(sale);
  if (movements.some(({ movementType }) => movementType !== expectedType)) {
    return { blockingCode: 'stock-movement-type-changed', movements };
  }
  const direction = expectedType === 'sale' ? -1 : 1;
  if (movements.some(({ quantityDelta }) => quantityDelta * direction <= 0)) {
    return { blockingCode: 'stock-movement-direction-invalid', movements };
  }

  const sold = new Map<string, number>();
  for (const line of saleLines) addToSum(sold, line.variantId, line.quantity, 'Voided sale quantity');
  const moved = new Map<string, number>();
  for (const { variantId, quantityDelta } of movements) {
    addToSum(moved, variantId, Math.abs(quantityDelta), 'Voided stock movement quantity');
  }
  const isSame = sold.size === moved.size && [...sold].every(([id, quantity]) => moved.get(id) === quantity);
  return { blockingCode: isSame ? null : 'stock-movement-mismatch', movements };
}

/** The returned goods must still lie where the return put them, or the void would sell them twice. */
export function returnStockStillAvailable(
  returnMovements: readonly StockMovement[],
  currentStockMovements: readonly MovedLotPieces[],
): boolean {
  const lotBalances = stockBalanceByLot(currentStockMovements);
  const returned = new Map<string, number>();
  const staysWithin = (key: string, quantity: number, available: number) => {
    addToSum(returned, key, quantity, 'Voided return stock');
    return (returned.get(key) ?? 0) <= available;
  };
  return returnMovements.every(({ variantId, lotId, quantityDelta, ...movement }) => {
    const locationId = movement.locationId ?? defaultStoreLocationId;
    const here = `${variantId}:${locationId}`;
    if (!staysWithin(here, quantityDelta, onHandAtLocation(currentStockMovements, variantId, locationId))) {
      return false;
    }
    if (!lotId) return true;
    const lotHere = stockBalanceByLot(currentStockMovements, {
      variantIds: [variantId],
      locationIds: [locationId],
    });
    return (
      staysWithin(`${here}:${lotId}`, quantityDelta, lotHere.get(lotId) ?? 0) &&
      staysWithin(lotId, quantityDelta, lotBalances.get(lotId) ?? 0)
    );
  });
}
