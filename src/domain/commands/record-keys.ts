import type { PaymentAllocation } from '../records/payments';
import type { StockLot, StockMovement } from '../records/stock';
import type { SyncedTable } from './change-records';

export type RecordKey = { table: SyncedTable; recordId: string };

/** Records that a command may leave out have no key. */
export function keys(table: SyncedTable, recordIds: readonly (string | null | undefined)[]): RecordKey[] {
  return recordIds.filter((id) => typeof id === 'string').map((recordId) => ({ table, recordId }));
}

export function collectCustomerRecordKeys(customerId: string | null | undefined): RecordKey[] {
  return keys('customers', [customerId]);
}

export function collectAllocationRecordKeys(allocations: readonly PaymentAllocation[]): RecordKey[] {
  return allocations.flatMap(({ saleId, paymentId }) => [
    ...keys('sales', [saleId]),
    ...keys('payments', [paymentId]),
  ]);
}

export function collectMovementRecordKeys(movements: readonly StockMovement[]): RecordKey[] {
  return movements.flatMap(({ variantId, locationId, lotId }) => [
    ...keys('productVariants', [variantId]),
    ...keys('stockLocations', [locationId]),
    ...keys('stockLots', [lotId]),
  ]);
}

export function collectLotRecordKeys(lots: readonly (StockLot | null | undefined)[]): RecordKey[] {
  return keys(
    'stockLots',
    lots.map((lot) => lot?.id),
  );
}
