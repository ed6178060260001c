// A cargo while it is put together. What nobody typed follows the books: another phone may receive from it meanwhile.
import { z } from 'zod';
import { scaledDecimalToText } from '../../../../domain/format/scaled-decimals';
import { requireNumber } from '../../../../domain/format/typed-numbers';
import { generateUuid } from '../../../../domain/records/ids';
import { formatVariantLabel } from '../../../../domain/records/names';
import { cargoKindSchema, type PurchaseReceipt } from '../../../../domain/records/procurement';
import type { RefusedEdit } from '../../../../ui/use-refused-edit';
import {
  type CargoForm,
  type CargoItemInput,
  type CargoSaveInput,
  cargoFieldsOf,
  mergeCargoForm,
} from '../../../commands/cargoes';
import { parseWholeOrZero, sumTypedPieces } from '../../../rules/whole-quantities';
import type {
  CargoOverviewRow,
  ProcurementOverview,
  TransitLineRow,
} from '../../overview/procurement-overview';

export const newCargoFormName = 'cargo:v1';
export const cargoEditName = (cargoId: string) => `cargo:${cargoId}`;

export const cargoDraftSchema = z.object({
  /** A new cargo has its id from the start: handed in twice, it is still one. */
  cargoId: z.string(),
  cargoKind: cargoKindSchema,
  label: z.string(),
  estimatedArrivalDayKey: z.string(),
  totalCostUsd: z.string(),
  note: z.string(),
  items: z.array(
    z.object({
      purchaseLineId: z.string(),
      modelName: z.string(),
      supplierName: z.string(),
      /** Null until somebody types it. */
      quantity: z.string().nullable(),
    }),
  ),
});
export type CargoDraft = z.infer<typeof cargoDraftSchema>;
export type CargoDraftItem = CargoDraft['items'][number];

export const emptyCargoForm = (): CargoDraft => ({
  cargoId: generateUuid(),
  cargoKind: 'bag',
  label: '',
  estimatedArrivalDayKey: '',
  totalCostUsd: '',
  note: '',
  items: [],
});

/** What the form over a stored cargo opened with, of its items those that are shown. */
export function openedCargoFields(
  { cargoId, items }: CargoOverviewRow,
  { procurementCargoes, procurementCargoItems }: ProcurementOverview,
  receipts?: readonly PurchaseReceipt[],
): CargoForm | undefined {
  const cargo = procurementCargoes.find(({ id }) => id === cargoId);
  const shownIds = new Set(items.map(({ cargoItemId }) => cargoItemId));
  return (
    cargo &&
    cargoFieldsOf(
      cargo,
      procurementCargoItems.filter(({ id }) => shownIds.has(id)),
      receipts,
    )
  );
}

export function cargoDraftOf(
  cargoId: string,
  cargo: Omit<CargoForm, 'items'>,
  items: CargoDraftItem[],
): CargoDraft {
  return {
    cargoId,
    cargoKind: cargo.cargoKind,
    label: cargo.label ?? '',
    estimatedArrivalDayKey: cargo.estimatedArrivalDayKey ?? '',
    totalCostUsd: cargo.totalCostUsd > 0 ? scaledDecimalToText(cargo.totalCostUsd) : '',
    note: cargo.note ?? '',
    items,
  };
}

function draftOfStoredCargo(row: CargoOverviewRow): CargoDraft {
  return cargoDraftOf(row.cargoId, { ...row, label: row.cargoLabel }, row.items.map(draftItemOf));
}

/** The stored cargo as it is now, with what a refused edit had typed into it. */
export function draftOfRefusedEdit(
  row: CargoOverviewRow,
  { typed, opened }: RefusedEdit<CargoForm>,
  overview: ProcurementOverview,
): CargoDraft {
  const stored = openedCargoFields(row, overview, overview.purchaseReceipts);
  if (!typed || !stored) return draftOfStoredCargo(row);
  const { items, ...cargo } = mergeCargoForm({ typed, opened, stored });
  const goods = [...row.items, ...overview.transitLineRows].map(draftItemOf);
  return cargoDraftOf(
    row.cargoId,
    cargo,
    items.flatMap(({ purchaseLineId, allocatedQuantityPieces }) => {
      const isOfLine = (item: { purchaseLineId: string }) => item.purchaseLineId === purchaseLineId;
      const item = goods.find(isOfLine);
      const isTyped = stored.items.find(isOfLine)?.allocatedQuantityPieces !== allocatedQuantityPieces;
      return item ? [{ ...item, quantity: isTyped ? String(allocatedQuantityPieces) : null }] : [];
    }),
  );
}

export function draftItemOf({ purchaseLineId, modelName, supplierName }: TransitLineRow): CargoDraftItem {
  return { purchaseLineId, modelName, supplierName, quantity: null };
}

/** An item as the sheet shows it. */
export interface CargoItemView extends CargoDraftItem {
  /** A purchase may have the same goods in several colours. */
  variantLabel: string;
  /** As typed, or what the books say. */
  quantityText: string;
  /** The same as a figure. */
  pieces: number;
  /** Nothing of it is left in the cargo, only its receipts. */
  isEmptied: boolean;
  /** Pieces of the line that lie in no cargo. */
  freePieces: number;
  /** Received to the last piece. */
  isLocked: boolean;
  /** It can only be emptied: its receipts name it. */
  hasReceipts: boolean;
}

export function cargoItemViews(
  { cargoId, items }: CargoDraft,
  { cargoRows, transitLineRows, purchaseReceipts }: ProcurementOverview,
): CargoItemView[] {
  const stored = cargoRows.find((row) => row.cargoId === cargoId)?.items ?? [];
  return items.map((item) => {
    const isOfLine = ({ purchaseLineId }: TransitLineRow) => purchaseLineId === item.purchaseLineId;
    const row = stored.find(isOfLine);
    const free = transitLineRows.find(isOfLine);
    const freePieces = free?.unassignedQuantityPieces ?? 0;
    const { color, sizeRangeText } = row ?? free ?? {};
    const quantityText = item.quantity ?? String(row?.remainingQuantityPieces ?? freePieces);
    const hasReceipts = row !== undefined && purchaseReceipts.some((r) => r.cargoItemId === row.cargoItemId);
    return {
      ...item,
      variantLabel: formatVariantLabel(color, sizeRangeText),
      quantityText,
      pieces: parseWholeOrZero(quantityText),
      isEmptied: hasReceipts && quantityText.trim() === '0',
      freePieces,
      isLocked: row !== undefined && row.receivedQuantityPieces > 0 && row.remainingQuantityPieces === 0,
      hasReceipts,
    };
  });
}

export interface CargoTotals {
  items: number;
  suppliers: number;
  pieces: number;
}

export function cargoTotals(items: readonly CargoItemView[]): CargoTotals {
  return {
    items: items.length,
    suppliers: new Set(items.map(({ supplierName }) => supplierName)).size,
    pieces: sumTypedPieces(items.map(({ quantityText }) => quantityText)),
  };
}

/** Fails with the first figure that can't be read. */
export function cargoInputOf(
  draft: CargoDraft,
  views: readonly CargoItemView[],
  opened: CargoForm | undefined,
): CargoSaveInput {
  const { cargoId, cargoKind, label, estimatedArrivalDayKey, totalCostUsd, note } = draft;
  const cost = totalCostUsd.trim();
  return {
    cargoId,
    opened,
    cargoKind,
    label: label || null,
    estimatedArrivalDayKey: estimatedArrivalDayKey || null,
    totalCostUsd: cost === '' ? 0 : requireNumber(cost, 'decimal'),
    note: note || null,
    items: views.map((view) => itemInputOf(view, opened)),
  };
}

/** A quantity that nobody touched goes back as it was opened, so that the stored one stays. */
function itemInputOf(
  { purchaseLineId, quantity, quantityText }: CargoItemView,
  opened: CargoForm | undefined,
): CargoItemInput {
  const openedItem = opened?.items.find((item) => item.purchaseLineId === purchaseLineId);
  if (!openedItem) {
    return { purchaseLineId, allocatedQuantityPieces: requireNumber(quantityText, 'positiveWhole') };
  }
  return quantity === null
    ? openedItem
    : { ...openedItem, allocatedQuantityPieces: requireNumber(quantity, 'whole') };
}

/** A new day counts for every purchase in the cargo, the old one only for those that have just come into it. */
export function purchasesToExpect(
  { estimatedArrivalDayKey, items }: CargoDraft,
  opened: CargoForm | undefined,
  { purchaseLines }: ProcurementOverview,
): string[] {
  const isNewDay = (opened?.estimatedArrivalDayKey ?? '') !== estimatedArrivalDayKey;
  const isNew = (lineId: string) => !opened?.items.some(({ purchaseLineId }) => purchaseLineId === lineId);
  const lineIds = new Set(
    items.map(({ purchaseLineId }) => purchaseLineId).filter((id) => isNewDay || isNew(id)),
  );
  return [...new Set(purchaseLines.filter(({ id }) => lineIds.has(id)).map(({ purchaseId }) => purchaseId))];
}
