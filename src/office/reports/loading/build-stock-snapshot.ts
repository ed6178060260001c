import { computeSaleBalances, totalOutstanding } from '../../../accounting/ledger/customer-ledger';
import type { ReportRange } from '../../../accounting/report/report-periods';
import {
  buildMovementFigures,
  buildStockFigures,
  type MovementFigures,
  type StockFigures,
} from '../../../accounting/report/stock-figures';
import { sumByKey } from '../../../domain/collections';
import type { UiLocale } from '../../../domain/text/translate';
import { isInReportScope, type RecordScope } from '../scope/report-scope';
import type { StockSnapshotData } from './load-stock-snapshot';

/** What holds now, whatever the period. */
export interface CurrentFigures extends StockFigures {
  currentTotalOutstandingDebt: number;
  /** Null where only the whole is known. */
  outstandingDebtByStore: ReadonlyMap<string, number> | null;
}

export interface StockSnapshot extends CurrentFigures, MovementFigures {}

export function buildCurrentFigures(data: StockSnapshotData, locale: UiLocale): CurrentFigures {
  return { ...buildStockFigures({ ...data, locale }), ...currentDebt(data) };
}

function currentDebt(data: StockSnapshotData) {
  const { currentDebtTotalOverride: known } = data;
  if (known !== undefined) return { currentTotalOutstandingDebt: known, outstandingDebtByStore: null };
  const balances = computeSaleBalances({
    sales: data.debtSales,
    payments: data.debtPayments,
    paymentAllocations: data.debtPaymentAllocations,
  });
  return {
    currentTotalOutstandingDebt: totalOutstanding(balances),
    outstandingDebtByStore: sumByKey(
      balances,
      ({ storeId }) => storeId ?? '',
      ({ outstandingAmount }) => outstandingAmount,
      'Store debt',
    ),
  };
}

/** The movements alone are those of the period, and of the report's stores. */
export function buildScopedMovementFigures(
  data: StockSnapshotData,
  { range, scope }: { range: ReportRange; scope: RecordScope },
  locale: UiLocale,
): MovementFigures {
  const stockMovements = data.stockMovements.filter((movement) => isInReportScope(movement, scope));
  return buildMovementFigures({ ...data, stockMovements, range, locale });
}
