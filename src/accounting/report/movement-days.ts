// How the stock moved day by day, without a look at the movements of all the years.
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { StockMovement } from '../../domain/records/stock';
import { changedIds, type KeptCount, readKeptCount, rowsBefore } from '../../store/figures/kept-counts';
import { addTo, inOrderOfIds, replaceFigures, type Sum } from '../../store/figures/sums';

/** What the movements of one type come to in a store on a business day. */
export interface MovementDay extends Sum, Pick<StockMovement, 'dayKey' | 'movementType'> {
  storeId: string | null;
  /** When the newest of them was written. */
  latestAt: number;
}

export function loadMovementDays(
  pendingChanges: readonly LocalPendingChange[],
): Promise<readonly MovementDay[]> {
  return readKeptCount(movementDays, pendingChanges);
}

export const movementDays: KeptCount<MovementDay> = {
  name: 'movementDays',
  version: '1',
  tables: ['stockMovements'],
  maxChanges: 10_000,
  countAll: async (tables) => {
    const days = new Map<string, MovementDay>();
    await tables.inParts('stockMovements', (movements) => addToDays(days, movements));
    return inOrderOfIds(days.values());
  },
  correct: async (figures, changes, tables) => {
    const before = rowsBefore('stockMovements', [], changes);
    const changed = await tables.byIds('stockMovements', changedIds('stockMovements', changes));
    const dayKeys = new Set([...before, ...changed].map(({ dayKey }) => dayKey));
    const now = countMovementDays(await tables.byIndex('stockMovements', 'dayKey', dayKeys));
    const ids = [...countMovementDays(before), ...now].map(({ id }) => id);
    return replaceFigures(figures, new Set(ids), now);
  },
};

export function countMovementDays(movements: readonly StockMovement[]): MovementDay[] {
  const days = new Map<string, MovementDay>();
  addToDays(days, movements);
  return [...days.values()];
}

function addToDays(days: Map<string, MovementDay>, movements: readonly StockMovement[]): void {
  for (const { dayKey, movementType, quantityDelta, createdAt, ...movement } of movements) {
    const storeId = movement.storeId ?? null;
    const id = [dayKey, movementType, storeId].join(' ');
    const one = { id, dayKey, movementType, storeId, quantityDelta, rowCount: 1, latestAt: createdAt };
    const day = days.get(id);
    if (day === undefined) {
      days.set(id, one);
    } else {
      addTo(day, one, 1);
      day.latestAt = Math.max(day.latestAt, createdAt);
    }
  }
}
