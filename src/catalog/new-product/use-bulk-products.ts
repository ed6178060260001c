import { useState } from 'react';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import { type BulkProductRow, blankBulkProductRow, validateBulkProductRows } from './bulk-rows';
import { translateNewProductText } from './new-product-texts';
import { placeFirstPieces, type StockEntryPlaces, shownStockEntryLocation } from './stock-entry-location';
import { hasPositiveQuantityText } from './typed-product';
import type { ProductSaving } from './use-product-saving';
import { isBegun, type UnsavedProducts } from './use-unsaved-products';

export interface BulkProducts {
  rows: readonly BulkProductRow[];
  /** The rows are shown one at a time. */
  shownRow: BulkProductRow;
  shownIndex: number;
  /** The row whose first field wants the keyboard. */
  rowToType: string | null;
  /** By the row's id. */
  errors: ReadonlyMap<string, string>;
  show: (index: number) => void;
  change: (changes: Partial<BulkProductRow>) => void;
  addBlank: () => void;
  duplicate: () => void;
  /** The last row is emptied: closing the sheet keeps what was typed. */
  canRemove: boolean;
  remove: () => void;
  save: () => void;
}

interface BulkProductsHost {
  unsaved: UnsavedProducts;
  saving: ProductSaving;
  places: StockEntryPlaces;
  onSaved: () => void;
}

const noErrors: ReadonlyMap<string, string> = new Map();

export function useBulkProducts({ unsaved, saving, places, onSaved }: BulkProductsHost): BulkProducts {
  const { locale } = useLocale();
  const t = useText(translateNewProductText);
  const { rows } = unsaved.form;
  const blankRow = () => blankBulkProductRow(shownStockEntryLocation(places.storeLocationId, places));
  const [shownId, setShownId] = useState(rows[0]?.id);
  const [rowToType, setRowToType] = useState(rows[0]?.id ?? null);
  const [errors, setErrors] = useState(noErrors);
  const shownIndex = Math.max(
    rows.findIndex(({ id }) => id === shownId),
    0,
  );
  const shownRow = rows[shownIndex] ?? blankRow();

  function append(row: BulkProductRow) {
    unsaved.change((products) => ({ rows: [...products.rows, row] }));
    setErrors(noErrors);
    setShownId(row.id);
    setRowToType(row.id);
  }

  function forgetError(rowId: string) {
    setErrors((current) => new Map([...current].filter(([id]) => id !== rowId)));
  }

  /** There is always a row to type in. */
  function drop(rowId: string) {
    unsaved.change((products) => {
      const others = products.rows.filter(({ id }) => id !== rowId);
      return { rows: others.length > 0 ? others : [blankRow()] };
    });
    forgetError(rowId);
  }

  function save() {
    const check = validateBulkProductRows(rows, places, locale);
    setErrors(check.errors);
    const [firstFailed] = check.errors.keys();
    if (firstFailed !== undefined) {
      setShownId(firstFailed);
      return saving.refuse(t('mobileProducts.create.error.fixRows'));
    }
    saving.save({
      products: check.products,
      failureKey: 'bulkFailed',
      onSaved: (_, { rowId }) => drop(rowId),
      onAllSaved: onSaved,
    });
  }

  return {
    rows,
    shownRow,
    shownIndex,
    rowToType,
    errors,
    show(index) {
      setShownId(rows[index]?.id);
      setRowToType(null);
    },
    change(changes) {
      unsaved.change((products) => ({
        rows: products.rows.map((row) =>
          row.id === shownRow.id
            ? { ...placeFirstPieces(row, hasPositiveQuantityText(row.initialQuantity), places), ...changes }
            : row,
        ),
      }));
      forgetError(shownRow.id);
    },
    addBlank: () => append(blankRow()),
    duplicate: () => append(blankBulkProductRow(shownRow.locationId, shownRow)),
    canRemove: rows.length > 1 || isBegun(shownRow),
    remove() {
      const next = rows[shownIndex + 1] ?? rows[shownIndex - 1];
      drop(shownRow.id);
      setShownId(next?.id);
    },
    save,
  };
}
