import { toDayKey } from '../../domain/format/days';
import { addSafeIntegers } from '../../domain/format/integers';
import { computeLineTotal, computeSaleTotals, computeUnitDiscount } from '../../domain/format/money';
import { generateOrderedUuid, generateUuid } from '../../domain/records/ids';
import { formatProductLabel, normalizeOptionalText } from '../../domain/records/names';
import type { Product, ProductVariant } from '../../domain/records/products';
import {
  isCorrectionDraft,
  type SaleDraft,
  type SaleDraftLine,
  saleDraftLineSchema,
  saleDraftSchema,
} from '../../domain/records/sale-drafts';
import type { SaleType } from '../../domain/records/sales';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import { isInCurrentStore } from '../../store/store-scope';

export const isRetailSaleType = (saleType: SaleType) => saleType === 'retail';
export const isReturnSaleType = (saleType: SaleType) => saleType === 'return';
export const saleTypeKeepsCustomer = (saleType: SaleType) => !isRetailSaleType(saleType);

export function customerIdForSaleType(saleType: SaleType, customerId: string | null): string | null {
  return saleTypeKeepsCustomer(saleType) ? customerId : null;
}

export const isDraftInStoreScope = isInCurrentStore;

export function assertDraftInStoreScope(
  draft: { storeId?: string | null },
  context: LocalCurrentStoreContext | null,
): void {
  if (isDraftInStoreScope(draft, context)) return;
  throw new Error(
    context?.storeId
      ? 'Этот черновик относится к другому магазину.'
      : 'Выберите активный магазин перед работой с черновиком.',
  );
}

export function newSaleDraft(saleType: SaleType, storeId: string | null, now: number): SaleDraft {
  return saleDraftSchema.parse({
    id: generateUuid(),
    storeId,
    correctionSourceSaleId: null,
    status: 'draft',
    saleType,
    customerId: null,
    dayKey: toDayKey(now),
    note: null,
    ...computeSaleTotals([], 0),
    lines: [],
    createdAt: now,
    updatedAt: now,
  });
}

export function newDraftLine({
  unitPrice,
  quantity,
  ...goods
}: Pick<SaleDraftLine, 'variantId' | 'itemLabel' | 'colorNote' | 'quantity'> & {
  unitPrice: number;
}): SaleDraftLine {
  return recomputeDraftLine(
    {
      ...goods,
      id: generateOrderedUuid(),
      quantity,
      baseUnitPrice: unitPrice,
      finalUnitPrice: unitPrice,
      unitDiscount: 0,
      lineTotal: 0,
    },
    {},
  );
}

/** What a draft stores of a line, taken from anything that shows or records one. */
export function pickDraftLineFields({
  id,
  variantId,
  itemLabel,
  colorNote,
  quantity,
  baseUnitPrice,
  finalUnitPrice,
  unitDiscount,
  lineTotal,
}: SaleDraftLine): SaleDraftLine {
  return {
    id,
    variantId,
    itemLabel,
    colorNote,
    quantity,
    baseUnitPrice,
    finalUnitPrice,
    unitDiscount,
    lineTotal,
  };
}

/** A line's discount and total follow from its prices and quantity, whatever was stored. */
export function recomputeDraftLine(line: SaleDraftLine, change: Partial<SaleDraftLine>): SaleDraftLine {
  const next = { ...line, ...change };
  return saleDraftLineSchema.parse({
    ...next,
    unitDiscount: computeUnitDiscount(next.baseUnitPrice, next.finalUnitPrice),
    lineTotal: computeLineTotal(next.quantity, next.finalUnitPrice),
  });
}

export function withDraftLines(draft: SaleDraft, lines: readonly SaleDraftLine[], now: number): SaleDraft {
  assertActiveDraft(draft);
  return saleDraftSchema.parse({
    ...draft,
    customerId: customerIdForSaleType(draft.saleType, draft.customerId),
    lines,
    ...computeSaleTotals(lines, 0),
    updatedAt: now,
  });
}

export function assertActiveDraft({ status }: SaleDraft): void {
  if (status !== 'draft') throw new Error('Редактировать можно только активный черновик.');
}

export interface VariantPick {
  colorNote?: string | null;
  quantity?: number;
  /** A line of its own, although the same goods are in the draft already. */
  forceNewLine?: boolean;
}

/** The same goods go into one line, which keeps the price that was agreed for it. */
export function mergeVariantIntoDraft({
  draft,
  variant,
  product,
  pick: { quantity = 1, forceNewLine = false, ...pick },
  now,
}: {
  draft: SaleDraft;
  variant: ProductVariant;
  product: Product;
  pick: VariantPick;
  now: number;
}): SaleDraft {
  const colorNote = normalizeOptionalText(pick.colorNote);
  const same = draft.lines.find(
    (line) => line.variantId === variant.id && normalizeOptionalText(line.colorNote) === colorNote,
  );
  if (same && !forceNewLine) {
    const sum = addSafeIntegers(same.quantity, quantity, 'Количество в черновике');
    return withDraftLines(
      draft,
      draft.lines.map((line) => (line === same ? recomputeDraftLine(line, { quantity: sum }) : line)),
      now,
    );
  }
  const line = newDraftLine({
    variantId: variant.id,
    itemLabel: formatProductLabel(product.modelName),
    colorNote,
    quantity,
    unitPrice: isRetailSaleType(draft.saleType) ? variant.defaultRetailPrice : variant.defaultWholesalePrice,
  });
  return withDraftLines(draft, [...draft.lines, line], now);
}

/** A cart forgotten overnight belongs to today, unless its day was chosen by hand. */
export function isStaleDraftDay(
  draft: SaleDraft,
  now: number = Date.now(),
  manualDayKey: string | null = null,
): boolean {
  if (draft.status !== 'draft' || isCorrectionDraft(draft)) return false;
  if (draft.dayKey === toDayKey(now) || draft.dayKey === manualDayKey) return false;
  return draft.dayKey === toDayKey(draft.createdAt) || draft.dayKey === toDayKey(draft.updatedAt);
}
