import type { Ref } from 'react';
import type { StockLocation } from '../../../domain/records/locations';
import type { WarehouseMapLevel } from '../../../domain/records/warehouse-map';
import type { MapProductOption } from '../finding/map-product-options';
import type { MapStock } from '../finding/placed-stock';

/** Another list asks where a product lies; a new `requestKey` asks again. */
export interface MapFocusRequest {
  variantId: string;
  locationId: string;
  requestKey: number;
}

export type MapEditorLocation = Pick<StockLocation, 'id' | 'label' | 'kind' | 'isActive' | 'sortOrder'>;

export interface WarehouseMapEditorProps {
  locations: readonly MapEditorLocation[];
  levels: readonly WarehouseMapLevel[];
  productOptions: readonly MapProductOption[];
  stockByVariantLocation: MapStock;
  /** Levels, rows and aisles as well as products. */
  canEdit: boolean;
  /** Only the products in the cells. */
  canEditCellContents?: boolean;
  mode?: 'editor' | 'finder';
  focusRequest?: MapFocusRequest | null;
  /** Told while something is begun that closing would lose. */
  onPendingWorkChange?: (isPending: boolean) => void;
  /** For "back": closes what lies over the map or was begun on it, and answers whether there was anything. */
  stepBackRef?: Ref<() => boolean>;
  /** An edit comes with the level that it was made on. */
  onSaveLevel: (level: WarehouseMapLevel, opened?: WarehouseMapLevel) => Promise<void>;
  onDeleteLevel: (levelId: string) => Promise<void>;
}
