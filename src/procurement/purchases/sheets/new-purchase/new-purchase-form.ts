import { z } from 'zod';
import { formatCount } from '../../../../domain/format/numbers';
import { generateUuid } from '../../../../domain/records/ids';
import { type Purchase, type PurchaseLine, purchaseModeSchema } from '../../../../domain/records/procurement';
import type { UiLocale } from '../../../../domain/text/translate';
import { pieceUnitForms } from '../../../../domain/text/unit-forms';
import type { PurchaseSaveInput } from '../../../commands/purchase-form';
import {
  emptyPurchaseLineForm,
  type PurchaseLineForm,
  purchaseLineFormOf,
  purchaseLineInputOf,
} from '../../../line-form/purchase-line-form';
import { sumTypedPieces } from '../../../rules/whole-quantities';
import { rowUnitForms } from '../../../ui/unit-forms';

export const newPurchaseFormName = 'purchase:v1';

const text = z.string();

const lineSchema: z.ZodType<PurchaseLineForm> = z.object({
  id: text,
  linkedProductId: text.nullable(),
  productSearchText: text,
  modelName: text,
  category: text,
  color: text,
  sizeRangeText: text,
  piecesPerPack: text,
  orderedQuantityPieces: text,
  orderedUnitPriceLocal: text,
  note: text,
});

export const newPurchaseSchema = z.object({
  /** Of the purchase that it becomes: handed in twice, it is still one. */
  newPurchaseId: text,
  supplierId: text,
  mode: purchaseModeSchema,
  /** Null for today, whenever that is. */
  orderedDayKey: text.nullable(),
  note: text,
  lines: z.array(lineSchema).min(1),
});
export type NewPurchase = z.infer<typeof newPurchaseSchema>;

export const newPurchaseForm = (supplierId: string): NewPurchase => ({
  newPurchaseId: generateUuid(),
  supplierId,
  mode: 'operational',
  orderedDayKey: null,
  note: '',
  lines: [emptyPurchaseLineForm()],
});

/** The form that a purchase was typed in. */
export function formOfNewPurchase(
  { id, supplierId, mode, orderedDayKey, note }: Purchase,
  lines: readonly PurchaseLine[],
): NewPurchase {
  return {
    newPurchaseId: id,
    supplierId,
    mode,
    orderedDayKey,
    note: note ?? '',
    lines: lines.map(purchaseLineFormOf),
  };
}

export function newPurchaseInputOf(
  { orderedDayKey, note, lines, ...purchase }: NewPurchase,
  today: string,
): PurchaseSaveInput {
  return {
    ...purchase,
    orderedDayKey: orderedDayKey ?? today,
    note: note || null,
    lines: lines.map(purchaseLineInputOf),
  };
}

export function purchaseFormSummary({ lines }: NewPurchase, locale: UiLocale): string {
  const pieces = sumTypedPieces(lines.map(({ orderedQuantityPieces }) => orderedQuantityPieces));
  return `${formatCount(lines.length, locale, rowUnitForms)} · ${formatCount(pieces, locale, pieceUnitForms)}`;
}
