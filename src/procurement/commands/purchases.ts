// Orders: new ones, changed ones, and those that never were.

import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { FormStates } from '../../domain/form-changes';
import type { DayKey } from '../../domain/format/days';
import { generateUuid } from '../../domain/records/ids';
import {
  type Purchase,
  purchaseSchema,
  type Supplier,
  type SupplierCurrency,
  supplierSchema,
} from '../../domain/records/procurement';
import { loadRecordsWhere } from '../../store/table-readers';
import type { RenewCommand } from '../../sync/exchange/renewal';
import { writeChange } from '../../sync/queue/write-change';
import { dayKeyToNoonUtc, nextActionTimestamp } from '../rules/moments';
import { isSamePurchaseRequest } from '../rules/purchase-lines';
import { refusalToDelete } from '../rules/purchase-locks';
import { refusal } from '../rules/refusal-texts';
import { isArchivedPurchase } from '../rules/statuses';
import { loadMerges } from './catalogue-merges';
import { requireProcurementOwner } from './procurement-owner';
import {
  changedPurchase,
  loadPurchaseBundle,
  type PurchaseBundle,
  requirePurchaseBundle,
} from './purchase-bundle';
import {
  assertCompletePurchase,
  mergePurchaseForm,
  openedPurchaseForm,
  type PurchaseForm,
  type PurchaseSaveInput,
  purchaseFieldsOf,
} from './purchase-form';
import {
  assertHeadMayChange,
  buildLines,
  buildPurchaseRecord,
  orderedTime,
  removedLineIds,
} from './purchase-records';

export async function savePurchase(input: PurchaseSaveInput): Promise<string> {
  const { session, businessId } = await requireProcurementOwner();
  assertCompletePurchase(input);
  const { purchaseId, newPurchaseId, opened, ...typed } = input;
  const id = purchaseId ?? newPurchaseId ?? generateUuid();
  const identified = {
    ...typed,
    lines: typed.lines.map((line) => ({ ...line, id: line.id ?? generateUuid() })),
  };

  return writeChange(session, async (pendingChanges) => {
    const stored = purchaseId
      ? await requirePurchaseBundle(purchaseId, pendingChanges)
      : await loadPurchaseBundle(id, pendingChanges);
    if (stored && isArchivedPurchase(stored.purchase)) {
      throw new Error('Архивный закуп нельзя редактировать.');
    }
    if (stored && !purchaseId) {
      assertSameRequest(stored, typed);
      return { commands: [], result: id };
    }

    const forms = { typed: identified, opened, stored: stored ? formOver(stored) : undefined };
    const { basis, ...command } = await saveCommand({ id, businessId, stored, forms }, pendingChanges);
    return { commands: [command], basis, result: id };
  });
}

const formOver = ({ purchase, lines }: PurchaseBundle) => purchaseFieldsOf(purchase, lines);

interface TypedPurchase {
  id: string;
  businessId: string | null;
  stored: PurchaseBundle | null;
  forms: FormStates<PurchaseForm>;
}

async function saveCommand(
  { id, businessId, stored, forms }: TypedPurchase,
  pendingChanges: readonly LocalPendingChange[],
) {
  const form = mergePurchaseForm(forms);
  const supplier = await requireSupplier(form.supplierId, stored, pendingChanges);
  await assertPricedIn(supplier.currency, forms, pendingChanges);
  const now = nextActionTimestamp('Purchase timestamp', stored?.purchase.updatedAt);
  const head = { ...form, id, businessId, orderedAt: orderedTime(form, stored), now };
  if (stored) assertHeadMayChange(stored, head);
  const lines = buildLines(head, stored, await loadMerges(stored?.lines ?? [], pendingChanges));
  const deletedLineIds = removedLineIds(lines, stored);
  const purchase = buildPurchaseRecord(head, stored?.purchase);
  return {
    type: 'purchase.save',
    payload: {
      purchase: stored
        ? changedPurchase({ ...stored, purchase, lines }, now, stored.purchase.closedAt ?? now)
        : purchase,
      supplierBaseUpdatedAt: supplier.updatedAt,
      lines,
      deletedLineIds,
      baseLineUpdatedAts: Object.fromEntries((stored?.lines ?? []).map((line) => [line.id, line.updatedAt])),
    },
    baseUpdatedAt: stored?.purchase.updatedAt ?? null,
    basis: stored ? formOver(stored) : supplier,
  } as const;
}

/** The purchase stays as it was typed, for its supplier as he is now. An edit only changes what it had changed. */
export const renewPurchase: RenewCommand<'purchase.save'> = async (made, pendingChanges) => {
  const { businessId } = await requireProcurementOwner();
  const { purchase, lines } = made.payload;
  const { id } = purchase;
  const stored = await loadPurchaseBundle(id, pendingChanges);
  if (stored && made.baseUpdatedAt !== null && made.basis) {
    const opened = openedPurchaseForm(made.basis);
    const edited = purchaseFieldsOf(purchase, lines);
    const reentered = made.isReentered ? await loadPurchaseBundle(id, []) : null;
    // What was typed when the purchase was entered anew is newer than the edit.
    const forms = reentered
      ? { typed: formOver(reentered), opened, stored: edited }
      : { typed: edited, opened, stored: formOver(stored) };
    return saveCommand({ id, businessId, stored, forms }, pendingChanges);
  }
  // An edit of an older version doesn't tell in whose money it was typed: the server compares.
  if (stored && stored.purchase.supplierId !== purchase.supplierId) return made;
  const supplier = await requireSupplier(purchase.supplierId, stored, pendingChanges);
  const { currency } = supplier;
  // Commands of older versions don't tell.
  const typedFor = supplierSchema.safeParse(made.basis).data ?? supplier;
  if (typedFor.currency !== currency) {
    throw refusal('purchase.newCurrency', { currency });
  }
  return {
    ...made,
    payload: { ...made.payload, supplierBaseUpdatedAt: supplier.updatedAt },
  };
};

function assertSameRequest(
  { purchase, lines }: PurchaseBundle,
  { lines: requestedLines, ...head }: PurchaseForm,
) {
  const orderedAt = dayKeyToNoonUtc(head.orderedDayKey);
  if (isSamePurchaseRequest({ purchase, lines, requestedLines, ...head, orderedAt })) return;
  throw new Error(
    'Этот запрос на создание закупа уже был использован с другими данными. Откройте новый закуп.',
  );
}

async function requireSupplier(
  supplierId: string,
  stored: PurchaseBundle | null,
  pendingChanges: readonly LocalPendingChange[],
): Promise<Supplier> {
  const [supplier] = await loadRecordsWhere('suppliers', 'id', [supplierId], pendingChanges);
  if (!supplier) throw refusal('purchase.supplierGone');
  if (!supplier.isActive && stored?.purchase.supplierId !== supplierId) {
    throw refusal('purchase.supplierInactive');
  }
  return supplier;
}

/**
 * Whoever types a price sees the money of the supplier beside it. Another phone may have given the purchase meanwhile to
 * one who is paid in another: then the number would stay and its worth change.
 */
async function assertPricedIn(
  currency: SupplierCurrency,
  { typed, opened, stored }: FormStates<PurchaseForm>,
  pendingChanges: readonly LocalPendingChange[],
): Promise<void> {
  if (!opened || !stored) return;
  const writers = [typed, stored];
  const supplierIds = writers.map(({ supplierId }) => supplierId);
  const suppliers = await loadRecordsWhere('suppliers', 'id', supplierIds, pendingChanges);
  const abroad = new Set(suppliers.filter((supplier) => supplier.currency !== currency).map(({ id }) => id));
  const openedPrices = new Map(opened.lines.map((line) => [line.id, line.orderedUnitPriceLocal]));
  const hasOtherPrices = ({ lines }: PurchaseForm) =>
    lines.some(({ id, orderedUnitPriceLocal }) => openedPrices.get(id) !== orderedUnitPriceLocal);
  if (writers.some((writer) => abroad.has(writer.supplierId) && hasOtherPrices(writer))) {
    throw refusal('purchase.otherCurrency');
  }
}

export async function deletePurchase(purchaseId: string): Promise<void> {
  const { session } = await requireProcurementOwner();
  return writeChange(session, async (pendingChanges) => {
    const bundle = await requirePurchaseBundle(purchaseId, pendingChanges);
    const obstacle = refusalToDelete(bundle);
    if (obstacle) throw refusal(`delete.${obstacle}`);
    const { purchase, lines } = bundle;
    return {
      commands: [
        {
          type: 'purchase.delete',
          payload: {
            purchaseId,
            lineIds: lines.map(({ id }) => id),
            deletedAt: nextActionTimestamp('Purchase timestamp', purchase.updatedAt),
          },
          baseUpdatedAt: purchase.updatedAt,
        },
      ],
      result: undefined,
    };
  });
}

export interface EstimatedArrivalInput {
  purchaseId: string;
  /** Null when nobody knows any more. */
  estimatedArrivalDayKey: DayKey | null;
}

export async function setPurchaseEstimatedArrival(input: EstimatedArrivalInput): Promise<void> {
  const { session } = await requireProcurementOwner();
  return writeChange(session, async (pendingChanges) => ({
    commands: [await prepareEstimatedArrival(input, pendingChanges)],
    result: undefined,
  }));
}

async function prepareEstimatedArrival(
  { purchaseId, estimatedArrivalDayKey }: EstimatedArrivalInput,
  pendingChanges: readonly LocalPendingChange[],
) {
  const { purchase } = await requirePurchaseBundle(purchaseId, pendingChanges);
  if (isArchivedPurchase(purchase)) {
    throw refusal('purchase.archivedArrival');
  }
  return estimatedArrivalCommand(purchase, estimatedArrivalDayKey);
}

/** The day stays, whatever else has become of the purchase. */
export const renewEstimatedArrival: RenewCommand<'purchase.set-estimated-arrival'> = async (
  { payload },
  pendingChanges,
) => {
  await requireProcurementOwner();
  const { id: purchaseId, estimatedArrivalDayKey } = payload.purchase;
  return prepareEstimatedArrival({ purchaseId, estimatedArrivalDayKey }, pendingChanges);
};

/** Also a part of saving the cargo that brings the purchase. */
export function estimatedArrivalCommand(stored: Purchase, estimatedArrivalDayKey: DayKey | null) {
  const updatedAt = nextActionTimestamp('Purchase timestamp', stored.updatedAt);
  const purchase = purchaseSchema.parse({ ...stored, estimatedArrivalDayKey, updatedAt });
  return {
    type: 'purchase.set-estimated-arrival',
    payload: { purchase },
    baseUpdatedAt: stored.updatedAt,
  } as const;
}
