import type { WarehouseMapCell } from '../../../domain/records/warehouse-map';
import type { MapEditor } from './use-map-editor';

/** What each part of the panel under the map works with: the cell that is open. */
export interface OpenCellProps {
  cell: WarehouseMapCell;
  editor: MapEditor;
}

/** Pieces in the shown warehouse; null while no warehouse's stock is known. */
export function onHandHere({ data, shown }: MapEditor, variantId: string): number | null {
  if (!data.isStockKnown || !shown.location) return null;
  return data.stockByVariantLocation.get(variantId)?.get(shown.location.id) ?? 0;
}
