// The books of all purchases by what belongs together, so that thousands of lines are gone through once.
import { byId, listsBy } from '../../../domain/collections';
import type {
  ProcurementCargoItem,
  Purchase,
  PurchaseLine,
  PurchaseReceipt,
  Supplier,
  SupplierCurrency,
} from '../../../domain/records/procurement';
import type { UiLocale } from '../../../domain/text/translate';
import { historyBy, type LineHistory, lineIdOf } from '../../rules/line-quantities';
import { type PurchaseLineStatus, purchaseLineStatus } from '../../rules/statuses';
import { supplierNameOf } from '../../ui/labels';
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

export interface NamedSupplier {
  record: Supplier | undefined;
  name: string;
  currency: SupplierCurrency;
}

export function indexBooks(records: ProcurementRecords, locale: UiLocale): BookIndex {
  const supplierById = byId(records.suppliers);
  const historyOf = historyBy(lineIdOf, {
    receipts: records.purchaseReceipts,
    shortages: records.purchaseShortages,
    corrections: records.procurementCorrections,
  });
  const statuses = new Map(
    records.purchaseLines.map((line) => [line.id, purchaseLineStatus({ line, ...historyOf(line.id) })]),
  );
  return {
    purchaseById: byId(records.purchases),
    lineById: byId(records.purchaseLines),
    linesOf: listsBy(records.purchaseLines, ({ purchaseId }) => purchaseId),
    historyOf,
    statusOf: (lineId) => statuses.get(lineId) ?? 'pending',
    cargoItemsOf: listsBy(records.procurementCargoItems, lineIdOf),
    receiptsFrom: listsBy(records.purchaseReceipts, ({ cargoItemId }) => cargoItemId),
    supplierOf: ({ supplierId }) => {
      const record = supplierById.get(supplierId);
      return { record, name: supplierNameOf(record, locale), currency: record?.currency ?? 'CNY' };
    },
  };
}
