// The lists of a report. Every label is a finished text in the language of the call.
import type { DayKey } from '../../domain/format/days';
import type { PaymentMethod } from '../../domain/records/payments';
import type { AdjustmentReason, MovementType } from '../../domain/records/stock';

export interface SoldVariantRow {
  variantId: string;
  /** Empty when the variant is not on this device. */
  productId: string;
  productLabel: string;
  variantLabel: string;
  quantity: number;
  quantityLabel: string;
  totalAmount: number;
  totalLabel: string;
}

export interface MovementSummaryRow {
  movementType: MovementType;
  movementLabel: string;
  count: number;
  countLabel: string;
  netQuantityDelta: number;
  quantityLabel: string;
}

export interface RecentMovementRow {
  id: string;
  variantId: string;
  productLabel: string;
  variantLabel: string;
  movementType: MovementType;
  quantityDelta: number;
  countedOnHand: number | null;
  adjustmentReason: AdjustmentReason | null;
  note: string | null;
  dayKey: DayKey;
  createdAt: number;
  movementLabel: string;
  deltaLabel: string;
  detailLabel: string;
  timeLabel: string;
}

export interface ExpenseRow {
  id: string;
  categoryKey: string;
  categoryLabel: string;
  note: string | null;
  amountLabel: string;
  dayLabel: string;
  timeLabel: string;
}

export interface ExpenseCategoryRow {
  categoryKey: string;
  categoryLabel: string;
  expenseCount: number;
  expenseCountLabel: string;
  amountTotal: number;
  amountLabel: string;
}

export interface SettlementPaymentRow {
  paymentId: string;
  amount: number;
  amountLabel: string;
  methodLabel: string;
  dayLabel: string;
  timeLabel: string;
}

export interface SettlementCustomerRow {
  customerId: string;
  customerName: string;
  paymentCount: number;
  paymentCountLabel: string;
  amountTotal: number;
  amountLabel: string;
  payments: SettlementPaymentRow[];
}

export interface CollectedByMethodRow {
  method: PaymentMethod;
  methodLabel: string;
  paymentCount: number;
  /** Below zero when more was paid out than taken. */
  amountTotal: number;
  amountLabel: string;
}

export interface DailySalesRow {
  dayKey: DayKey;
  dayLabel: string;
  weekdayLabel: string;
  fullDayLabel: string;
  salesCount: number;
  grossSalesTotal: number;
  grossSalesLabel: string;
  collectedTotal: number;
  collectedLabel: string;
}

export interface SellerRow {
  key: string;
  sellerLabel: string;
  salesCount: number;
  salesCountLabel: string;
  grossSalesTotal: number;
  grossSalesLabel: string;
  profitTotal: number;
  profitLabel: string;
}
