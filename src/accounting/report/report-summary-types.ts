import type { Customer } from '../../domain/records/customers';
import type { Expense } from '../../domain/records/expenses';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { Product, ProductVariant } from '../../domain/records/products';
import type { Sale, SaleLine } from '../../domain/records/sales';
import type { BusinessStaffProfile } from '../../domain/records/staff';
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

/** Rows of one store or of several. They may reach beyond the period; what counts is chosen here. */
export interface ReportSummaryInput extends ReportTextOptions {
  range: ReportRange;
  products: readonly Product[];
  variants: readonly ProductVariant[];
  sales: readonly Sale[];
  saleLines: readonly SaleLine[];
  payments: readonly Payment[];
  paymentAllocations?: readonly PaymentAllocation[];
  customers: readonly Customer[];
  expenses?: readonly Expense[];
  staffProfiles?: readonly BusinessStaffProfile[];
  /** Settlements whose void cannot be proven from the given rows alone. */
  voidedSettlementPaymentIds?: Iterable<string>;
}

/** Money in whole units. A debt entry is no sale: only `outstandingCreatedTotal` knows it. */
export interface ReportSummary {
  range: ReportRange;
  /** Russian in either language of the interface. */
  rangeLabel: string;

  /** Sales minus returns. */
  soldTotal: number;
  grossSalesTotal: number;
  returnSalesTotal: number;
  finalizedSalesCount: number;
  returnSalesCount: number;
  /** Voids count on the day of the sale that they cancel. */
  voidedSalesCount: number;
  voidedSalesTotal: number;
  /** How many rows the sales history of the period has. */
  salesRowCount: number;
  costOfGoodsSoldTotal: number;
  /** Before expenses. */
  profitTotal: number;

  /** What came in minus what was paid out; the four totals below are its parts. */
  collectedTotal: number;
  salePaymentsCollectedTotal: number;
  settlementsCollectedTotal: number;
  returnCashRefundsTotal: number;
  creditPayoutsTotal: number;
  cashTotal: number;

  /** What the period's sales and debt entries left unpaid when they were written. */
  outstandingCreatedTotal: number;
  salesOutstandingCreatedTotal: number;

  expensesTotal: number;
  expenseCategoryRows: ExpenseCategoryRow[];
  expenseRows: ExpenseRow[];

  /** Pieces sold minus pieces returned. */
  totalSoldQuantity: number;
  topSoldVariants: SoldVariantRow[];
  settlementCustomerRows: SettlementCustomerRow[];
  collectedByMethodRows: CollectedByMethodRow[];
  dailySalesRows: DailySalesRow[];
  sellerRows: SellerRow[];
}
