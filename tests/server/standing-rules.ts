import type { ChangeRecord, SyncedTable } from '../../src/domain/commands/change-records';
import { defaultStoreLocationId } from '../../src/domain/records/locations';
import type { StockMovement } from '../../src/domain/records/stock';
import { type Business, listOf, rowsOf } from './business';
import { Refusal } from './refusal';

/** What holds after every command, whatever the phone knew that sent it. */
export function checkStandingRules(business: Business, changes: readonly ChangeRecord[]): void {
  for (const { table, recordId, operation, payload } of changes) {
    if (operation === 'delete') checkUnused(business, table, recordId);
    else checkParents(business, payload as Record<string, unknown>);
  }
  const moved = changes.filter(({ table }) => table === 'stockMovements');
  checkPiecesAreThere(
    business,
    moved.map(({ payload }) => payload as StockMovement),
  );
}

const parentTables: Readonly<Record<string, SyncedTable>> = {
  productId: 'products',
  variantId: 'productVariants',
  locationId: 'stockLocations',
  lotId: 'stockLots',
  supplierId: 'suppliers',
  purchaseId: 'purchases',
  purchaseLineId: 'purchaseLines',
  cargoId: 'procurementCargoes',
  cargoItemId: 'procurementCargoItems',
};

function checkParents(business: Business, row: Record<string, unknown>): void {
  for (const [field, table] of Object.entries(parentTables)) {
    const id = row[field];
    // The shop's own place is there even while no row of it is stored.
    if (typeof id !== 'string' || id === defaultStoreLocationId) continue;
    if (!rowsOf(business, table).has(id)) {
      throw new Refusal('conflict', 'parent-missing', `Запись удалена на другом устройстве: ${table}.`);
    }
  }
}

function checkUnused(business: Business, deletedFrom: SyncedTable, id: string): void {
  const fields = Object.keys(parentTables).filter((field) => parentTables[field] === deletedFrom);
  for (const [table, rows] of business.rows) {
    if (/Projections$|^stockOverview/.test(table)) continue;
    const isUsed = [...rows.values()].some((row) =>
      fields.some((field) => (row as Record<string, unknown>)[field] === id),
    );
    if (isUsed) throw new Refusal('conflict', 'in-use', `Запись уже используется: ${table}.`);
  }
}

/** Nobody takes a piece from where there is none. */
function checkPiecesAreThere(business: Business, moved: readonly StockMovement[]): void {
  const taken = moved.filter(({ quantityDelta }) => quantityDelta < 0);
  if (taken.length === 0) return;
  const placeOf = ({ variantId, lotId, locationId }: StockMovement) => `${variantId} ${lotId} ${locationId}`;
  const pieces = new Map(taken.map((movement) => [placeOf(movement), 0]));
  for (const movement of listOf(business, 'stockMovements')) {
    const known = pieces.get(placeOf(movement));
    if (known !== undefined) pieces.set(placeOf(movement), known + movement.quantityDelta);
  }
  if (Math.min(...pieces.values()) < 0) {
    throw new Refusal('rejected', 'insufficient-stock', 'Этого товара здесь уже нет.');
  }
}
