import { labelStoreLocations } from '../../../domain/records/locations';
import type { UiLocale } from '../../../domain/text/translate';
import { whileSameRows } from '../../../domain/while-same-rows';
import { loadBlockingMutations, recordIdsIn } from '../../../store/blocked-records';
import { loadCurrentGoods } from '../../../store/figures/current-goods';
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
import { awaitsEdit } from '../../../sync/queue/mutations';
import { mergesAmong } from '../../commands/catalogue-merges';
import { overviewRows } from './overview-rows';
import type { ProcurementOverview, ProcurementRecords } from './procurement-overview';
import type { Obstacles } from './transit-rows';

const listRows = whileSameRows(
  ({ records, obstacles, locale }: { records: ProcurementRecords; obstacles: Obstacles; locale: UiLocale }) =>
    overviewRows(records, obstacles, locale),
);

/** For a live query: it runs again with every change of what it reads. */
export async function loadProcurementOverview(locale: UiLocale): Promise<ProcurementOverview> {
  // Read together: what is given up in between must not show beside what was booked over it.
  const [blocking, pendingChanges] = await Promise.all([
    loadBlockingMutations(),
    loadOverlayPendingChanges(),
  ]);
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
  const obstacles: Obstacles = {
    blockedRecordIds: recordIdsIn(blocking),
    idsBlockedForEdits: recordIdsIn(blocking.filter(({ mutation }) => !awaitsEdit(mutation))),
    merges: mergesAmong(goods),
  };
  return {
    ...records,
    stockLocations: labelStoreLocations(stockLocations, stores),
    ...listRows({ records, obstacles, locale }),
  };
}
