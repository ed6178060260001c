import { sumSafeIntegers } from '../../domain/format/integers';
import { isStoreLocation, type StockLocation } from '../../domain/records/locations';
import type { StockMovement } from '../../domain/records/stock';
import type { WarehouseMapLevel } from '../../domain/records/warehouse-map';
import { beginWrite } from '../../session/begin-write';
import { loadRecordsWhere } from '../../store/table-readers';
import { writeChange } from '../../sync/queue/write-change';

/** Only a warehouse that never held anything; its empty map goes with it. */
export async function deleteLocation(locationId: string): Promise<void> {
  const { session } = await beginWrite('canCreateInventoryLocations');
  return writeChange(session, async (pendingChanges) => {
    const [[location], movements, mapLevels] = await Promise.all([
      loadRecordsWhere('stockLocations', 'id', [locationId], pendingChanges),
      loadRecordsWhere('stockMovements', 'locationId', [locationId], pendingChanges),
      loadRecordsWhere('warehouseMapLevels', 'locationId', [locationId], pendingChanges),
    ]);
    if (!location) throw new Error('Локация не найдена.');
    assertLocationDeletable(location, movements, mapLevels);
    const mapLevelIds = mapLevels.map(({ id }) => id);
    return {
      commands: [{ type: 'location.delete', payload: { locationId, mapLevelIds, deletedAt: Date.now() } }],
      result: undefined,
    };
  });
}

function assertLocationDeletable(
  location: StockLocation,
  movements: readonly StockMovement[],
  mapLevels: readonly WarehouseMapLevel[],
): void {
  if (isStoreLocation(location)) throw new Error('Системную локацию магазина нельзя удалить.');
  if (movements.length > 0) {
    throw new Error('Нельзя удалить склад с историей движений. Если склад больше не нужен, скройте его.');
  }
  if (countMapPlacements(mapLevels) > 0) {
    throw new Error('Нельзя удалить склад: на его карте еще отмечены товары. Сначала очистите карту.');
  }
}

/** A variant counts once for each cell that it stands in. */
export function countMapPlacements(levels: readonly Pick<WarehouseMapLevel, 'cells'>[]): number {
  return sumSafeIntegers(levels.flatMap(({ cells }) => cells.map(({ variantIds }) => variantIds.length)));
}
