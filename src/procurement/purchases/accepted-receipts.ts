// Everything that was ever received, void or not, with where it came from and where it went.
import { byId } from '../../domain/collections';
import type { DayKey } from '../../domain/format/days';
import type { PurchaseLine, PurchaseReceipt, SupplierCurrency } from '../../domain/records/procurement';
import type { UiLocale } from '../../domain/text/translate';
import { compareReceiptOrder } from '../rules/line-quantities';
import { searchTextOf } from '../rules/search-query';
import { receiptSourceLabel, supplierNameOf } from '../ui/labels';
import type { ProcurementOverview } from './overview/procurement-overview';

export interface AcceptedReceiptRow {
  receipt: PurchaseReceipt;
  line: PurchaseLine;
  purchaseId: string;
  supplierName: string;
  supplierCurrency: SupplierCurrency;
  orderedDayKey: DayKey;
  sourceLabel: string;
  locationLabel: string | null;
  searchText: string;
}

/** Those whose line and purchase are known. */
export function tracedReceipts({ purchases, purchaseLines, purchaseReceipts }: ProcurementOverview) {
  const purchaseById = byId(purchases);
  const lineById = byId(purchaseLines);
  return purchaseReceipts.flatMap((receipt) => {
    const line = lineById.get(receipt.purchaseLineId);
    const purchase = purchaseById.get(receipt.purchaseId) ?? purchaseById.get(line?.purchaseId ?? '');
    return line && purchase ? [{ receipt, line, purchase }] : [];
  });
}

/** The newest first. */
export function acceptedReceiptRows(overview: ProcurementOverview, locale: UiLocale): AcceptedReceiptRow[] {
  const suppliers = byId(overview.suppliers);
  const locations = byId(overview.stockLocations);
  const cargoes = byId(overview.procurementCargoes);
  const cargoOfItem = new Map(
    overview.procurementCargoItems.map(({ id, cargoId }) => [id, cargoes.get(cargoId)]),
  );
  return tracedReceipts(overview)
    .map(({ receipt, line, purchase }) => {
      const supplier = suppliers.get(purchase.supplierId);
      const supplierName = supplierNameOf(supplier, locale);
      const sourceLabel = receiptSourceLabel(receipt, cargoOfItem.get(receipt.cargoItemId ?? ''), locale);
      return {
        receipt,
        line,
        purchaseId: purchase.id,
        supplierName,
        supplierCurrency: supplier?.currency ?? 'CNY',
        orderedDayKey: purchase.orderedDayKey,
        sourceLabel,
        locationLabel: locations.get(receipt.locationId ?? '')?.label ?? null,
        searchText: searchTextOf([
          line.modelName,
          line.category,
          line.color,
          line.sizeRangeText,
          supplierName,
          sourceLabel,
          receipt.receivedDayKey,
          receipt.note,
        ]),
      };
    })
    .sort((a, b) => compareReceiptOrder(b.receipt, a.receipt));
}
