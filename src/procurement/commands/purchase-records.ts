// The rows of a saved purchase. What history hangs on can no longer be changed.

import { addSafeIntegers } from '../../domain/format/integers';
import { isCountableAmount } from '../../domain/format/money';
import { normalizeOptionalText } from '../../domain/records/names';
import {
  type Purchase,
  type PurchaseLine,
  purchaseLineSchema,
  purchaseSchema,
} from '../../domain/records/procurement';
import { addSchemaIssue } from '../../domain/text/schema-issues';
import { dayKeyToNoonUtc } from '../rules/moments';
import {
  isLockedLineUnchanged,
  normalizePurchaseLineInput,
  type PurchaseLineInput,
} from '../rules/purchase-lines';
import { areHeaderFieldsLocked, lineLock } from '../rules/purchase-locks';
import { refusal } from '../rules/refusal-texts';
import type { CatalogueMerges } from './catalogue-merges';
import type { PurchaseBundle } from './purchase-bundle';
import type { PurchaseForm } from './purchase-form';

interface PurchaseHead extends PurchaseForm {
  id: string;
  businessId: string | null;
  orderedAt: number;
  now: number;
}

/** Purchases from before this app were not all ordered at noon: on the same day they keep their time. */
export function orderedTime({ orderedDayKey }: PurchaseForm, stored: PurchaseBundle | null): number {
  const isSameDay = stored?.purchase.orderedDayKey === orderedDayKey;
  return isSameDay ? stored.purchase.orderedAt : dayKeyToNoonUtc(orderedDayKey);
}

const fixedByHistory = ['supplierId', 'mode', 'orderedDayKey'] as const;

export function assertHeadMayChange(stored: PurchaseBundle, head: PurchaseHead): void {
  if (areHeaderFieldsLocked(stored) && fixedByHistory.some((name) => stored.purchase[name] !== head[name])) {
    throw refusal('purchase.headLocked');
  }
  const idsOf = (lines: readonly { id?: string }[]) => lines.map(({ id }) => id).sort();
  if (stored.purchase.mode === 'historical' && String(idsOf(head.lines)) !== String(idsOf(stored.lines))) {
    throw refusal('purchase.historicalLines');
  }
}

export function buildLines(
  head: PurchaseHead,
  stored: PurchaseBundle | null,
  merges: CatalogueMerges,
): PurchaseLine[] {
  const storedLines = new Map((stored?.lines ?? []).map((line) => [line.id, line]));
  // New lines stand after the stored ones, whatever the clock says.
  let latest = Math.max(head.orderedAt, ...[...storedLines.values()].map(({ createdAt }) => createdAt));
  return head.lines.map((entered) => {
    const line = normalizePurchaseLineInput(entered);
    const existing = storedLines.get(line.id ?? '');
    if (existing && stored && lineLock(existing.id, stored)) assertLockedLine(existing, line, merges);
    if (!existing) latest = addSafeIntegers(latest, 1, 'Purchase line created timestamp');
    return buildPurchaseLineRecord({ line, existing, head, newLineCreatedAt: latest });
  });
}

function assertLockedLine(
  stored: PurchaseLine,
  line: PurchaseLineInput,
  { productTargets, mergedVariantIds }: CatalogueMerges,
): void {
  if (line.relinkMergedCatalog) {
    const { linkedProductId, linkedVariantId } = stored;
    const wanted = line.linkedProductId ?? null;
    const isTarget = linkedProductId !== null && wanted === productTargets.get(linkedProductId);
    const losesNothing = linkedVariantId === null || mergedVariantIds.has(linkedVariantId);
    if (!losesNothing || (wanted !== linkedProductId && !isTarget)) {
      throw new Error('Разрешено только заменить объединённый товар или SKU на его основную позицию.');
    }
  }
  if (!isLockedLineUnchanged(stored, line)) {
    throw refusal('purchase.lineLocked');
  }
}

const orderedLineSchema = purchaseLineSchema.superRefine((line, context) => {
  if (!isCountableAmount(line.orderedUnitPriceLocal, line.orderedQuantityPieces)) {
    addSchemaIssue(context, 'purchaseLine.totalOutOfRange', ['orderedUnitPriceLocal']);
  }
});

/** Another product always drops the variant. */
function buildPurchaseLineRecord({
  line,
  existing,
  head,
  newLineCreatedAt,
}: {
  line: PurchaseLineInput;
  existing: PurchaseLine | undefined;
  head: PurchaseHead;
  newLineCreatedAt: number;
}): PurchaseLine {
  const { clearLinkedVariant, relinkMergedCatalog, ...ordered } = line;
  const storedProductId = existing?.linkedProductId ?? null;
  const linkedProductId = line.linkedProductId === undefined ? storedProductId : line.linkedProductId;
  const keepsVariant = !clearLinkedVariant && !relinkMergedCatalog && linkedProductId === storedProductId;
  return orderedLineSchema.parse({
    createdAt: newLineCreatedAt,
    ...existing,
    ...ordered,
    businessId: head.businessId,
    purchaseId: head.id,
    linkedProductId,
    linkedVariantId: keepsVariant ? (existing?.linkedVariantId ?? null) : null,
    updatedAt: head.now,
  });
}

export function removedLineIds(lines: readonly PurchaseLine[], stored: PurchaseBundle | null): string[] {
  const keptIds = new Set(lines.map(({ id }) => id));
  const removed = (stored?.lines ?? []).filter(({ id }) => !keptIds.has(id));
  if (stored && removed.some(({ id }) => lineLock(id, stored))) {
    throw refusal('purchase.lineKept');
  }
  return removed.map(({ id }) => id);
}

/** A new purchase counts from the day on which it was ordered. */
export function buildPurchaseRecord(
  { lines: _lines, now, orderedAt, note, ...head }: PurchaseHead,
  existing: Purchase | undefined,
): Purchase {
  return purchaseSchema.parse({
    createdAt: orderedAt,
    ...existing,
    ...head,
    orderedAt,
    note: normalizeOptionalText(note),
    updatedAt: now,
  });
}
