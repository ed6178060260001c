import type { UiLocale } from '../../../domain/text/translate';
import { labelStoreLocations } from '../../../inventory/store-locations';
import { loadBlockedRecordIds } from '../../../store/blocked-records';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { isNotVoided } from '../../../store/record-lists';
import {
  loadLocalProcurementCargoes,
  loadLocalProcurementCargoItems,
  loadLocalProcurementCorrections,
  loadLocalPurchaseLines,
  loadLocalPurchaseReceipts,
  loadLocalPurchaseShortages,
  loadLocalPurchases,
  loadLocalStockLocations,
  loadLocalStores,
  loadLocalSupplierPayments,
  loadLocalSuppliers,
  loadRecordsWhere,
} from '../../../store/table-readers';
import { overviewRows } from './overview-rows';
import type { ProcurementOverview, ProcurementRecords } from './procurement-overview';

type PendingChanges = Awaited<ReturnType<typeof loadOverlayPendingChanges>>;

/** For a live query: it runs again with every change of what it reads. */
export async function loadProcurementOverview(locale: UiLocale): Promise<ProcurementOverview> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [
    suppliers,
    procurementCargoes,
    procurementCargoItems,
    purchases,
    { purchaseLines, ...mergedLinks },
    purchaseReceipts,
    allShortages,
    supplierPayments,
    procurementCorrections,
    stockLocations,
    stores,
    blockedRecordIds,
  ] = await Promise.all([
    loadLocalSuppliers(pendingChanges),
    loadLocalProcurementCargoes(pendingChanges),
    loadLocalProcurementCargoItems(pendingChanges),
    loadLocalPurchases(pendingChanges),
    loadLinesWithMergedLinks(pendingChanges),
    loadLocalPurchaseReceipts(pendingChanges),
    loadLocalPurchaseShortages(pendingChanges),
    loadLocalSupplierPayments(pendingChanges),
    loadLocalProcurementCorrections(pendingChanges),
    loadLocalStockLocations(pendingChanges),
    loadLocalStores(pendingChanges),
    loadBlockedRecordIds(),
  ]);
  const records: ProcurementRecords = {
    suppliers,
    procurementCargoes,
    procurementCargoItems,
    purchases,
    purchaseLines,
    purchaseReceipts,
    purchaseShortages: allShortages.filter(isNotVoided),
    supplierPayments,
    procurementCorrections,
  };
  return {
    ...records,
    stockLocations: labelStoreLocations(stockLocations, stores),
    ...overviewRows(records, { blockedRecordIds, ...mergedLinks }, locale),
  };
}

/** Which of their products and variants have become part of another. */
async function loadLinesWithMergedLinks(pendingChanges: PendingChanges) {
  const purchaseLines = await loadLocalPurchaseLines(pendingChanges);
  const productIds = purchaseLines.map((line) => line.linkedProductId);
  const variantIds = purchaseLines.map((line) => line.linkedVariantId);
  const [products, variants] = await Promise.all([
    loadRecordsWhere('products', 'id', productIds, pendingChanges),
    loadRecordsWhere('productVariants', 'id', variantIds, pendingChanges),
  ]);
  return {
    purchaseLines,
    mergedProductIds: new Set(products.filter((row) => row.mergedIntoProductId).map(({ id }) => id)),
    mergedVariantIds: new Set(variants.filter((row) => row.mergedIntoVariantId).map(({ id }) => id)),
  };
}
