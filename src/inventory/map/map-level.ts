import { generateUuid } from '../../domain/records/ids';
import { type WarehouseMapLevel, warehouseMapLevelSchema } from '../../domain/records/warehouse-map';

/** Rows, and places in each of them. */
export const newMapLevelSide = 6;

interface NewMapLevel {
  locationId: string;
  label?: string;
  rows?: number;
  columns?: number;
  sortOrder?: number;
  now?: number;
}

export function createMapLevel({
  locationId,
  label = '',
  rows = newMapLevelSide,
  columns = newMapLevelSide,
  now = Date.now(),
  sortOrder = now,
}: NewMapLevel): WarehouseMapLevel {
  return warehouseMapLevelSchema.parse({
    id: generateUuid(),
    locationId,
    label: label.trim() || 'Уровень 1',
    rows,
    columns,
    cells: [],
    sortOrder,
    createdAt: now,
    updatedAt: now,
  });
}

export function renameMapLevel(level: WarehouseMapLevel, label: string, now = Date.now()): WarehouseMapLevel {
  return warehouseMapLevelSchema.parse({ ...level, label: label.trim(), updatedAt: now });
}
