import { z } from 'zod';
import { nonNegativeInt32Schema, uuidSchema } from '../../../domain/records/fields';
import type { WarehouseMapLevel } from '../../../domain/records/warehouse-map';
import type { MapCoordinate } from '../map-cells';
import type { DeferredMapText } from '../map-texts';

const productMoveSchema = z.object({
  levelId: uuidSchema,
  variantId: uuidSchema,
  from: z.object({ row: nonNegativeInt32Schema, column: nonNegativeInt32Schema }),
});
/** A product on its way to another cell; a drag carries the same. */
export type MapProductMove = z.infer<typeof productMoveSchema>;

/** Null for anything but what this map gives a drag along. */
export function readProductMove(text: string): MapProductMove | null {
  try {
    return productMoveSchema.parse(JSON.parse(text));
  } catch {
    return null;
  }
}

/** Cells whose products move together. */
export interface MapBlockMove {
  levelId: string;
  cells: readonly MapCoordinate[];
}

export interface MapUndoEntry {
  before: WarehouseMapLevel;
  /** What the edit made of it; anything else on the screen has changed since. */
  after: WarehouseMapLevel;
  selectedCell: MapCoordinate | null;
  message: DeferredMapText;
}

/** What the editor shows and what the user is about there. */
export interface MapView {
  locationId: string | null;
  levelId: string | null;
  /** The open cell. */
  selectedCell: MapCoordinate | null;
  /** On a phone, the open shelf's own products. */
  cellDetailsOpen: boolean;
  addProductOpen: boolean;
  selectionMode: boolean;
  selectedCellKeys: ReadonlySet<string>;
  batchPickerOpen: boolean;
  pendingProductMove: MapProductMove | null;
  pendingBlockMove: MapBlockMove | null;
  /** Where the upper left corner of the block would go. */
  blockMoveTarget: MapCoordinate | null;
  /** Picked from the goods without a place; the next shelf takes it. */
  placementVariantId: string | null;
  layoutEditing: boolean;
  undoEntry: MapUndoEntry | null;
}

export const noOpenCell = { selectedCell: null, cellDetailsOpen: false, addProductOpen: false };

export const noBlockMove = { pendingBlockMove: null, blockMoveTarget: null };

export const noSelection = {
  ...noBlockMove,
  selectionMode: false,
  selectedCellKeys: new Set<string>(),
  batchPickerOpen: false,
};

export const idleView: MapView = {
  ...noOpenCell,
  ...noSelection,
  locationId: null,
  levelId: null,
  pendingProductMove: null,
  placementVariantId: null,
  layoutEditing: false,
  undoEntry: null,
};

type LevelPlace = Pick<WarehouseMapLevel, 'id' | 'locationId'>;

/**
 * The view as the warehouses and levels of the moment allow it: in place of what is gone the first one shows, with
 * nothing begun there. Both lists are in the order in which they are shown.
 */
export function settleView(
  view: MapView,
  warehouses: readonly { id: string }[],
  levels: readonly LevelPlace[],
): MapView {
  const locationId = (warehouses.find(({ id }) => id === view.locationId) ?? warehouses[0])?.id ?? null;
  const levelsHere = levels.filter((level) => level.locationId === locationId);
  const levelId = (levelsHere.find(({ id }) => id === view.levelId) ?? levelsHere[0])?.id ?? null;
  if (locationId === view.locationId && levelId === view.levelId) return view;
  return { ...idleView, locationId, levelId };
}
