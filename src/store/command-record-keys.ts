import type { ProductSavePayload } from '../domain/commands/catalog-payloads';
import type { SaleFinalizePayload } from '../domain/commands/sale-payloads';
import type { SyncCommand, SyncedTable } from '../domain/commands/wire';
import type { PaymentAllocation } from '../domain/records/payments';
import type { StockLot, StockMovement } from '../domain/records/stock';
import type { TransferDraft } from '../domain/records/transfer-drafts';

// The push keeps a command back while an earlier one is unsettled that creates what it needs.

export type RecordKey = { table: SyncedTable; recordId: string };

export function collectCreatedRecordKeys(command: SyncCommand): RecordKey[] {
  switch (command.type) {
    case 'customer.upsert':
      return isCreation(command) ? keys('customers', [command.payload.customer.id]) : [];
    case 'customer.add-debt':
      return keys('sales', [command.payload.sale.id]);
    case 'customer.correct-debt':
      return keys('sales', [command.payload.replacementSale.id]);
    case 'sale.finalize':
      return collectFinalizeCreatedKeys(command.payload);
    case 'sale.replace':
      return collectFinalizeCreatedKeys(command.payload.replacementRecords);
    case 'payment.settle':
    case 'payment.credit-payout':
      return keys('payments', [command.payload.payment.id]);
    case 'payment.void-credit-payout':
      return keys('payments', [command.payload.reversalPayment.id]);
    case 'product.save':
      return collectProductSaveCreatedKeys(command.payload, isCreation(command));
    case 'product.save-with-initial-stock':
      return [
        ...collectProductSaveCreatedKeys(command.payload, isCreation(command)),
        ...collectLotRecordKeys(command.payload.initialStock.map(({ lot }) => lot)),
      ];
    case 'location.createContainer':
      return keys('stockLocations', [command.payload.location.id]);
    case 'inventory.receive':
    case 'inventory.adjust':
    case 'procurement.correct':
      return collectLotRecordKeys([command.payload.lot]);
    case 'supplier.upsert':
      // Purchases and payments name the version of the supplier that they were made for.
      return keys('suppliers', [command.payload.supplier.id]);
    case 'purchase.save':
      return keys(
        'purchaseLines',
        command.payload.lines
          .map(({ id }) => id)
          .filter((id) => !(id in (command.payload.baseLineUpdatedAts ?? {}))),
      );
    case 'purchase.receive':
      return [
        ...keys('products', command.payload.productBaseUpdatedAt ? [] : [command.payload.product?.id]),
        ...keys('productVariants', command.payload.variantBaseUpdatedAt ? [] : [command.payload.variant?.id]),
        ...collectLotRecordKeys([command.payload.lot]),
      ];
    case 'supplierPayment.create':
      return keys('supplierPayments', [command.payload.supplierPayment.id]);
    default:
      return [];
  }
}

/** What a command reads or changes besides the rows that it creates. */
export function collectTouchedRecordKeys(command: SyncCommand): RecordKey[] {
  switch (command.type) {
    case 'customer.add-debt':
      return collectCustomerRecordKeys(command.payload.sale.customerId);
    case 'sale.finalize':
      return collectFinalizeTouchedKeys(command.payload);
    case 'sale.replace':
      return collectFinalizeTouchedKeys(command.payload.replacementRecords);
    case 'payment.settle':
      return [
        ...collectCustomerRecordKeys(command.payload.payment.customerId),
        ...collectAllocationRecordKeys(command.payload.paymentAllocations),
      ];
    case 'payment.void-settlement':
    case 'payment.void-credit-payout':
      return keys('payments', [command.payload.paymentId]);
    case 'payment.credit-payout':
      return collectCustomerRecordKeys(command.payload.payment.customerId);
    case 'inventory.receive':
      return collectMovementRecordKeys([command.payload.movement]);
    case 'inventory.adjust':
    case 'inventory.transfer':
    case 'procurement.correct':
      return collectMovementRecordKeys(command.payload.movements);
    case 'transferDraft.upsert':
      return collectTransferRecordKeys(command.payload.draft);
    case 'transferDraft.execute':
      return [
        ...collectTransferRecordKeys(command.payload.draft),
        ...collectMovementRecordKeys(command.payload.stockMovements),
      ];
    case 'warehouseMap.saveLevel': {
      const { locationId, cells } = command.payload.level;
      return [
        ...keys('stockLocations', [locationId]),
        ...keys(
          'productVariants',
          cells.flatMap(({ variantIds }) => variantIds),
        ),
      ];
    }
    case 'purchase.save':
      return [
        ...keys('suppliers', [command.payload.purchase.supplierId]),
        ...keys(
          'products',
          command.payload.lines.map(({ linkedProductId }) => linkedProductId),
        ),
      ];
    case 'cargo.save':
      return keys(
        'purchaseLines',
        command.payload.items.map(({ purchaseLineId }) => purchaseLineId),
      );
    case 'purchase.receive':
      return collectMovementRecordKeys(command.payload.movement ? [command.payload.movement] : []);
    case 'supplierPayment.create':
      return keys('suppliers', [command.payload.supplierPayment.supplierId]);
    case 'supplierPayment.reverse':
      return keys('supplierPayments', [command.payload.reversalPayment.originalPaymentId]);
    default:
      return [];
  }
}

/** A record that the server already has comes with the time of the version that was changed. */
function isCreation(command: SyncCommand): boolean {
  return command.baseUpdatedAt === null || command.baseUpdatedAt === undefined;
}

function collectFinalizeCreatedKeys(payload: SaleFinalizePayload): RecordKey[] {
  return [
    ...keys('sales', [payload.sale.id, payload.additionalDebtSale?.id]),
    ...keys('payments', [payload.payment?.id]),
    ...collectLotRecordKeys(payload.stockLots),
  ];
}

function collectProductSaveCreatedKeys(
  payload: Pick<ProductSavePayload, 'product' | 'variants' | 'baseVariantUpdatedAts'>,
  isNewProduct: boolean,
): RecordKey[] {
  const knownVariantIds = new Set(Object.keys(payload.baseVariantUpdatedAts ?? {}));
  const variantIds = payload.variants.map(({ id }) => id);
  return [
    ...keys('products', isNewProduct ? [payload.product.id] : []),
    ...keys(
      'productVariants',
      variantIds.filter((id) => !knownVariantIds.has(id)),
    ),
  ];
}

function collectFinalizeTouchedKeys(payload: SaleFinalizePayload): RecordKey[] {
  return [
    ...collectCustomerRecordKeys(payload.sale.customerId),
    ...collectAllocationRecordKeys(payload.paymentAllocations),
    ...collectMovementRecordKeys(payload.stockMovements),
  ];
}

function collectCustomerRecordKeys(customerId: string | null | undefined): RecordKey[] {
  return keys('customers', [customerId]);
}

function collectAllocationRecordKeys(allocations: readonly PaymentAllocation[]): RecordKey[] {
  return allocations.flatMap(({ saleId, paymentId }) => [
    ...keys('sales', [saleId]),
    ...keys('payments', [paymentId]),
  ]);
}

function collectMovementRecordKeys(movements: readonly StockMovement[]): RecordKey[] {
  return movements.flatMap(({ variantId, locationId, lotId }) => [
    ...keys('productVariants', [variantId]),
    ...keys('stockLocations', [locationId]),
    ...keys('stockLots', [lotId]),
  ]);
}

function collectTransferRecordKeys({ lines }: TransferDraft): RecordKey[] {
  return lines.flatMap(({ variantId, fromLocationId, toLocationId }) => [
    ...keys('productVariants', [variantId]),
    ...keys('stockLocations', [fromLocationId, toLocationId]),
  ]);
}

function collectLotRecordKeys(lots: readonly (StockLot | null | undefined)[]): RecordKey[] {
  return keys(
    'stockLots',
    lots.map((lot) => lot?.id),
  );
}

function keys(table: SyncedTable, recordIds: readonly (string | null | undefined)[]): RecordKey[] {
  return recordIds.filter((id) => typeof id === 'string').map((recordId) => ({ table, recordId }));
}
