import { groupBy } from '../../domain/collections';
import type { DayKey } from '../../domain/format/days';
import { sumSafeIntegers } from '../../domain/format/integers';
import type { StockLocation } from '../../domain/records/locations';
import type { MovementType, StockMovement } from '../../domain/records/stock';

/** The movements of one kind on one day. */
export interface ProductMovementRow {
  id: string;
  dayKey: DayKey;
  movementType: MovementType;
  latestCreatedAt: number;
  movementCount: number;
  quantityDelta: number;
  /** The newest first. */
  locationLabels: string[];
  /** As the newest of them says, like the note. */
  countedOnHand: number | null;
  note: string | null;
}

/** The newest first. */
export function buildMovementRows(
  movements: readonly StockMovement[],
  locations: readonly Pick<StockLocation, 'id' | 'label'>[],
  /** Where a movement from before there were places has happened. */
  fallbackLocationId: string | null,
): ProductMovementRow[] {
  const labels = new Map(locations.map(({ id, label }) => [id, label]));
  const newestFirst = movements.toSorted((left, right) => right.createdAt - left.createdAt);
  const groups = groupBy(newestFirst, ({ dayKey, movementType }) => `${dayKey}:${movementType}`);
  return [...groups].flatMap(([id, group]) => {
    const [newest] = group;
    if (!newest) return [];
    const { dayKey, movementType, createdAt, countedOnHand, note } = newest;
    const labelOf = ({ locationId }: StockMovement) =>
      labels.get(locationId ?? fallbackLocationId ?? '') ?? [];
    return {
      id,
      dayKey,
      movementType,
      latestCreatedAt: createdAt,
      movementCount: group.length,
      quantityDelta: sumSafeIntegers(
        group.map(({ quantityDelta }) => quantityDelta),
        'Product movement quantity',
      ),
      locationLabels: [...new Set(group.flatMap(labelOf))],
      countedOnHand,
      note,
    };
  });
}
