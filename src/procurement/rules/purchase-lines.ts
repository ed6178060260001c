// The lines of an order as a form hands them in, and what of them may still change once goods have come.

import { compareTexts } from '../../domain/format/collation';
import type { DayKey } from '../../domain/format/days';
import {
  normalizeOptionalText,
  normalizeProductField,
  normalizeSearchText,
} from '../../domain/records/names';
import type {
  ProcurementCargoItem,
  Purchase,
  PurchaseLine,
  PurchaseMode,
} from '../../domain/records/procurement';
import type { LineHistory } from './line-quantities';

export interface PurchaseLineInput {
  id?: string;
  modelName: string;
  category: string | null;
  color: string | null;
  sizeRangeText: string | null;
  piecesPerPack: number;
  orderedQuantityPieces: number;
  /** In the supplier's currency, scaled by 10,000. */
  orderedUnitPriceLocal: number;
  /** Absent: the line keeps its product. */
  linkedProductId?: string | null;
  clearLinkedVariant?: boolean;
  /** Leads the line from a merged product to the one that it became part of. */
  relinkMergedCatalog?: boolean;
  note: string | null;
}

export function normalizePurchaseLineInput(line: PurchaseLineInput): PurchaseLineInput {
  return {
    ...line,
    modelName: normalizeOptionalText(line.modelName) ?? '',
    category: normalizeProductField(line.category),
    color: normalizeOptionalText(line.color),
    sizeRangeText: normalizeProductField(line.sizeRangeText),
    note: normalizeOptionalText(line.note),
  };
}

const orderedFields = [
  'modelName',
  'category',
  'color',
  'sizeRangeText',
  'piecesPerPack',
  'orderedQuantityPieces',
  'orderedUnitPriceLocal',
] as const;

/** The note may change at any time. */
export function isLockedLineUnchanged(stored: PurchaseLine, normalized: PurchaseLineInput): boolean {
  if (orderedFields.some((name) => stored[name] !== normalized[name])) return false;
  if (normalized.relinkMergedCatalog) return true;
  const keepsProduct = stored.linkedProductId === (normalized.linkedProductId ?? null);
  return keepsProduct && (!normalized.clearLinkedVariant || stored.linkedVariantId === null);
}

/** Whether a new purchase that was handed in twice, as after a lost answer, is the same both times. */
export function isSamePurchaseRequest({
  purchase,
  lines,
  requestedLines,
  note,
  ...head
}: {
  purchase: Purchase;
  lines: readonly PurchaseLine[];
  supplierId: string;
  mode: PurchaseMode;
  orderedDayKey: DayKey;
  orderedAt: number;
  note: string | null;
  requestedLines: readonly PurchaseLineInput[];
}): boolean {
  const isSameHead =
    purchase.supplierId === head.supplierId &&
    purchase.mode === head.mode &&
    purchase.orderedDayKey === head.orderedDayKey &&
    purchase.orderedAt === head.orderedAt &&
    purchase.note === normalizeOptionalText(note);
  if (!isSameHead || lines.length !== requestedLines.length) return false;
  return requestedLines.map(normalizePurchaseLineInput).every((requested) => {
    const stored = lines.find(({ id, purchaseId }) => id === requested.id && purchaseId === purchase.id);
    return stored && isLockedLineUnchanged(stored, requested) && stored.note === requested.note;
  });
}

export function sortPurchaseLinesByCreation(lines: readonly PurchaseLine[]): PurchaseLine[] {
  return [...lines].sort((a, b) => a.createdAt - b.createdAt || compareTexts(a.id, b.id));
}

/** The same model in all its colours, the first that was ordered before the others. */
export function linesOfSameGoods(
  { purchaseId, modelName }: Pick<PurchaseLine, 'purchaseId' | 'modelName'>,
  lines: readonly PurchaseLine[],
): PurchaseLine[] {
  const name = normalizeSearchText(modelName);
  return sortPurchaseLinesByCreation(
    lines.filter((line) => line.purchaseId === purchaseId && normalizeSearchText(line.modelName) === name),
  );
}

export function sortPurchasesNewestFirst(purchases: readonly Purchase[]): Purchase[] {
  return [...purchases].sort((a, b) => b.orderedAt - a.orderedAt || compareTexts(b.id, a.id));
}

/** Void records are history, too. */
export function lineHasHistory(
  lineId: string,
  { receipts, shortages, corrections = [] }: LineHistory,
): boolean {
  return [...receipts, ...shortages, ...corrections].some(({ purchaseLineId }) => purchaseLineId === lineId);
}

export function lineHasCargoItems(lineId: string, cargoItems: readonly ProcurementCargoItem[]): boolean {
  return cargoItems.some(({ purchaseLineId }) => purchaseLineId === lineId);
}
