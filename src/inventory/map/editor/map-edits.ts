import { formatNumber } from '../../../domain/format/numbers';
import type {
  WarehouseMapCell,
  WarehouseMapCellKind,
  WarehouseMapLevel,
} from '../../../domain/records/warehouse-map';
import type { TranslationParameters, UiLocale } from '../../../domain/text/translate';
import { TranslatedError } from '../../../domain/text/validation-texts';
import { blockTargetCoordinates, selectionStats } from '../grid/map-selection';
import {
  addProductToMapCell,
  addProductToMapCells,
  clearMapCells,
  moveMapProduct,
  removeProductFromMapCell,
  setMapCell,
} from '../map-cell-contents';
import { type MapCoordinate, mapCellAt, mapCellKey, materializeMapRow } from '../map-cells';
import {
  addMapColumn,
  deleteLastMapColumn,
  deleteMapCell,
  deleteMapCells,
  deleteMapRow,
  insertMapCell,
  insertMapRow,
  resizeMapCell,
  setMapCellsKind,
  splitMapCell,
} from '../map-layout';
import { renameMapLevel } from '../map-level';
import {
  coordinateParameters,
  type DeferredMapText,
  deferredMapText,
  formatPlaceCount,
  fullCoordinateLabel,
  type MapTextKey,
  translateMapText,
} from '../map-texts';
import { moveMapCellBlock } from '../move-cell-block';
import {
  type MapBlockMove,
  type MapProductMove,
  type MapView,
  noBlockMove,
  noOpenCell,
  noSelection,
} from './map-view';

/** One change of a level, made of the level that shows when it is carried out. */
export interface MapEdit {
  change: (level: WarehouseMapLevel) => WarehouseMapLevel;
  /** What the row with «Отменить» says; null for an edit that can't be undone. */
  done: DeferredMapText | null;
  /** Said of a failure that has no words of its own for the reader. */
  errorKey: MapTextKey;
  /** What shows afterwards, where that changes. */
  next?: (changed: WarehouseMapLevel) => Partial<MapView>;
  /** Asked first. */
  question?: MapQuestion;
}

export interface MapQuestion {
  title: DeferredMapText;
  message: DeferredMapText;
  confirmLabel: DeferredMapText;
  /** Of the button that goes on. */
  tone: 'danger' | 'warning';
}

type QuestionName =
  'deleteLevel' | 'deleteRow' | 'deleteColumn' | 'deleteCell' | 'makeAisle' | 'deleteCells' | 'merge';
type Parameters = (locale: UiLocale) => TranslationParameters;

export function mapQuestion(name: QuestionName, parameters: Parameters = () => ({})): MapQuestion {
  return {
    title: deferredMapText(`warehouseMap.confirm.${name}.title`, parameters),
    message: deferredMapText(`warehouseMap.confirm.${name}.message`, parameters),
    confirmLabel: deferredMapText(`warehouseMap.confirm.${name}.action`, parameters),
    tone: name === 'makeAisle' || name === 'merge' ? 'warning' : 'danger',
  };
}

const refusal = (key: MapTextKey) => new TranslatedError((locale) => translateMapText(locale, key));

const open = (row: number, column: number): Partial<MapView> => ({ selectedCell: { row, column } });
const lastColumn = (level: WarehouseMapLevel, row: number) => materializeMapRow(level, row).length - 1;

export const renameEdit = (label: string): MapEdit => ({
  change: (level) => renameMapLevel(level, label),
  done: null,
  errorKey: 'warehouseMap.error.save',
});

/** After the last row when none is named. */
export const addRowEdit = (afterRow?: number): MapEdit => ({
  change: (level) => insertMapRow(level, afterRow),
  done: deferredMapText('warehouseMap.undo.rowAdded'),
  errorKey: 'warehouseMap.error.addRow',
  next: () => noOpenCell,
});

export function deleteRowEdit(cell: MapCoordinate): MapEdit {
  const parameters: Parameters = (locale) => coordinateParameters(cell, locale);
  return {
    change: (level) => deleteMapRow(level, cell.row),
    done: deferredMapText('warehouseMap.undo.rowDeleted', parameters),
    errorKey: 'warehouseMap.error.deleteRow',
    next: ({ rows }) => open(Math.min(cell.row, rows - 1), 0),
    question: mapQuestion('deleteRow', parameters),
  };
}

export const addColumnEdit = (): MapEdit => ({
  change: (level) => addMapColumn(level),
  done: deferredMapText('warehouseMap.undo.columnAdded'),
  errorKey: 'warehouseMap.error.addColumn',
});

export const deleteLastColumnEdit = (openCell: MapCoordinate | null): MapEdit => ({
  change: (level) => deleteLastMapColumn(level),
  done: deferredMapText('warehouseMap.undo.columnDeleted'),
  errorKey: 'warehouseMap.error.deleteColumn',
  next: (level) =>
    openCell ? open(openCell.row, Math.min(openCell.column, lastColumn(level, openCell.row))) : {},
  question: mapQuestion('deleteColumn'),
});

export const insertCellEdit = ({ row, column }: MapCoordinate, side: 'left' | 'right'): MapEdit => ({
  change: (level) => insertMapCell(level, row, column, side),
  done: deferredMapText(
    side === 'left' ? 'warehouseMap.undo.cellInsertedLeft' : 'warehouseMap.undo.cellInsertedRight',
  ),
  errorKey: 'warehouseMap.error.insertCell',
  next: () => open(row, side === 'left' ? column : column + 1),
});

export const splitCellEdit = ({ row, column }: MapCoordinate): MapEdit => ({
  change: (level) => splitMapCell(level, row, column),
  done: deferredMapText('warehouseMap.undo.cellSplit'),
  errorKey: 'warehouseMap.error.splitCell',
  next: () => open(row, column + 1),
});

export const resizeCellEdit = ({ row, column }: MapCoordinate, step: 1 | -1): MapEdit => ({
  change: (level) => resizeMapCell(level, row, column, step),
  done: deferredMapText(step > 0 ? 'warehouseMap.undo.cellExpanded' : 'warehouseMap.undo.cellNarrowed'),
  errorKey: 'warehouseMap.error.resizeCell',
});

export function deleteCellEdit(cell: MapCoordinate): MapEdit {
  const parameters: Parameters = (locale) => ({ coordinate: fullCoordinateLabel(cell, locale) });
  return {
    change: (level) => deleteMapCell(level, cell.row, cell.column),
    done: deferredMapText('warehouseMap.undo.cellDeleted', parameters),
    errorKey: 'warehouseMap.error.deleteCell',
    next: (level) => open(cell.row, Math.min(cell.column, lastColumn(level, cell.row))),
    question: mapQuestion('deleteCell', parameters),
  };
}

/** An aisle holds no goods, so what stands in the cell would go. */
export const cellKindEdit = (
  { row, column, variantIds }: WarehouseMapCell,
  kind: WarehouseMapCellKind,
): MapEdit => ({
  change: (level) => setMapCell(level, row, column, { kind }),
  done: deferredMapText(kind === 'blocked' ? 'warehouseMap.undo.cellAisle' : 'warehouseMap.undo.cellShelf'),
  errorKey: 'warehouseMap.error.action',
  question: kind === 'blocked' && variantIds.length > 0 ? mapQuestion('makeAisle') : undefined,
});

interface NamedProduct {
  variantId: string;
  label: DeferredMapText;
}

const withProduct = (key: MapTextKey, { label }: NamedProduct) =>
  deferredMapText(key, (locale) => ({ product: label(locale) }));

const places =
  (count: number): Parameters =>
  (locale) => ({ count: formatPlaceCount(count, locale) });

/** Where a phone is used to place one product after another, the search stays ready for the next. */
export const addProductEdit = (
  cell: MapCoordinate,
  product: NamedProduct,
  isOneOfSeveral: boolean,
): MapEdit => ({
  change(level) {
    const { kind, variantIds } = mapCellAt(level, cell.row, cell.column);
    if (kind === 'blocked') throw refusal('warehouseMap.error.storageRequired');
    if (variantIds.includes(product.variantId)) throw refusal('warehouseMap.error.duplicateProduct');
    return addProductToMapCell(level, cell.row, cell.column, product.variantId);
  },
  done: withProduct('warehouseMap.undo.productAdded', product),
  errorKey: 'warehouseMap.error.addProduct',
  next: () => ({
    selectedCell: cell,
    placementVariantId: null,
    ...(isOneOfSeveral && { addProductOpen: true }),
  }),
});

export const removeProductEdit = ({ row, column }: MapCoordinate, product: NamedProduct): MapEdit => ({
  change: (level) => removeProductFromMapCell(level, row, column, product.variantId),
  done: withProduct('warehouseMap.undo.productRemoved', product),
  errorKey: 'warehouseMap.error.action',
});

export const moveProductEdit = (
  { from }: MapProductMove,
  to: MapCoordinate,
  product: NamedProduct,
): MapEdit => ({
  change: (level) => moveMapProduct({ level, variantId: product.variantId, from, to }),
  done: withProduct('warehouseMap.undo.productMoved', product),
  errorKey: 'warehouseMap.error.moveProduct',
  next: () => ({ ...noOpenCell, pendingProductMove: null }),
});

export const addProductToCellsEdit = (cells: readonly MapCoordinate[], product: NamedProduct): MapEdit => ({
  change(level) {
    if (cells.some(({ row, column }) => mapCellAt(level, row, column).kind === 'blocked')) {
      throw refusal('warehouseMap.error.batchStorageRequired');
    }
    return addProductToMapCells(level, cells, product.variantId);
  },
  done: deferredMapText('warehouseMap.undo.productAddedBatch', (locale) => ({
    product: product.label(locale),
    count: formatPlaceCount(cells.length, locale),
  })),
  errorKey: 'warehouseMap.error.addProductBatch',
  next: () => ({ batchPickerOpen: false }),
});

export function cellsKindEdit(cells: readonly WarehouseMapCell[], kind: WarehouseMapCellKind): MapEdit {
  const { selectedProductCount } = selectionStats(cells);
  const count: Parameters = (locale) => ({ count: formatNumber(selectedProductCount, locale) });
  return {
    change: (level) => setMapCellsKind(level, cells, kind),
    done: deferredMapText(
      kind === 'blocked' ? 'warehouseMap.undo.cellsAisle' : 'warehouseMap.undo.cellsShelf',
    ),
    errorKey: 'warehouseMap.error.changeBatch',
    question:
      kind === 'blocked' && selectedProductCount > 0
        ? {
            ...mapQuestion('makeAisle'),
            message: deferredMapText('warehouseMap.confirm.makeAisleBatch.message', count),
          }
        : undefined,
  };
}

export const clearCellsEdit = (cells: readonly WarehouseMapCell[]): MapEdit => ({
  change: (level) => clearMapCells(level, cells),
  done: deferredMapText(
    'warehouseMap.undo.cellsCleared',
    places(selectionStats(cells).selectedProductCellCount),
  ),
  errorKey: 'warehouseMap.error.clearBatch',
});

export const deleteCellsEdit = (cells: readonly MapCoordinate[]): MapEdit => ({
  change: (level) => deleteMapCells(level, cells),
  done: deferredMapText('warehouseMap.undo.cellsDeleted', places(cells.length)),
  errorKey: 'warehouseMap.error.deleteBatch',
  next: () => ({ ...noOpenCell, ...noSelection }),
  question: mapQuestion('deleteCells', places(cells.length)),
});

/** Afterwards the cells are chosen where they lie now. */
export const moveBlockEdit = ({ cells }: MapBlockMove, to: MapCoordinate, mergingCount: number): MapEdit => ({
  change: (level) => moveMapCellBlock({ level, from: cells, to }),
  done: deferredMapText('warehouseMap.undo.cellsMoved', places(cells.length)),
  errorKey: 'warehouseMap.error.moveBatch',
  next: () => ({
    ...noOpenCell,
    ...noBlockMove,
    selectionMode: true,
    selectedCellKeys: new Set(
      blockTargetCoordinates(cells, to).map(({ row, column }) => mapCellKey(row, column)),
    ),
  }),
  question: mergingCount > 0 ? mapQuestion('merge', places(mergingCount)) : undefined,
});
