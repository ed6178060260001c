import type { Purchase } from '../../../domain/records/procurement';
import { orderedTotal } from '../../rules/amounts';
import { sortPurchaseLinesByCreation, sortPurchasesNewestFirst } from '../../rules/purchase-lines';
import { searchTextOf } from '../../rules/search-query';
import { isOpenLineStatus, purchaseStatusOfLines } from '../../rules/statuses';
import type { BookIndex } from './book-index';
import type { PurchaseOverviewRow } from './procurement-overview';

const shownItemCount = 2;

export function purchaseOverviewRows(
  purchases: readonly Purchase[],
  books: BookIndex,
): PurchaseOverviewRow[] {
  return sortPurchasesNewestFirst(purchases).map((purchase) => purchaseRow(purchase, books));
}

function purchaseRow(purchase: Purchase, books: BookIndex): PurchaseOverviewRow {
  const supplier = books.supplierOf(purchase);
  const lines = sortPurchaseLinesByCreation(books.linesOf(purchase.id));
  const statuses = lines.map(({ id }) => books.statusOf(id));
  return {
    purchaseId: purchase.id,
    supplierId: purchase.supplierId,
    supplierName: supplier.name,
    items: lines.slice(0, shownItemCount).map((line) => ({
      id: line.id,
      label: [line.modelName, line.color, line.sizeRangeText].filter(Boolean).join(' · '),
      orderedQuantityPieces: line.orderedQuantityPieces,
    })),
    hiddenItemCount: Math.max(lines.length - shownItemCount, 0),
    orderedTotalLocal: orderedTotal(lines),
    currency: supplier.currency,
    searchText: searchTextOf([
      supplier.record?.name,
      purchase.orderedDayKey,
      purchase.note,
      ...lines.flatMap((line) => [line.modelName, line.category, line.color, line.sizeRangeText, line.note]),
    ]),
    orderedDayKey: purchase.orderedDayKey,
    mode: purchase.mode,
    status: purchaseStatusOfLines(statuses),
    lineCount: lines.length,
    receivedLineCount: statuses.filter((status) => !isOpenLineStatus(status)).length,
    note: purchase.note,
    archivedAt: purchase.archivedAt,
    archiveReason: purchase.archiveReason,
  };
}
