// Reads what the stock and the debts of this moment are worked out from.
import { totalOutstanding } from '../../../accounting/ledger/customer-ledger';
import { loadOpenSales } from '../../../accounting/report/open-sales';
import {
  buildStockFigures,
  type StockFigures,
  type StockRows,
} from '../../../accounting/report/stock-figures';
import { sumByKey } from '../../../domain/collections';
import type { LocalPendingChange } from '../../../domain/commands/sync-records';
import { sumMoneyAmounts } from '../../../domain/format/money';
import type { UiLocale } from '../../../domain/text/translate';
import { isRemoteSyncEnabled } from '../../../platform/run-mode';
import { loadCurrentGoods, withGoodsOf } from '../../../store/figures/current-goods';
import { loadLotStocks } from '../../../store/figures/lot-stocks';
import { loadStockSums } from '../../../store/figures/stock-sums';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { loadLocalCustomerDebtProjections } from '../../../store/table-readers';
import { isInReportScope, type RecordScope } from '../scope/report-scope';

interface CurrentDebt {
  currentTotalOutstandingDebt: number;
  /** Null where only the whole is known. */
  outstandingDebtByStore: ReadonlyMap<string, number> | null;
}

/** What holds now, whatever the period. */
export interface StockSnapshot extends StockFigures, CurrentDebt {}

export interface StockSnapshotData {
  /** Of the whole business: goods in the warehouse belong to no single store. */
  stock: StockRows;
  debt: CurrentDebt;
}

export function buildStockSnapshot({ stock, debt }: StockSnapshotData, locale: UiLocale): StockSnapshot {
  return { ...buildStockFigures(stock, locale), ...debt };
}

export async function loadStockSnapshotData(scope: RecordScope): Promise<StockSnapshotData> {
  const pending = await loadOverlayPendingChanges();
  const [currentGoods, stockSums, lotStocks, debt] = await Promise.all([
    loadCurrentGoods(pending),
    loadStockSums(pending),
    loadLotStocks(pending),
    loadCurrentDebt(scope, pending),
  ]);
  const withoutLots = lotStocks.flatMap(({ variantId }) => variantId ?? []);
  const goods = await withGoodsOf(withoutLots, currentGoods, pending);
  return { stock: { ...goods, stockSums, lotStocks }, debt };
}

const debtTables: ReadonlySet<string> = new Set(['sales', 'payments', 'paymentAllocations']);

/** A sale that the server has not counted yet makes its own count of the debts too old. */
export function hasPendingSaleChanges(pendingChanges: readonly LocalPendingChange[]): boolean {
  return pendingChanges.some(({ table }) => debtTables.has(table));
}

async function loadCurrentDebt(
  scope: RecordScope,
  pending: readonly LocalPendingChange[],
): Promise<CurrentDebt> {
  if (isRemoteSyncEnabled() && scope.kind === 'all' && !hasPendingSaleChanges(pending)) {
    const projections = await loadLocalCustomerDebtProjections(pending);
    const debts = projections.map(({ outstandingBalance, creditBalance }) =>
      Math.max(outstandingBalance - creditBalance, 0),
    );
    return { currentTotalOutstandingDebt: sumMoneyAmounts(debts), outstandingDebtByStore: null };
  }
  const openSales = (await loadOpenSales(pending)).filter((sale) => isInReportScope(sale, scope));
  return {
    currentTotalOutstandingDebt: totalOutstanding(openSales),
    outstandingDebtByStore: sumByKey(
      openSales,
      ({ storeId }) => storeId ?? '',
      ({ outstandingAmount }) => outstandingAmount,
      'Store debt',
    ),
  };
}
