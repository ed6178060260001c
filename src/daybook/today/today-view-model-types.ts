import type { ExpenseRow, SoldVariantRow } from '../../accounting/report/report-rows';
import type { SalesHistoryRow } from '../../accounting/report/sales-history-rows';
import type { DayKey } from '../../domain/format/days';
import type { CorrectionAudit } from './correction-audit';

/** The day of one store. Amounts are whole money, every label is a finished text. */
export interface TodayViewModel {
  dayKey: DayKey;
  /** False while nothing has happened yet, not even a debt written down. */
  isActive: boolean;
  soldTotal: number;
  salePaymentsCollectedToday: number;
  outstandingCreatedToday: number;
  returnCashRefundsToday: number;
  creditPayoutsToday: number;
  returnSalesCount: number;
  voidedSalesCount: number;
  /** Sales without returns. */
  finalizedSalesCount: number;
  totalSoldQuantityToday: number;
  allSoldVariantsToday: readonly SoldVariantRow[];
  possibleAnonymousDuplicateSalesCount: number;
  sales: readonly TodaySaleRow[];
  returns: readonly TodaySaleRow[];
  voidedSales: readonly TodaySaleRow[];
  /** Null on a seller's phone, which does not know what the goods have cost. */
  owner: TodayOwnerFigures | null;
}

export interface TodayOwnerFigures {
  settlementsCollectedToday: number;
  expensesTotal: number;
  moneyAfterExpenses: number;
  profitAfterExpenses: number;
  costOfGoods: number;
  settlementRows: readonly TodaySettlementRow[];
  expenseRows: readonly ExpenseRow[];
}

export interface TodaySaleRow extends SalesHistoryRow {
  customerId: string | null;
  isPendingSync: boolean;
  canVoid: boolean;
  canCorrect: boolean;
  hasKnownFinalizer: boolean;
  correctionLabel: string | null;
  correctionAudit: CorrectionAudit | null;
  /** How many sales look like this one, itself included; 0 when it is the only one. */
  possibleAnonymousDuplicateCount: number;
}

export interface TodaySettlementRow {
  paymentId: string;
  isPendingSync: boolean;
  customerId: string;
  customerName: string;
  amountLabel: string;
  methodLabel: string;
  timeLabel: string;
}
