import type { TypedCommandPayload } from '../domain/commands/command-payloads';
import type { SaleFinalizePayload, SaleVoidPayload } from '../domain/commands/sale-payloads';
import type { LocalPendingChange } from '../domain/commands/sync-records';
import type { ChangeRecord, SyncedTable } from '../domain/commands/wire';
import type { PaymentAllocation } from '../domain/records/payments';

type TimedCommand = TypedCommandPayload & { createdAt: number };

/**
 * The rows that a command changes, for the time until the server's own rows arrive. All carry the
 * command's time, whatever the records say: a record's time may lie ahead of this device's clock, and a
 * later command must still win over it.
 */
export function buildPendingChangesForCommand(
  mutationId: string,
  command: TimedCommand,
): LocalPendingChange[] {
  return projectCommandChanges(command).map(({ table, recordId, operation, payload }, changeIndex) => ({
    id: `${mutationId}:${changeIndex}`,
    mutationId,
    table,
    recordId,
    operation,
    payload,
    changeIndex,
    createdAt: command.createdAt,
  }));
}

export function projectCommandChanges(command: TimedCommand): ChangeRecord[] {
  const atCommand = () => command.createdAt;
  switch (command.type) {
    case 'product.upsert':
      return upserts('products', [command.payload.product], atCommand);
    case 'product.save':
      return [
        ...upserts('products', [command.payload.product], atCommand),
        ...upserts('productVariants', command.payload.variants, atCommand),
      ];
    case 'product.save-with-initial-stock':
      return [
        ...upserts('products', [command.payload.product], atCommand),
        ...upserts('productVariants', command.payload.variants, atCommand),
        ...command.payload.initialStock.flatMap(({ lot, movement }) => [
          ...upserts('stockLots', [lot], atCommand),
          ...upserts('stockMovements', [movement], atCommand),
        ]),
      ];
    case 'product.merge':
      return [
        ...upserts('products', [command.payload.sourceProduct], atCommand),
        ...upserts('productVariants', [command.payload.sourceVariant], atCommand),
        ...upserts('products', [command.payload.targetProduct], atCommand),
        ...upserts('productVariants', [command.payload.targetVariant], atCommand),
        ...upserts('saleDrafts', command.payload.updatedSaleDrafts, atCommand),
        ...upserts('warehouseMapLevels', command.payload.updatedWarehouseMapLevels, atCommand),
        ...upserts('stockLots', command.payload.createdStockLots, atCommand),
        ...upserts('stockMovements', command.payload.createdStockMovements, atCommand),
      ];
    case 'sku.upsert':
    case 'sku.setActive':
      return upserts('productVariants', [command.payload.variant], atCommand);
    case 'product.delete':
      return [
        ...deletes('productVariants', command.payload.variantIds, command.createdAt),
        ...deletes('products', [command.payload.productId], command.createdAt),
      ];

    case 'supplier.upsert':
      return upserts('suppliers', [command.payload.supplier], atCommand);
    case 'cargo.save':
      return [
        ...upserts('procurementCargoes', [command.payload.cargo], atUpdate),
        ...upserts('procurementCargoItems', command.payload.items, atUpdate),
        ...deletes('procurementCargoItems', command.payload.deletedItemIds, command.createdAt),
      ];
    case 'cargo.delete':
      return [
        ...deletes('procurementCargoItems', command.payload.itemIds, command.payload.deletedAt),
        ...deletes('procurementCargoes', [command.payload.cargoId], command.payload.deletedAt),
      ];
    case 'purchase.save':
      return [
        ...upserts('purchases', [command.payload.purchase], atUpdate),
        ...upserts('purchaseLines', command.payload.lines, atUpdate),
        ...deletes('purchaseLines', command.payload.deletedLineIds, command.createdAt),
      ];
    case 'purchase.delete':
      return [
        ...upserts('stockLots', command.payload.reversalLots, atCreation),
        ...upserts('stockMovements', command.payload.reversalMovements, atCreation),
        ...deletes('purchaseReceipts', command.payload.receiptIds, command.payload.deletedAt),
        ...deletes('purchaseShortages', command.payload.shortageIds, command.payload.deletedAt),
        ...deletes('procurementCorrections', command.payload.correctionIds, command.payload.deletedAt),
        ...deletes('purchaseLines', command.payload.lineIds, command.payload.deletedAt),
        ...deletes('purchases', [command.payload.purchaseId], command.payload.deletedAt),
      ];
    case 'purchase.archive':
    case 'purchase.set-estimated-arrival':
      return upserts('purchases', [command.payload.purchase], atUpdate);
    case 'purchase.archive-duplicate':
      return [
        ...upserts('purchases', [command.payload.purchase], atUpdate),
        ...upserts('procurementCorrections', command.payload.offsetCorrections, atCreation),
      ];
    case 'purchase.receive':
      return [
        ...upserts('purchases', [command.payload.purchase], atUpdate),
        ...upserts('purchaseLines', [command.payload.line], atUpdate),
        ...upserts('purchaseReceipts', [command.payload.receipt], atCreation),
        ...upserts('procurementCargoItems', [command.payload.cargoItem], atUpdate),
        ...upserts('products', [command.payload.product], atUpdate),
        ...upserts('productVariants', [command.payload.variant], atUpdate),
        ...upserts('stockLots', [command.payload.lot], atCreation),
        ...upserts('stockMovements', [command.payload.movement], atCreation),
      ];
    case 'purchase.record-shortage':
      return [
        ...upserts('purchases', [command.payload.purchase], atUpdate),
        ...upserts('purchaseShortages', [command.payload.shortage], atCreation),
      ];
    case 'purchase.delete-shortage':
      return [
        ...upserts('purchases', [command.payload.purchase], atUpdate),
        ...deletes('purchaseShortages', [command.payload.shortageId], command.payload.deletedAt),
      ];
    case 'purchase.void-receipt':
      return [
        ...upserts('purchases', [command.payload.purchase], atUpdate),
        ...upserts(
          'purchaseReceipts',
          [command.payload.receipt],
          ({ voidedAt, createdAt }) => voidedAt ?? createdAt,
        ),
        ...upserts('procurementCargoItems', [command.payload.cargoItem], atUpdate),
        ...upserts('stockMovements', [command.payload.reversalMovement], atCreation),
      ];
    case 'procurement.correct':
      return [
        ...upserts('purchases', [command.payload.purchase], atUpdate),
        ...upserts('procurementCorrections', [command.payload.correction], atCreation),
        ...upserts('stockLots', [command.payload.lot], atCreation),
        ...upserts('stockMovements', command.payload.movements, atCreation),
      ];
    case 'supplierPayment.create':
      return upserts('supplierPayments', [command.payload.supplierPayment], atCreation);
    case 'supplierPayment.reverse':
      return upserts('supplierPayments', [command.payload.reversalPayment], atCreation);

    case 'customer.upsert':
      return upserts('customers', [command.payload.customer], atCommand);
    case 'customer.delete':
      return deletes('customers', [command.payload.customerId], command.createdAt);
    case 'customer.add-debt':
      return [
        ...upserts('sales', [command.payload.sale], atUpdate),
        ...buildPaymentAllocationChanges(command.payload.creditOffsetAllocations),
      ];
    case 'customer.correct-debt':
      return [
        ...saleVoidChanges(command.payload.voidRecords),
        ...upserts('sales', [command.payload.replacementSale], atUpdate),
        ...buildPaymentAllocationChanges(command.payload.creditOffsetAllocations),
      ];

    case 'transferDraft.upsert':
      return upserts('transferDrafts', [command.payload.draft], atUpdate);
    case 'transferDraft.delete':
      return deletes('transferDrafts', [command.payload.draftId], command.payload.deletedAt);
    case 'transferDraft.execute':
      return [
        ...upserts('transferDrafts', [command.payload.draft], atUpdate),
        ...upserts('stockMovements', command.payload.stockMovements, atCreation),
      ];
    case 'location.createContainer':
    case 'location.update':
    case 'location.setActive':
      return upserts('stockLocations', [command.payload.location], atCommand);
    case 'location.delete':
      return [
        ...deletes('warehouseMapLevels', command.payload.mapLevelIds, command.payload.deletedAt),
        ...deletes('stockLocations', [command.payload.locationId], command.payload.deletedAt),
      ];
    case 'warehouseMap.saveLevel':
      return upserts('warehouseMapLevels', [command.payload.level], atUpdate);
    case 'warehouseMap.deleteLevel':
      return deletes('warehouseMapLevels', [command.payload.levelId], command.payload.deletedAt);
    case 'inventory.receive':
      return [
        ...upserts('stockLots', [command.payload.lot], atCreation),
        ...upserts('stockMovements', [command.payload.movement], atCreation),
      ];
    case 'inventory.transfer':
      return upserts('stockMovements', command.payload.movements, atCreation);
    case 'inventory.adjust':
      return [
        ...upserts('stockLots', [command.payload.lot], atCreation),
        ...upserts('stockMovements', command.payload.movements, atCreation),
      ];

    case 'sale.finalize':
      return saleFinalizeChanges(command.payload);
    case 'sale.void':
      return saleVoidChanges(command.payload);
    case 'sale.replace':
      return [
        ...saleVoidChanges(command.payload.voidRecords),
        ...saleFinalizeChanges(command.payload.replacementRecords),
      ];
    case 'payment.settle':
      return [
        ...upserts('payments', [command.payload.payment], atCreation),
        ...buildPaymentAllocationChanges(command.payload.paymentAllocations),
        ...buildPaymentAllocationChanges(command.payload.creditOffsetAllocations),
      ];
    case 'payment.void-settlement':
      return [
        ...upserts('payments', command.payload.reversalPayments, atCreation),
        ...buildPaymentAllocationChanges(command.payload.reversalPaymentAllocations),
        ...buildPaymentAllocationChanges(command.payload.creditOffsetAllocations),
      ];
    case 'payment.credit-payout':
      return upserts('payments', [command.payload.payment], atCreation);
    case 'payment.void-credit-payout':
      return [
        ...upserts('payments', [command.payload.reversalPayment], atCreation),
        ...buildPaymentAllocationChanges(command.payload.creditOffsetAllocations),
      ];

    case 'expenseCategory.upsert':
      return upserts('expenseCategories', [command.payload.category], atUpdate);
    case 'expense.create':
      return upserts('expenses', [command.payload.expense], atCreation);
    case 'expense.delete':
      return deletes('expenses', [command.payload.expenseId], command.createdAt);
    case 'settings.update-seasons':
    case 'settings.update-tag-options':
      return upserts('appSettings', [command.payload.appSettings], atUpdate);

    // Carts stay on the device, and nobody records the corrections of old versions any more.
    case 'draft.upsert':
    case 'draft.delete':
    case 'sale.correct-customer':
    case 'sale.correct-line-variant':
    case 'sale.correct-lines':
      return [];
    default:
      // A newer version may have left a command here that this one does not know.
      command satisfies never;
      return [];
  }
}

function saleFinalizeChanges(payload: SaleFinalizePayload): ChangeRecord[] {
  return [
    ...upserts('sales', [payload.sale, payload.additionalDebtSale], atUpdate),
    ...upserts('saleLines', payload.saleLines, () => payload.sale.updatedAt),
    ...upserts('saleLineLotAllocations', payload.saleLineLotAllocations, atCreation),
    ...upserts('stockLots', payload.stockLots, atCreation),
    ...upserts('payments', [payload.payment], atCreation),
    ...buildPaymentAllocationChanges(payload.paymentAllocations),
    ...upserts('stockMovements', payload.stockMovements, atCreation),
    ...buildPaymentAllocationChanges(payload.creditOffsetAllocations),
  ];
}

function saleVoidChanges(payload: SaleVoidPayload): ChangeRecord[] {
  return [
    ...upserts('sales', [payload.originalSale, payload.reversalSale], atUpdate),
    ...upserts('saleLines', payload.reversalSaleLines, () => payload.reversalSale.updatedAt),
    ...upserts('payments', [payload.reversalPayment], atCreation),
    ...buildPaymentAllocationChanges(payload.reversalPaymentAllocations),
    ...upserts('stockMovements', payload.reversalStockMovements, atCreation),
    ...upserts('payments', payload.creditReleasePayments, atCreation),
    ...buildPaymentAllocationChanges(payload.creditReleasePaymentAllocations),
    ...buildPaymentAllocationChanges(payload.creditOffsetAllocations),
  ];
}

export function buildPaymentAllocationChanges(
  allocations: readonly PaymentAllocation[] | null | undefined,
): ChangeRecord[] {
  return upserts('paymentAllocations', allocations, atCreation);
}

export function buildUpsertChange(
  table: SyncedTable,
  recordId: string,
  payload: unknown,
  changedAt: number,
): ChangeRecord {
  return { version: 0, table, recordId, operation: 'upsert', payload, changedAt };
}

export function buildDeleteChange(table: SyncedTable, recordId: string, changedAt: number): ChangeRecord {
  return { version: 0, table, recordId, operation: 'delete', payload: null, changedAt };
}

/** Members that a command may leave out, and lists that older commands lack, give no change. */
function upserts<Row extends { id: string }>(
  table: SyncedTable,
  records: readonly (Row | null | undefined)[] | null | undefined,
  timeOf: (record: Row) => number,
): ChangeRecord[] {
  return (records ?? [])
    .filter((record) => record !== null && record !== undefined)
    .map((record) => buildUpsertChange(table, record.id, record, timeOf(record)));
}

function deletes(
  table: SyncedTable,
  recordIds: readonly string[] | undefined,
  changedAt: number,
): ChangeRecord[] {
  return (recordIds ?? []).map((recordId) => buildDeleteChange(table, recordId, changedAt));
}

function atUpdate(record: { updatedAt: number }): number {
  return record.updatedAt;
}

function atCreation(record: { createdAt: number }): number {
  return record.createdAt;
}
