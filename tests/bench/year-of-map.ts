import { defaultContainerLocations } from '../../src/domain/records/locations';
import { parseTables, type Tables, times, yearId } from './year';

const levelCount = 20;
const side = 12;
const placedProducts = 2_000;
const placedOnLevel = placedProducts / levelCount;

/** Twenty levels of one warehouse, with an aisle after every fifth place of a row. */
export function buildWarehouseMap(now: number): Tables {
  const warehouseMapLevels = times(levelCount, (level) => {
    const aisles = times(side * 2, (index) => ({
      row: index % side,
      column: index < side ? 5 : 11,
      kind: 'blocked',
      variantIds: [],
    }));
    const shelves = times(placedOnLevel, (index) => ({
      row: Math.floor(index / 10),
      column: (index % 10) + (index % 10 > 4 ? 1 : 0),
      kind: 'storage',
      variantIds: [yearId(2, level * placedOnLevel + index)],
    }));
    return {
      id: yearId(30, level),
      locationId: defaultContainerLocations[0].id,
      label: `Уровень ${level + 1}`,
      rows: side,
      columns: side,
      cells: [...aisles, ...shelves],
      sortOrder: level,
      createdAt: now,
      updatedAt: now,
    };
  });
  return parseTables({ warehouseMapLevels });
}
