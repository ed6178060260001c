// The books of all purchases by what belongs together, so that thousands of lines are gone through once.
import { byId, groupBy } from '../../../domain/collections';
import type {
  ProcurementCargoItem,
  Purchase,
  PurchaseLine,
  PurchaseReceipt,
  Supplier,
  SupplierCurrency,
} from '../../../domain/records/procurement';
import type { UiLocale } from '../../../domain/text/translate';
import { lineIdOf } from '../../ledger/supplier-ledger';
import type { LineHistory } from '../../rules/line-quantities';
import { type PurchaseLineStatus, purchaseLineStatus } from '../../rules/statuses';
import { translateProcurementText } from '../../ui/procurement-texts';
import type { ProcurementRecords } from './procurement-overview';

export interface BookIndex {
  purchaseById: ReadonlyMap<string, Purchase>;
  lineById: ReadonlyMap<string, PurchaseLine>;
  linesOf: (purchaseId: string) => readonly PurchaseLine[];
  historyOf: (lineId: string) => Required<LineHistory>;
  statusOf: (lineId: string) => PurchaseLineStatus;
  cargoItemsOf: (lineId: string) => readonly ProcurementCargoItem[];
  receiptsFrom: (cargoItemId: string) => readonly PurchaseReceipt[];
  supplierOf: (purchase: Purchase) => NamedSupplier;
}

/** A purchase may outlive its supplier. */
export interface NamedSupplier {
  record: Supplier | undefined;
  name: string;
  currency: SupplierCurrency;
}

export function indexBooks(records: ProcurementRecords, locale: UiLocale): BookIndex {
  const supplierById = byId(records.suppliers);
  const unknownName = translateProcurementText(locale, 'mobileProcurement.fallback.unknownSupplier');
  const linesOf = listsBy(records.purchaseLines, ({ purchaseId }) => purchaseId);
  const receiptsOf = listsBy(records.purchaseReceipts, lineIdOf);
  const shortagesOf = listsBy(records.purchaseShortages, lineIdOf);
  const correctionsOf = listsBy(records.procurementCorrections, lineIdOf);
  const historyOf = (lineId: string) => ({
    receipts: receiptsOf(lineId),
    shortages: shortagesOf(lineId),
    corrections: correctionsOf(lineId),
  });
  const statuses = new Map(
    records.purchaseLines.map((line) => [line.id, purchaseLineStatus({ line, ...historyOf(line.id) })]),
  );
  return {
    purchaseById: byId(records.purchases),
    lineById: byId(records.purchaseLines),
    linesOf,
    historyOf,
    statusOf: (lineId) => statuses.get(lineId) ?? 'pending',
    cargoItemsOf: listsBy(records.procurementCargoItems, lineIdOf),
    receiptsFrom: listsBy(records.purchaseReceipts, ({ cargoItemId }) => cargoItemId),
    supplierOf: ({ supplierId }) => {
      const record = supplierById.get(supplierId);
      return { record, name: record?.name ?? unknownName, currency: record?.currency ?? 'CNY' };
    },
  };
}

function listsBy<Row>(rows: readonly Row[], keyOf: (row: Row) => string | null) {
  const groups = groupBy(rows, keyOf);
  return (key: string): readonly Row[] => groups.get(key) ?? [];
}
