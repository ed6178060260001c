// Everything that the purchases screen lists, derived from the books.
import { sumByKey } from '../../../domain/collections';
import { compareLocalizedLabels } from '../../../domain/format/collation';
import type { UiLocale } from '../../../domain/text/translate';
import { supplierLedgersBySupplier } from '../../ledger/supplier-ledger';
import { sumLedgerAmounts } from '../../rules/amounts';
import { isArchivedPurchase } from '../../rules/statuses';
import { indexBooks } from './book-index';
import type {
  ProcurementOverview,
  ProcurementRecords,
  PurchaseOverviewRow,
  SupplierOverviewRow,
} from './procurement-overview';
import { purchaseOverviewRows } from './purchase-rows';
import { cargoOverviewRows, type Obstacles, transitLineRows } from './transit-rows';

export function overviewRows(
  records: ProcurementRecords,
  obstacles: Obstacles,
  locale: UiLocale,
): Pick<
  ProcurementOverview,
  | 'purchaseRows'
  | 'transitLineRows'
  | 'unassignedTransitLineRows'
  | 'cargoRows'
  | 'supplierRows'
  | 'debtTotals'
> {
  const books = indexBooks(records, locale);
  const purchaseRows = purchaseOverviewRows(records.purchases, books);
  const transitRows = transitLineRows({ records, books, obstacles, locale });
  const supplierRows = supplierOverviewRows(records, purchaseRows, locale);
  return {
    purchaseRows,
    transitLineRows: transitRows,
    unassignedTransitLineRows: transitRows.filter((row) => row.unassignedQuantityPieces > 0),
    cargoRows: cargoOverviewRows({ records, books, obstacles, locale }),
    supplierRows,
    debtTotals: debtTotals(supplierRows),
  };
}

function supplierOverviewRows(
  records: ProcurementRecords,
  purchaseRows: readonly PurchaseOverviewRow[],
  locale: UiLocale,
): SupplierOverviewRow[] {
  const activeSuppliers = records.suppliers.filter(({ isActive }) => isActive);
  const ledgers = supplierLedgersBySupplier({
    suppliers: activeSuppliers,
    purchases: records.purchases,
    lines: records.purchaseLines,
    receipts: records.purchaseReceipts,
    shortages: records.purchaseShortages,
    corrections: records.procurementCorrections,
    payments: records.supplierPayments,
  });
  const openPurchases = purchaseRows.filter((row) => !isArchivedPurchase(row) && row.status !== 'closed');
  return activeSuppliers
    .map(({ id, name, currency, region }) => ({
      supplierId: id,
      supplierName: name,
      currency,
      region,
      balanceLocal: sumLedgerAmounts(ledgers.get(id) ?? []),
      openPurchaseCount: openPurchases.filter(({ supplierId }) => supplierId === id).length,
    }))
    .sort(
      (a, b) =>
        b.balanceLocal - a.balanceLocal ||
        compareLocalizedLabels({
          left: a.supplierName,
          right: b.supplierName,
          leftStableKey: a.supplierId,
          rightStableKey: b.supplierId,
          locale,
        }),
    );
}

function debtTotals(suppliers: readonly SupplierOverviewRow[]): ProcurementOverview['debtTotals'] {
  const totals = sumByKey(
    suppliers.filter(({ balanceLocal }) => balanceLocal > 0),
    ({ currency }) => currency,
    ({ balanceLocal }) => balanceLocal,
    'Supplier debt total',
  );
  return [...totals].map(([currency, amount]) => ({ currency, amount })).sort((a, b) => b.amount - a.amount);
}
