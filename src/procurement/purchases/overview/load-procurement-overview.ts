import { labelStoreLocations } from '../../../domain/records/locations';
import type { UiLocale } from '../../../domain/text/translate';
import { loadBlockedRecordIds } from '../../../store/blocked-records';
import { loadCurrentGoods } from '../../../store/current-goods';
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
} from '../../../store/table-readers';
import { mergesAmong } from '../../commands/catalogue-merges';
import { overviewRows } from './overview-rows';
import type { ProcurementOverview, ProcurementRecords } from './procurement-overview';

/** For a live query: it runs again with every change of what it reads. */
export async function loadProcurementOverview(locale: UiLocale): Promise<ProcurementOverview> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [
    suppliers,
    procurementCargoes,
    procurementCargoItems,
    purchases,
    purchaseLines,
    purchaseReceipts,
    allShortages,
    supplierPayments,
    procurementCorrections,
    stockLocations,
    stores,
    goods,
    blockedRecordIds,
  ] = await Promise.all([
    loadLocalSuppliers(pendingChanges),
    loadLocalProcurementCargoes(pendingChanges),
    loadLocalProcurementCargoItems(pendingChanges),
    loadLocalPurchases(pendingChanges),
    loadLocalPurchaseLines(pendingChanges),
    loadLocalPurchaseReceipts(pendingChanges),
    loadLocalPurchaseShortages(pendingChanges),
    loadLocalSupplierPayments(pendingChanges),
    loadLocalProcurementCorrections(pendingChanges),
    loadLocalStockLocations(pendingChanges),
    loadLocalStores(pendingChanges),
    loadCurrentGoods(pendingChanges),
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
    ...overviewRows(records, { blockedRecordIds, merges: mergesAmong(goods) }, locale),
  };
}
