import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { textLengthLimits } from '../../domain/records/limits';
import {
  buildContainerLocation,
  containerKeyFromLabel,
  nextLocationSortOrder,
  type StockLocation,
  stockLocationSchema,
} from '../../domain/records/locations';
import { truncateText } from '../../domain/text/truncate-text';
import { beginWrite } from '../../session/begin-write';
import { loadLocalStockLocations, loadRecordsWhere } from '../../store/table-readers';
import type { RenewCommand } from '../../sync/exchange/renewal';
import { writeChange } from '../../sync/queue/write-change';
import { stockRefusal } from '../stock-refusals';

/** Answers with the id of the new warehouse. */
export async function createContainerLocation(label: string): Promise<string> {
  const { session, storeId } = await beginWrite('canCreateInventoryLocations');
  return writeChange(session, async (pendingChanges) => {
    const location = await buildUniqueContainerLocation(label, pendingChanges);
    return {
      commands: [{ type: 'location.createContainer', payload: { location, storeId } }],
      result: location.id,
    };
  });
}

/** Two phones may have given the same name to two warehouses: the second one gets a number, and keeps what lies there. */
export const renewContainerLocation: RenewCommand<'location.createContainer'> = async (
  made,
  pendingChanges,
) => {
  const { location } = made.payload;
  const others = (await loadLocalStockLocations(pendingChanges)).filter(({ id }) => id !== location.id);
  const taken = new Set(others.map(({ key }) => key));
  let { key, label } = location;
  for (let number = 2; taken.has(key); number += 1) {
    const ending = ` (${number})`;
    label = truncateText(location.label, textLengthLimits.short - ending.length) + ending;
    key = containerKeyFromLabel(label);
  }
  return { ...made, payload: { ...made.payload, location: { ...location, key, label } } };
};

/** It stands behind all others. */
export async function buildUniqueContainerLocation(
  label: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<StockLocation> {
  const locations = await loadLocalStockLocations(pendingChanges);
  const location = buildContainerLocation(label, Date.now(), nextLocationSortOrder(locations));
  assertKeyIsFree(location, locations);
  return location;
}

/** Changes only what it is given: a rename and a move of the same warehouse may be under way together. */
export async function updateLocation(
  locationId: string,
  { label, ...placing }: Partial<Pick<StockLocation, 'label' | 'sortOrder' | 'isActive'>>,
): Promise<void> {
  const { session } = await beginWrite('canCreateInventoryLocations');
  return writeChange(session, async (pendingChanges) => {
    const locations = await loadLocalStockLocations(pendingChanges);
    const stored = locations.find(({ id }) => id === locationId);
    if (!stored) throw new Error('Локация не найдена.');
    const location = stockLocationSchema.parse({
      ...stored,
      ...placing,
      ...(label === undefined ? {} : renamed(label)),
      updatedAt: Date.now(),
    });
    if (location.key !== stored.key) assertKeyIsFree(location, locations);
    return { commands: [{ type: 'location.update', payload: { location } }], result: undefined };
  });
}

/** Two warehouses change places, whichever they have by now: quick taps on several rows never give two the same. */
export async function swapLocations(ids: readonly [string, string]): Promise<void> {
  const { session } = await beginWrite('canCreateInventoryLocations');
  return writeChange(session, async (pendingChanges) => {
    const [first, second] = await loadRecordsWhere('stockLocations', 'id', ids, pendingChanges);
    if (!first || !second) throw new Error('Локация не найдена.');
    const updatedAt = Date.now();
    const swapped: StockLocation[] = [
      { ...first, sortOrder: second.sortOrder, updatedAt },
      { ...second, sortOrder: first.sortOrder, updatedAt },
    ];
    return {
      commands: swapped.map((location) => ({ type: 'location.update', payload: { location } })),
      result: undefined,
    };
  });
}

function renamed(label: string): Pick<StockLocation, 'label' | 'key'> {
  if (!label.trim()) throw new Error('Название склада не может быть пустым.');
  return { label, key: containerKeyFromLabel(label) };
}

function assertKeyIsFree({ id, key }: StockLocation, locations: readonly StockLocation[]): void {
  if (locations.some((other) => other.key === key && other.id !== id)) {
    throw stockRefusal('warehouseNameTaken');
  }
}
