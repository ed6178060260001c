import type { StockShortage } from '../../accounting/finalize/finalize-checks';
import type { FinalizeRequest } from '../../accounting/finalize/prepare-finalize';
import type { MoneyConfig } from '../../domain/format/money';
import type { SaleType } from '../../domain/records/sales';
import type { CheckoutEntries } from '../drafts/draft-memory';
import type { CorrectionSummary, SaleViewLine, SelectedCustomer } from '../view-model/view-model-types';

/** What the seller decided at the checkout; the page adds the draft that it is about. */
export type CheckoutRequest = Omit<FinalizeRequest, 'draftId'>;

/** A request that may have to wait for a missing cost first. */
export interface WaitingCheckout {
  request: CheckoutRequest;
  /** Whether the seller has not seen what it comes to by now. */
  asksToLookAgain: () => boolean;
}

/** The draft as the checkout prices it. */
export interface CheckoutDraft {
  saleType: SaleType;
  /** The sum of the line totals. */
  total: number;
  moneyConfig: MoneyConfig;
  lines: readonly SaleViewLine[];
  /** Always null for retail. */
  selectedCustomer: SelectedCustomer | null;
  correction: CorrectionSummary | null;
  /** The user may repair a missing unit cost (`canManageProducts`). */
  canFixCost: boolean;
}

export interface DraftReceiptLabels {
  subtotalLabel: string;
  discountLabel: string | null;
  totalLabel: string;
}

export type FinalizePaymentMode = CorrectionSummary['suggestedMode'];

interface PricedDraft {
  draft: CheckoutDraft;
  entries: CheckoutEntries;
  discountedTotal: number;
}

/** A sale or a correction with everything that follows from the entries. */
export interface SaleCheckout extends PricedDraft {
  kind: 'sale';
  /** Retail leaves no debt and so has no choice of payment mode. */
  requiresFullPayment: boolean;
  paymentMode: FinalizePaymentMode;
  discount: number;
  availableCustomerCredit: number;
  paymentAmountNow: number;
  appliedCustomerCredit: number;
  createdCustomerCredit: number;
  outstandingAmount: number;
  canAddAdditionalDebt: boolean;
  additionalDebt: number;
  totalOutstandingAmount: number;
  shortages: StockShortage[];
  errors: CheckoutErrors;
}

export interface CheckoutErrors {
  discount: 'exceeds-total' | 'invalid' | null;
  payment: 'invalid' | null;
  preview: 'overpayment-needs-customer' | 'preview-unavailable' | null;
  additionalDebt: 'invalid' | null;
}

export interface ReturnCheckout extends PricedDraft {
  kind: 'return';
  customerOutstanding: number;
  /** What the debt doesn't take up may stay with the customer as credit. */
  canKeepCustomerCredit: boolean;
  debtOffsetAmount: number;
  customerCreditAmount: number;
}

export type Checkout = SaleCheckout | ReturnCheckout;
