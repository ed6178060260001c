import type { LocalPendingChange } from '../../../domain/commands/sync-records';
import { labelStoreLocations } from '../../../domain/records/locations';
import {
  findBlockingMutationsForRecords,
  loadBlockingMutations,
  type MutationRecordIds,
} from '../../../store/blocked-records';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { loadLocalStores, loadRecordsWhere } from '../../../store/table-readers';
import type { DisplayedMutation } from '../../../sync/status/mutation-card';
import { loadNamedRecords } from '../../../sync/status/named-records';
import { loadMerges } from '../../commands/catalogue-merges';
import { loadPurchaseBundle, type PurchaseBundle } from '../../commands/purchase-bundle';
import { type PurchaseDetailView, purchaseDetailView } from './purchase-detail';

/** Null when there is no such purchase. */
export async function loadPurchaseDetail(purchaseId: string): Promise<PurchaseDetailView | null> {
  // Read together: what is given up in between must not show beside what was booked over it.
  const [blocking, pendingChanges] = await Promise.all([
    loadBlockingMutations(),
    loadOverlayPendingChanges(),
  ]);
  const bundle = await loadPurchaseBundle(purchaseId, pendingChanges);
  if (!bundle) return null;
  const { purchase, lines, cargoItems } = bundle;
  const [suppliers, payments, cargoes, merges, locationLabels, blockingMutations] = await Promise.all([
    loadRecordsWhere('suppliers', 'id', [purchase.supplierId], pendingChanges),
    loadRecordsWhere('supplierPayments', 'supplierId', [purchase.supplierId], pendingChanges),
    loadRecordsWhere(
      'procurementCargoes',
      'id',
      cargoItems.map(({ cargoId }) => cargoId),
      pendingChanges,
    ),
    loadMerges(lines, pendingChanges),
    loadLocationLabels(bundle, pendingChanges),
    loadRefusedChanges([purchaseId, ...[...lines, ...cargoItems].map(({ id }) => id)], blocking),
  ]);
  return purchaseDetailView({
    bundle,
    supplier: suppliers[0] ?? null,
    payments,
    cargoes,
    merges,
    locationLabels,
    blockingMutations,
  });
}

async function loadRefusedChanges(
  recordIds: readonly string[],
  blocking: readonly MutationRecordIds[],
): Promise<DisplayedMutation[]> {
  const refused = await findBlockingMutationsForRecords(recordIds, blocking);
  const recordOf = await loadNamedRecords(refused);
  return refused.map((mutation) => ({ ...mutation, recordOf }));
}

/** Where the goods went, a store's own place by the name of the store. */
async function loadLocationLabels(
  { receipts }: PurchaseBundle,
  pendingChanges: readonly LocalPendingChange[],
): Promise<ReadonlyMap<string, string>> {
  const [locations, stores] = await Promise.all([
    loadRecordsWhere(
      'stockLocations',
      'id',
      receipts.map(({ locationId }) => locationId),
      pendingChanges,
    ),
    loadLocalStores(pendingChanges),
  ]);
  return new Map(labelStoreLocations(locations, stores).map(({ id, label }) => [id, label]));
}
