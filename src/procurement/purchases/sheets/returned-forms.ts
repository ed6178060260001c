// What the server has refused, as the form had it that it was typed in.
import type { CommandType } from '../../../domain/commands/command-payloads';
import type { SyncMutation } from '../../../domain/commands/sync-records';
import type { SyncCommand } from '../../../domain/commands/wire';
import { supplierSchema } from '../../../domain/records/procurement';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { loadRecordsWhere } from '../../../store/table-readers';
import { loadLaterEdits } from '../../../sync/queue/awaited-edits';
import { type FormPlace, isReturnedForm, type ReturnedForm } from '../../../ui/use-unsaved-form';
import {
  type CargoForm,
  type CargoItemInput,
  cargoFieldsOf,
  loadCargoItemOf,
  mergeCargoForm,
} from '../../commands/cargoes';
import {
  mergePurchaseForm,
  openedPurchaseForm,
  type PurchaseForm,
  purchaseFieldsOf,
} from '../../commands/purchase-form';
import { isArchivedPurchase } from '../../rules/statuses';
import { loadProcurementOverview } from '../overview/load-procurement-overview';
import { type CargoDraftItem, cargoDraftOf, cargoEditName, newCargoFormName } from './cargo/cargo-form';
import { formOfNewPurchase, type NewPurchase, newPurchaseFormName } from './new-purchase/new-purchase-form';
import { receiptFormName, typedReceiptOf } from './receive/receive-form';

export const purchaseEditName = (purchaseId: string) => `purchase:${purchaseId}`;

const purchaseEditPlace = (purchaseId: string, lines: readonly { id: string }[]): FormPlace => ({
  name: purchaseEditName(purchaseId),
  path: `/purchases/${purchaseId}`,
  recordIds: [purchaseId, ...lines.map(({ id }) => id)],
  isEdit: true,
});

const cargoesPath = '/purchases?tab=cargo';
const newCargoPlace: FormPlace = { name: newCargoFormName, path: cargoesPath, recordIds: [] };

/** It can't be opened while one of its purchases waits for a decision. */
async function cargoEditPlace(
  cargoId: string,
  items: readonly Pick<CargoItemInput, 'purchaseLineId'>[],
): Promise<FormPlace> {
  const lineIds = items.map(({ purchaseLineId }) => purchaseLineId);
  const lines = await loadRecordsWhere('purchaseLines', 'id', lineIds, await loadOverlayPendingChanges());
  const recordIds = [cargoId, ...lineIds, ...lines.map(({ purchaseId }) => purchaseId)];
  return { name: cargoEditName(cargoId), path: cargoesPath, recordIds, isEdit: true };
}

const formCommandTypes = [
  'purchase.save',
  'purchase.receive',
  'cargo.save',
] as const satisfies readonly CommandType[];
type FormCommand = Extract<SyncCommand, { type: (typeof formCommandTypes)[number] }>;

type FormMutation = SyncMutation & { command: FormCommand };

export function wasTypedInForm(mutation: SyncMutation): mutation is FormMutation {
  const types: readonly CommandType[] = formCommandTypes;
  return types.includes(mutation.command.type);
}

export async function returnedProcurementForm(mutation: FormMutation): Promise<ReturnedForm> {
  const { command, basis } = mutation;
  const laterEdits = await loadLaterEdits(mutation);
  const isNew = (command.baseUpdatedAt ?? null) === null;
  switch (command.type) {
    case 'purchase.save': {
      const { purchase, lines } = command.payload;
      if (isNew) {
        const form = formOfNewPurchase(purchase, lines);
        const returned = { ...form, lines: await withTypedCurrency(form, basis) };
        return { name: newPurchaseFormName, form: returned, path: '/purchases', recordIds: [] };
      }
      return {
        ...purchaseEditPlace(purchase.id, lines),
        form: {
          typed: laterEdits.reduce(withLaterEdit, purchaseFieldsOf(purchase, lines)),
          opened: openedPurchaseForm(basis),
        },
      };
    }
    case 'purchase.receive': {
      const { receipt, variantBaseUpdatedAt } = command.payload;
      const pendingChanges = await loadOverlayPendingChanges();
      const cargoItem = await loadCargoItemOf(command.payload, pendingChanges);
      const goods = await loadRecordsWhere('productVariants', 'id', [receipt.variantId], pendingChanges);
      return {
        name: receiptFormName({ ...receipt, cargoItemId: cargoItem?.id ?? null }),
        form: typedReceiptOf(receipt, variantBaseUpdatedAt === null || goods.length === 0),
        path: '/purchases',
        recordIds: [receipt.purchaseId, receipt.purchaseLineId, cargoItem?.id ?? receipt.purchaseLineId],
      };
    }
    case 'cargo.save': {
      const { cargo, items } = command.payload;
      const { receivedPieces } = (isNew ? { receivedPieces: {} } : (basis ?? {})) as Partial<CargoForm>;
      const fields = laterEdits.reduce(withLaterLoading, { ...cargoFieldsOf(cargo, items), receivedPieces });
      if (isNew) {
        const form = cargoDraftOf(cargo.id, fields, await typedCargoItems(fields.items));
        return { ...newCargoPlace, form };
      }
      return { ...(await cargoEditPlace(cargo.id, items)), form: { typed: fields, opened: basis } };
    }
  }
}

/**
 * Where an edit that the command waits for still stands in its form, if it can be saved there: its record may be gone or
 * archived by now. The form has the name under which the edit is awaited; a new cargo stands in the form for all new ones.
 */
export async function awaitedForm({ awaitedEdits = {} }: SyncMutation): Promise<FormPlace | undefined> {
  const isAwaited = (name: string) => name in awaitedEdits && isReturnedForm(name);
  const { purchases, purchaseLines, cargoRows } = await loadProcurementOverview('ru');
  const purchase = purchases.find(
    (stored) => isAwaited(purchaseEditName(stored.id)) && !isArchivedPurchase(stored),
  );
  if (purchase) {
    const lines = purchaseLines.filter(({ purchaseId }) => purchaseId === purchase.id);
    return purchaseEditPlace(purchase.id, lines);
  }
  const cargo = cargoRows.find(({ cargoId }) => isAwaited(cargoEditName(cargoId)));
  if (cargo) return cargoEditPlace(cargo.cargoId, cargo.items);
  const cargoIds = Object.keys(awaitedEdits).map((name) => name.replace(cargoEditName(''), ''));
  return cargoIds.some((id) => isReturnedForm(newCargoFormName, id)) ? newCargoPlace : undefined;
}

/** Whoever has edited the same again meant both: the form has what they come to. */
function withLaterEdit(typed: PurchaseForm, { command, basis }: SyncMutation): PurchaseForm {
  if (command.type !== 'purchase.save') return typed;
  const { purchase, lines } = command.payload;
  const later = purchaseFieldsOf(purchase, lines);
  return mergePurchaseForm({ typed: later, opened: openedPurchaseForm(basis), stored: typed });
}

function withLaterLoading(typed: CargoForm, { command, basis }: SyncMutation): CargoForm {
  if (command.type !== 'cargo.save') return typed;
  const { cargo, items } = command.payload;
  return mergeCargoForm({ typed: cargoFieldsOf(cargo, items), opened: basis as CargoForm, stored: typed });
}

/** Should the supplier be paid in other money by now, his prices say which they were: they can't be saved unseen. */
async function withTypedCurrency({ supplierId, lines }: NewPurchase, basis: unknown) {
  const typedFor = supplierSchema.safeParse(basis).data;
  const pendingChanges = await loadOverlayPendingChanges();
  const [supplier] = await loadRecordsWhere('suppliers', 'id', [supplierId], pendingChanges);
  if (!typedFor || !supplier || typedFor.currency === supplier.currency) return lines;
  return lines.map((line) => ({
    ...line,
    orderedUnitPriceLocal: `${line.orderedUnitPriceLocal} ${typedFor.currency}`,
  }));
}

/** The command only has the ids of the goods. */
async function typedCargoItems(items: readonly CargoItemInput[]): Promise<CargoDraftItem[]> {
  const pendingChanges = await loadOverlayPendingChanges();
  const read = <Table extends 'purchaseLines' | 'purchases' | 'suppliers'>(table: Table, ids: string[]) =>
    loadRecordsWhere(table, 'id', ids, pendingChanges);
  const lines = await read(
    'purchaseLines',
    items.map(({ purchaseLineId }) => purchaseLineId),
  );
  const purchases = await read(
    'purchases',
    lines.map(({ purchaseId }) => purchaseId),
  );
  const suppliers = await read(
    'suppliers',
    purchases.map(({ supplierId }) => supplierId),
  );
  return items.map(({ purchaseLineId, allocatedQuantityPieces }) => {
    const line = lines.find(({ id }) => id === purchaseLineId);
    const purchase = purchases.find(({ id }) => id === line?.purchaseId);
    return {
      purchaseLineId,
      modelName: line?.modelName ?? '',
      supplierName: suppliers.find(({ id }) => id === purchase?.supplierId)?.name ?? '',
      quantity: String(allocatedQuantityPieces),
    };
  });
}
