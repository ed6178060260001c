// What travels together. An item holds the pieces that are still expected with it: receipts lower it.

import type { PurchaseReceivePayload } from '../../domain/commands/procurement-commands';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { type FormInput, type FormStates, mergeTypedRows, mergeTypedValues } from '../../domain/form-changes';
import type { DayKey } from '../../domain/format/days';
import { addSafeIntegers } from '../../domain/format/integers';
import { generateUuid } from '../../domain/records/ids';
import { normalizeOptionalText } from '../../domain/records/names';
import {
  type CargoKind,
  type ProcurementCargo,
  type ProcurementCargoItem,
  type PurchaseReceipt,
  procurementCargoItemSchema,
  procurementCargoSchema,
} from '../../domain/records/procurement';
import { loadRecordsWhere } from '../../store/table-readers';
import { writeChange } from '../../sync/queue/write-change';
import { cargoItemReceivedQuantity, lineUnassignedQuantity } from '../rules/line-quantities';
import { nextActionTimestamp } from '../rules/moments';
import { refusal } from '../rules/refusal-texts';
import { isArchivedPurchase } from '../rules/statuses';
import { assertPositiveInt32 } from '../rules/whole-quantities';
import { requireProcurementOwner } from './procurement-owner';
import type { PurchaseBundle } from './purchase-bundle';
import { estimatedArrivalCommand } from './purchases';

export interface CargoItemInput {
  /** Absent for an item that is new to the cargo. */
  id?: string;
  purchaseLineId: string;
  /** 0 takes a stored item out of the cargo. */
  allocatedQuantityPieces: number;
}

export interface CargoForm {
  cargoKind: CargoKind;
  label: string | null;
  estimatedArrivalDayKey: DayKey | null;
  /** Scaled by 10,000. */
  totalCostUsd: number;
  note: string | null;
  items: readonly CargoItemInput[];
  /** How many pieces of each line had come out of it by then. */
  receivedPieces?: Readonly<Record<string, number>> | undefined;
}

/** Without `cargoId` a new cargo. */
export type CargoSaveInput = FormInput<CargoForm> & {
  cargoId?: string;
  /** The purchases that are from now on expected on the cargo's day. */
  expectedPurchaseIds?: readonly string[];
};

export async function saveCargo({
  cargoId = generateUuid(),
  expectedPurchaseIds = [],
  opened,
  ...typed
}: CargoSaveInput): Promise<string> {
  const { session, businessId } = await requireProcurementOwner();
  assertCompleteCargo(typed);
  return writeChange(session, async (pendingChanges) => {
    const [existing] = await loadRecordsWhere('procurementCargoes', 'id', [cargoId], pendingChanges);
    const currentItems = await loadRecordsWhere(
      'procurementCargoItems',
      'cargoId',
      [cargoId],
      pendingChanges,
    );
    const receipts = await loadReceiptsFrom(currentItems, pendingChanges);
    const stored = existing && cargoFieldsOf(existing, currentItems, receipts);
    const { items: wantedItems, receivedPieces: _, ...form } = mergeCargoForm({ typed, opened, stored });
    const updatedAt = nextActionTimestamp('Cargo timestamp', existing?.updatedAt);
    const cargo = buildCargoRecord({ cargoId, existing, businessId, form, updatedAt });
    // Void receipts count, too: they name the item.
    const receivedIds = new Set(receipts.map(({ cargoItemId }) => cargoItemId));
    const items = await buildItems(wantedItems, { cargo, currentItems, receivedIds }, pendingChanges);
    const keptIds = new Set(items.map(({ id }) => id));
    const deletedItemIds = currentItems.map(({ id }) => id).filter((id) => !keptIds.has(id));
    if (deletedItemIds.some((id) => receivedIds.has(id))) {
      throw refusal('cargo.itemReceived');
    }
    return {
      commands: [
        {
          type: 'cargo.save',
          payload: {
            cargo,
            items,
            deletedItemIds,
            baseItemUpdatedAts: baseTimesOf(currentItems),
          },
          baseUpdatedAt: existing?.updatedAt ?? null,
        },
        ...(await expectWithCargo(cargo, expectedPurchaseIds, pendingChanges)),
      ],
      basis: stored,
      result: cargoId,
    };
  });
}

/** The cargoes without what they hold of the purchase. */
export async function emptyCargoesOf(
  { cargoItems }: PurchaseBundle,
  pendingChanges: readonly LocalPendingChange[],
) {
  const held = cargoItems.filter(({ allocatedQuantityPieces }) => allocatedQuantityPieces > 0);
  const cargoIds = held.map(({ cargoId }) => cargoId);
  const cargoes = await loadRecordsWhere('procurementCargoes', 'id', cargoIds, pendingChanges);
  const items = await loadRecordsWhere('procurementCargoItems', 'cargoId', cargoIds, pendingChanges);
  return cargoes.map((cargo) => {
    const updatedAt = nextActionTimestamp('Cargo timestamp', cargo.updatedAt);
    const currentItems = items.filter(({ cargoId }) => cargoId === cargo.id);
    const emptied = { allocatedQuantityPieces: 0, updatedAt };
    return {
      type: 'cargo.save',
      payload: {
        cargo: { ...cargo, updatedAt },
        items: currentItems.map((item) =>
          held.some(({ id }) => id === item.id) ? { ...item, ...emptied } : item,
        ),
        baseItemUpdatedAts: baseTimesOf(currentItems),
      },
      baseUpdatedAt: cargo.updatedAt,
    } as const;
  });
}

const baseTimesOf = (items: readonly ProcurementCargoItem[]) =>
  Object.fromEntries(items.map(({ id, updatedAt }) => [id, updatedAt]));

/** A purchase that was archived meanwhile is expected no more. */
async function expectWithCargo(
  { estimatedArrivalDayKey }: ProcurementCargo,
  purchaseIds: readonly string[],
  pendingChanges: readonly LocalPendingChange[],
) {
  if (estimatedArrivalDayKey === null) return [];
  const purchases = await loadRecordsWhere('purchases', 'id', purchaseIds, pendingChanges);
  return purchases
    .filter(
      (purchase) =>
        !isArchivedPurchase(purchase) && purchase.estimatedArrivalDayKey !== estimatedArrivalDayKey,
    )
    .map((purchase) => estimatedArrivalCommand(purchase, estimatedArrivalDayKey));
}

function buildCargoRecord({
  cargoId,
  existing,
  businessId,
  form,
  updatedAt,
}: {
  cargoId: string;
  existing: ProcurementCargo | undefined;
  businessId: string | null;
  form: Omit<CargoForm, 'items'>;
  updatedAt: number;
}): ProcurementCargo {
  return procurementCargoSchema.parse({
    createdAt: updatedAt,
    ...existing,
    ...form,
    id: cargoId,
    businessId,
    label: normalizeOptionalText(form.label),
    note: normalizeOptionalText(form.note),
    updatedAt,
  });
}

function assertCompleteCargo({ totalCostUsd, items }: CargoForm): void {
  if (totalCostUsd < 0) throw new Error('Стоимость карго не может быть отрицательной.');
  const lineIds = new Set<string>();
  for (const { id, purchaseLineId, allocatedQuantityPieces } of items) {
    if (!id || allocatedQuantityPieces !== 0) {
      assertPositiveInt32(allocatedQuantityPieces, 'cargo.noQuantity');
    }
    if (lineIds.has(purchaseLineId)) {
      throw new Error('Одна строка закупки не должна повторяться внутри одного карго.');
    }
    lineIds.add(purchaseLineId);
  }
}

/** What a form over the cargo opens with. */
export function cargoFieldsOf(
  cargo: ProcurementCargo,
  items: readonly ProcurementCargoItem[],
  receipts?: readonly PurchaseReceipt[],
): CargoForm {
  const { cargoKind, label, estimatedArrivalDayKey, totalCostUsd, note } = cargo;
  return {
    cargoKind,
    label,
    estimatedArrivalDayKey,
    totalCostUsd,
    note,
    items: items.map(({ id, purchaseLineId, allocatedQuantityPieces }) => ({
      id,
      purchaseLineId,
      allocatedQuantityPieces,
    })),
    ...(receipts && {
      receivedPieces: Object.fromEntries(
        items.map(({ id, purchaseLineId }) => [
          purchaseLineId,
          cargoItemReceivedQuantity({ cargoItemId: id, receipts }),
        ]),
      ),
    }),
  };
}

export function mergeCargoForm({ typed, opened, stored }: FormStates<CargoForm>): CargoForm {
  const items = mergeTypedRows(
    { typed: typed.items, opened: opened?.items, stored: stored?.items },
    ({ purchaseLineId }) => purchaseLineId,
  );
  return {
    ...mergeTypedValues({ typed, opened, stored }),
    items: items.map((item) => withoutReceivedSince(item, { typed, opened, stored })),
    receivedPieces: stored?.receivedPieces,
  };
}

/** Whoever typed a quantity meant what was in the cargo then: what has come out of it since is expected no more. */
function withoutReceivedSince(
  item: CargoItemInput,
  { typed, opened, stored }: FormStates<CargoForm>,
): CargoItemInput {
  const { purchaseLineId, allocatedQuantityPieces } = item;
  const quantityIn = ({ items }: CargoForm) =>
    items.find((row) => row.purchaseLineId === purchaseLineId)?.allocatedQuantityPieces;
  // Edits of older versions don't tell.
  if (!opened?.receivedPieces || !stored?.receivedPieces || quantityIn(typed) === quantityIn(opened)) {
    return item;
  }
  const receivedSince =
    (stored.receivedPieces[purchaseLineId] ?? 0) - (opened.receivedPieces[purchaseLineId] ?? 0);
  return { ...item, allocatedQuantityPieces: Math.max(allocatedQuantityPieces - receivedSince, 0) };
}

/** From which the receipt takes. Loaded into the same cargo anew, its goods have another one, or none any more. */
export async function loadCargoItemOf(
  { cargoItem, receipt }: Pick<PurchaseReceivePayload, 'cargoItem' | 'receipt'>,
  pendingChanges: readonly LocalPendingChange[],
): Promise<ProcurementCargoItem | undefined> {
  const lineIds = cargoItem ? [receipt.purchaseLineId] : [];
  const ofLine = await loadRecordsWhere('procurementCargoItems', 'purchaseLineId', lineIds, pendingChanges);
  return ofLine.find(({ cargoId }) => cargoId === cargoItem?.cargoId);
}

function loadReceiptsFrom(
  items: readonly ProcurementCargoItem[],
  pendingChanges: readonly LocalPendingChange[],
): Promise<PurchaseReceipt[]> {
  const itemIds = items.map(({ id }) => id);
  return loadRecordsWhere('purchaseReceipts', 'cargoItemId', itemIds, pendingChanges);
}

interface StoredCargo {
  cargo: ProcurementCargo;
  currentItems: readonly ProcurementCargoItem[];
  receivedIds: ReadonlySet<string | null>;
}

async function buildItems(
  wantedItems: readonly CargoItemInput[],
  { cargo, currentItems, receivedIds }: StoredCargo,
  pendingChanges: readonly LocalPendingChange[],
): Promise<ProcurementCargoItem[]> {
  const kept = wantedItems.filter(
    ({ id, allocatedQuantityPieces }) => allocatedQuantityPieces > 0 || receivedIds.has(id ?? null),
  );
  const assertAvailable = await loadAvailability(kept, pendingChanges);
  return kept.map((item) => {
    const current = currentItems.find(({ id, purchaseLineId }) =>
      item.id ? id === item.id : purchaseLineId === item.purchaseLineId,
    );
    // What stays as it is may also be of a purchase that takes no more cargo, or that is gone.
    if (item.allocatedQuantityPieces !== current?.allocatedQuantityPieces) assertAvailable(item, current);
    return buildCargoItemRecord(item, current, cargo);
  });
}

function buildCargoItemRecord(
  { id, purchaseLineId, allocatedQuantityPieces }: CargoItemInput,
  existing: ProcurementCargoItem | undefined,
  { id: cargoId, businessId, updatedAt }: ProcurementCargo,
): ProcurementCargoItem {
  return procurementCargoItemSchema.parse({
    createdAt: updatedAt,
    ...existing,
    id: id ?? existing?.id ?? generateUuid(),
    businessId,
    cargoId,
    purchaseLineId,
    allocatedQuantityPieces,
    updatedAt,
  });
}

/** An item may hold what it has, and what of its line is in no cargo yet. */
async function loadAvailability(
  items: readonly CargoItemInput[],
  pendingChanges: readonly LocalPendingChange[],
): Promise<(item: CargoItemInput, current: ProcurementCargoItem | undefined) => void> {
  const lineIds = items.map(({ purchaseLineId }) => purchaseLineId);
  const [lines, receipts, shortages, corrections, cargoItems] = await Promise.all([
    loadRecordsWhere('purchaseLines', 'id', lineIds, pendingChanges),
    loadRecordsWhere('purchaseReceipts', 'purchaseLineId', lineIds, pendingChanges),
    loadRecordsWhere('purchaseShortages', 'purchaseLineId', lineIds, pendingChanges),
    loadRecordsWhere('procurementCorrections', 'purchaseLineId', lineIds, pendingChanges),
    loadRecordsWhere('procurementCargoItems', 'purchaseLineId', lineIds, pendingChanges),
  ]);
  const purchaseIds = lines.map(({ purchaseId }) => purchaseId);
  const purchases = await loadRecordsWhere('purchases', 'id', purchaseIds, pendingChanges);
  const archivedIds = new Set(purchases.filter(isArchivedPurchase).map(({ id }) => id));

  return ({ purchaseLineId, allocatedQuantityPieces }, current) => {
    const line = lines.find(({ id }) => id === purchaseLineId);
    if (!line) throw new Error('Одна из строк закупки для карго не найдена.');
    if (allocatedQuantityPieces > 0 && archivedIds.has(line.purchaseId)) {
      throw new Error('Архивный закуп нельзя добавлять в карго.');
    }
    const available = addSafeIntegers(
      lineUnassignedQuantity({ line, receipts, shortages, corrections, cargoItems }),
      current?.allocatedQuantityPieces ?? 0,
      'Available cargo quantity',
    );
    if (allocatedQuantityPieces > available) {
      throw refusal('cargo.limit', { line: line.modelName, count: available });
    }
  };
}
