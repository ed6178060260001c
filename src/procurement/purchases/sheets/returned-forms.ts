// What the server has refused, as the form had it that it was typed in.
import type { CommandType } from '../../../domain/commands/command-payloads';
import type { SyncCommand } from '../../../domain/commands/wire';
import { type ProcurementCargoItem, supplierSchema } from '../../../domain/records/procurement';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { loadRecordsWhere } from '../../../store/table-readers';
import type { ReturnedForm } from '../../../ui/use-unsaved-form';
import { cargoFieldsOf } from '../../commands/cargoes';
import { openedPurchaseForm, purchaseFieldsOf } from '../../commands/purchase-form';
import { type CargoDraftItem, cargoDraftOf, cargoEditName, newCargoFormName } from './cargo/cargo-form';
import { formOfNewPurchase, type NewPurchase, newPurchaseFormName } from './new-purchase/new-purchase-form';
import { receiptFormName, typedReceiptOf } from './receive/receive-form';

export const purchaseEditName = (purchaseId: string) => `purchase:${purchaseId}`;

const formCommandTypes = [
  'purchase.save',
  'purchase.receive',
  'cargo.save',
] as const satisfies readonly CommandType[];
type FormCommand = Extract<SyncCommand, { type: (typeof formCommandTypes)[number] }>;

export function wasTypedInForm(command: SyncCommand): command is FormCommand {
  const types: readonly CommandType[] = formCommandTypes;
  return types.includes(command.type);
}

export async function returnedProcurementForm(command: FormCommand, basis: unknown): Promise<ReturnedForm> {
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
        name: purchaseEditName(purchase.id),
        form: { typed: purchaseFieldsOf(purchase, lines), opened: basis && openedPurchaseForm(basis) },
        path: `/purchases/${purchase.id}`,
        recordIds: [purchase.id, ...lines.map(({ id }) => id)],
      };
    }
    case 'purchase.receive': {
      const { receipt, variantBaseUpdatedAt } = command.payload;
      const pendingChanges = await loadOverlayPendingChanges();
      const goods = await loadRecordsWhere('productVariants', 'id', [receipt.variantId], pendingChanges);
      return {
        name: receiptFormName(receipt),
        form: typedReceiptOf(receipt, variantBaseUpdatedAt === null || goods.length === 0),
        path: '/purchases',
        recordIds: [
          receipt.purchaseId,
          receipt.purchaseLineId,
          receipt.cargoItemId ?? receipt.purchaseLineId,
        ],
      };
    }
    case 'cargo.save': {
      const { cargo, items } = command.payload;
      const fields = cargoFieldsOf(cargo, items);
      const path = '/purchases?tab=cargo';
      if (isNew) {
        const form = cargoDraftOf(cargo.id, fields, await typedCargoItems(items));
        return { name: newCargoFormName, form, path, recordIds: [] };
      }
      return {
        name: cargoEditName(cargo.id),
        form: { typed: fields, opened: basis },
        path,
        recordIds: [cargo.id, ...items.flatMap(({ id, purchaseLineId }) => [id, purchaseLineId])],
      };
    }
  }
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
async function typedCargoItems(items: readonly ProcurementCargoItem[]): Promise<CargoDraftItem[]> {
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
