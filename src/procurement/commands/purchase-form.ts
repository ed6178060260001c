import { type FormInput, type FormStates, mergeTypedRows, mergeTypedValues } from '../../domain/form-changes';
import type { DayKey } from '../../domain/format/days';
import type { PurchaseMode } from '../../domain/records/procurement';
import type { PurchaseLineInput } from '../rules/purchase-lines';
import { assertPositiveInt32 } from '../rules/whole-quantities';

export interface PurchaseForm {
  supplierId: string;
  mode: PurchaseMode;
  orderedDayKey: DayKey;
  note: string | null;
  lines: readonly PurchaseLineInput[];
}

export type PurchaseSaveInput = FormInput<PurchaseForm> & {
  /** The purchase that is edited. */
  purchaseId?: string;
  /** The id that a new purchase gets: a form that is handed in twice makes one purchase. */
  newPurchaseId?: string;
};

export function assertCompletePurchase({
  purchaseId,
  newPurchaseId,
  supplierId,
  lines,
}: PurchaseSaveInput): void {
  if (purchaseId && newPurchaseId) {
    throw new Error('Новый идентификатор закупа нельзя передавать при редактировании.');
  }
  if (newPurchaseId && lines.some(({ id }) => !id)) {
    throw new Error('Для повторяемого создания каждой строке закупа нужен стабильный идентификатор.');
  }
  if (supplierId.trim() === '') throw new Error('Выберите поставщика или создайте нового.');
  if (lines.length === 0) throw new Error('Добавьте хотя бы одну строку закупки.');
  for (const { piecesPerPack, orderedQuantityPieces, orderedUnitPriceLocal } of lines) {
    assertPositiveInt32(piecesPerPack, 'purchase.noPackSize');
    assertPositiveInt32(orderedQuantityPieces, 'purchase.noQuantity');
    if (orderedUnitPriceLocal < 0) throw new Error('Цена закупки не может быть отрицательной.');
  }
}

/** What a form over the purchase opens with. */
export function purchaseFieldsOf(
  { supplierId, mode, orderedDayKey, note }: Omit<PurchaseForm, 'lines'>,
  lines: readonly PurchaseLineInput[],
): PurchaseForm {
  return { supplierId, mode, orderedDayKey, note, lines: lines.map(purchaseLineFieldsOf) };
}

/**
 * What an edit was made over, as its command keeps it: with more of the records where the new purchase was refused. Edits
 * of older versions don't tell.
 */
export function openedPurchaseForm(basis: unknown): PurchaseForm | undefined {
  const kept = basis as PurchaseForm | undefined;
  return kept && purchaseFieldsOf(kept, kept.lines);
}

function purchaseLineFieldsOf(line: PurchaseLineInput): PurchaseLineInput {
  const { id, modelName, category, color, sizeRangeText, piecesPerPack } = line;
  const { orderedQuantityPieces, orderedUnitPriceLocal, linkedProductId, note } = line;
  return {
    id,
    modelName,
    category,
    color,
    sizeRangeText,
    piecesPerPack,
    orderedQuantityPieces,
    orderedUnitPriceLocal,
    linkedProductId,
    note,
  };
}

export function mergePurchaseForm({ typed, opened, stored }: FormStates<PurchaseForm>): PurchaseForm {
  return {
    ...mergeTypedValues({ typed, opened, stored }),
    lines: mergeTypedRows(
      { typed: typed.lines, opened: opened?.lines, stored: stored?.lines },
      ({ id = '' }) => id,
    ),
  };
}
