import type { Customer } from '../../domain/records/customers';
import type { Expense } from '../../domain/records/expenses';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { Product, ProductVariant } from '../../domain/records/products';
import type { Sale, SaleLine } from '../../domain/records/sales';
import type { BusinessStaffProfile } from '../../domain/records/staff';
import type { PeriodTotals } from './report-days';
import type { ReportTextOptions } from './report-labels';
import type { ReportRange } from './report-periods';
import type {
  CollectedByMethodRow,
  DailySalesRow,
  ExpenseCategoryRow,
  ExpenseRow,
  SellerRow,
  SettlementCustomerRow,
  SoldVariantRow,
} from './report-rows';

/** What the lists of a report are called by. */
export interface ReportNames extends ReportTextOptions {
  products: readonly Product[];
  variants: readonly ProductVariant[];
  customers: readonly Customer[];
  staffProfiles?: readonly BusinessStaffProfile[];
}

/** Rows of one store or of several. They may reach beyond the period; what counts is chosen here. */
export interface ReportSummaryInput extends ReportNames {
  range: ReportRange;
  sales: readonly Sale[];
  saleLines: readonly SaleLine[];
  payments: readonly Payment[];
  paymentAllocations?: readonly PaymentAllocation[];
  expenses?: readonly Expense[];
  /** Settlements whose void cannot be proven from the given rows alone. */
  voidedSettlementPaymentIds?: Iterable<string>;
}

export interface ReportSummary extends PeriodTotals {
  range: ReportRange;
  /** Russian in either language of the interface. */
  rangeLabel: string;

  /** Sales minus returns. */
  soldTotal: number;
  /** What came in minus what was paid out. */
  collectedTotal: number;
  cashTotal: number;

  expensesTotal: number;
  expenseCategoryRows: ExpenseCategoryRow[];
  expenseRows: ExpenseRow[];

  /** Null until the goods are counted. */
  topSoldVariants: SoldVariantRow[] | null;
  settlementCustomerRows: SettlementCustomerRow[];
  collectedByMethodRows: CollectedByMethodRow[];
  dailySalesRows: DailySalesRow[];
  sellerRows: SellerRow[];
}
