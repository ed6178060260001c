import { z } from 'zod';
import { addSchemaIssue } from '../text/schema-issues';
import {
  nonNegativeInt32Schema,
  positiveInt32Schema,
  record,
  safeIntegerSchema,
  timestampSchema,
  trimmedText,
  uuidSchema,
} from './fields';
import { collectionSizeLimits, textLengthLimits } from './limits';

export const maxMapLevelSide = 80;
export const maxMapCellWidthUnits = 8;

/** Storage holds goods; blocked is an aisle or an empty place. */
export const warehouseMapCellKindSchema = z.enum(['storage', 'blocked']);
export type WarehouseMapCellKind = z.infer<typeof warehouseMapCellKindSchema>;

export const warehouseMapCellSchema = record(() => ({
  row: nonNegativeInt32Schema,
  column: nonNegativeInt32Schema,
  kind: warehouseMapCellKindSchema.default('storage'),
  variantIds: z
    .array(uuidSchema)
    .max(collectionSizeLimits.warehouseVariantsPerCell)
    .default(() => []),
  /** Width relative to the other cells of the row. */
  widthUnits: positiveInt32Schema.max(maxMapCellWidthUnits).optional(),
}));
export type WarehouseMapCell = z.infer<typeof warehouseMapCellSchema>;

const warehouseMapLevelFieldsSchema = record(() => ({
  id: uuidSchema,
  locationId: uuidSchema,
  label: trimmedText(textLengthLimits.short),
  rows: positiveInt32Schema.max(maxMapLevelSide),
  columns: positiveInt32Schema.max(maxMapLevelSide),
  /** Only the cells that differ from an empty storage cell. */
  cells: z
    .array(warehouseMapCellSchema)
    .max(maxMapLevelSide * maxMapLevelSide)
    .default(() => []),
  sortOrder: safeIntegerSchema,
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type WarehouseMapLevel = z.infer<typeof warehouseMapLevelFieldsSchema>;

export const warehouseMapLevelSchema = warehouseMapLevelFieldsSchema.superRefine((level, context) => {
  const takenPlaces = new Set<string>();
  level.cells.forEach((cell, index) => {
    const place = `${cell.row}:${cell.column}`;
    if (cell.row >= level.rows || cell.column >= level.columns) {
      addSchemaIssue(context, 'warehouseMap.cellOutOfBounds', ['cells', index]);
    }
    if (takenPlaces.has(place)) {
      addSchemaIssue(context, 'warehouseMap.duplicateCoordinates', ['cells', index]);
    }
    takenPlaces.add(place);
    checkPlacedVariants(cell, index, context);
  });
  const placements = level.cells.reduce((sum, cell) => sum + cell.variantIds.length, 0);
  const limit = collectionSizeLimits.warehousePlacements;
  if (placements > limit) addSchemaIssue(context, 'warehouseMap.capacityExceeded', ['cells'], { limit });
});

function checkPlacedVariants(cell: WarehouseMapCell, index: number, context: z.RefinementCtx): void {
  const path = ['cells', index, 'variantIds'];
  if (new Set(cell.variantIds).size < cell.variantIds.length) {
    addSchemaIssue(context, 'warehouseMap.duplicateVariant', path);
  }
  if (cell.kind === 'blocked' && cell.variantIds.length > 0) {
    addSchemaIssue(context, 'warehouseMap.blockedCellHasVariant', path);
  }
}
