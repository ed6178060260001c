// How the pieces of one product came and went.
import { groupBy } from '../../domain/collections';
import type { DayKey } from '../../domain/format/days';
import { sumSafeIntegers } from '../../domain/format/integers';
import { currentStockLocationId, type StockLocation } from '../../domain/records/locations';
import type { PurchaseReceipt } from '../../domain/records/procurement';
import type { MovementType, StockMovement } from '../../domain/records/stock';
import type { StockScope, StockSources } from '../../inventory/stock-figures';
import { isNotVoided } from '../../store/record-lists';
import { isInCurrentStore } from '../../store/store-scope';

export interface ProductHistory {
  allMovementRows: ProductMovementRow[];
  recentMovementRows: ProductMovementRow[];
  receivedQuantity: number;
}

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

export interface ProductHistorySources
  extends Pick<StockSources, 'stores' | 'locations' | 'currentStoreContext'> {
  /** Of the product and of those that were merged into it. */
  movements: readonly StockMovement[];
  purchaseReceipts: readonly PurchaseReceipt[];
  stockScope?: StockScope | undefined;
}

const recentMovementRowLimit = 12;

export function buildProductHistory(sources: ProductHistorySources): ProductHistory {
  const { locations, currentStoreContext, stockScope } = sources;
  const movements =
    stockScope === 'all-visible'
      ? sources.movements
      : sources.movements.filter((movement) => isInCurrentStore(movement, currentStoreContext));
  const allMovementRows = buildMovementRows(movements, locations, currentStockLocationId(sources));
  return {
    allMovementRows,
    recentMovementRows: allMovementRows.slice(0, recentMovementRowLimit),
    receivedQuantity: countReceived(movements, sources.purchaseReceipts),
  };
}

/** The newest first. */
function buildMovementRows(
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

/** Pieces of a receipt that was voided have not come, though they still stand among the movements. */
function countReceived(
  movements: readonly StockMovement[],
  purchaseReceipts: readonly PurchaseReceipt[],
): number {
  const voided = new Set(
    purchaseReceipts.filter((receipt) => !isNotVoided(receipt)).map(({ stockMovementId }) => stockMovementId),
  );
  const received = movements.filter(
    ({ id, movementType }) => ['opening', 'receive'].includes(movementType) && !voided.has(id),
  );
  return sumSafeIntegers(
    received.map(({ quantityDelta }) => Math.max(quantityDelta, 0)),
    'Received product quantity',
  );
}
