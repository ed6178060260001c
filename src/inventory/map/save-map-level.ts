import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { WarehouseMapLevel } from '../../domain/records/warehouse-map';
import { beginWrite } from '../../session/begin-write';
import { loadRecordsWhere } from '../../store/table-readers';
import { writeChange } from '../../sync/queue/write-change';

/** A level is always stored and sent whole. */
export async function saveWarehouseMapLevel(level: WarehouseMapLevel): Promise<void> {
  const { session } = await beginWrite('canCreateInventoryLocations');
  return writeChange(session, async (pendingChanges) => {
    const baseUpdatedAt = await loadMapLevelVersion(level.id, pendingChanges);
    return {
      commands: [{ type: 'warehouseMap.saveLevel', payload: { level }, baseUpdatedAt }],
      result: undefined,
    };
  });
}

export async function deleteWarehouseMapLevel(levelId: string): Promise<void> {
  const { session } = await beginWrite('canCreateInventoryLocations');
  return writeChange(session, async (pendingChanges) => {
    const baseUpdatedAt = await loadMapLevelVersion(levelId, pendingChanges);
    const payload = { levelId, deletedAt: Date.now() };
    return { commands: [{ type: 'warehouseMap.deleteLevel', payload, baseUpdatedAt }], result: undefined };
  });
}

/** Null for a level that this device does not have yet. */
async function loadMapLevelVersion(
  levelId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<number | null> {
  const [level] = await loadRecordsWhere('warehouseMapLevels', 'id', [levelId], pendingChanges);
  return level?.updatedAt ?? null;
}
