import type { SyncedTable } from '../../src/domain/commands/change-records';
import type { SyncCommand } from '../../src/domain/commands/wire';
import { projectCommandChanges } from '../../src/store/implied-changes';
import { type Business, rowsOf } from './business';

/** Somebody else has changed or deleted a record that this change was based on. */
export function isOutdated(business: Business, command: SyncCommand): boolean {
  return seenRecords(command).some(({ table, id, seenAt }) => {
    const stored = rowsOf(business, table).get(id) as { updatedAt?: number } | undefined;
    return seenAt && stored?.updatedAt !== seenAt;
  });
}

interface SeenRecord {
  table: SyncedTable;
  id: string;
  /** When the record had last been changed, as the phone knew it; missing for a new one. */
  seenAt: number | null | undefined;
}

function seenRecords(command: SyncCommand): SeenRecord[] {
  const { type, payload, baseUpdatedAt } = command;
  const allOf = (table: SyncedTable, times: Record<string, number>) =>
    Object.entries(times).map(([id, seenAt]) => ({ table, id, seenAt }));
  const oneOf = (table: SyncedTable, row: { id: string } | null, seenAt: SeenRecord['seenAt']) =>
    row ? [{ table, id: row.id, seenAt }] : [];

  switch (type) {
    case 'product.save':
    case 'product.save-with-initial-stock':
      return [
        ...oneOf('products', payload.product, baseUpdatedAt),
        ...allOf('productVariants', payload.baseVariantUpdatedAts),
      ];
    case 'product.merge':
      return [
        ...oneOf('products', payload.sourceProduct ?? null, payload.sourceBaseUpdatedAt),
        ...oneOf('productVariants', payload.sourceVariant ?? null, payload.sourceVariantBaseUpdatedAt),
        ...oneOf('products', payload.targetProduct, payload.targetBaseUpdatedAt),
        ...oneOf('productVariants', payload.targetVariant, payload.targetVariantBaseUpdatedAt),
      ];
    case 'cargo.save':
      return [
        ...oneOf('procurementCargoes', payload.cargo, baseUpdatedAt),
        ...allOf('procurementCargoItems', payload.baseItemUpdatedAts),
      ];
    case 'purchase.save':
      return [
        ...oneOf('purchases', payload.purchase, baseUpdatedAt),
        { table: 'suppliers', id: payload.purchase.supplierId, seenAt: payload.supplierBaseUpdatedAt },
        ...allOf('purchaseLines', payload.baseLineUpdatedAts),
      ];
    case 'purchase.receive':
      return [
        ...oneOf('purchases', payload.purchase, baseUpdatedAt),
        ...oneOf('products', payload.product, payload.productBaseUpdatedAt),
        ...oneOf('productVariants', payload.variant, payload.variantBaseUpdatedAt),
      ];
    case 'purchase.delete':
      return [{ table: 'purchases', id: payload.purchaseId, seenAt: baseUpdatedAt }];
    case 'purchase.archive':
    case 'purchase.archive-duplicate':
    case 'purchase.record-shortage':
    case 'purchase.delete-shortage':
    case 'purchase.void-receipt':
    case 'purchase.set-estimated-arrival':
    case 'procurement.correct':
      return oneOf('purchases', payload.purchase, baseUpdatedAt);
  }
  const [first] = /\.(upsert|setActive|update|saveLevel)$/.test(type) ? projectCommandChanges(command) : [];
  return first ? [{ table: first.table, id: first.recordId, seenAt: baseUpdatedAt }] : [];
}
