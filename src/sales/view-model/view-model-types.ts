import type { CostIssueReason } from '../../accounting/finalize/sale-cost-issues';
import type { VariantPickerRow } from '../../catalog/variant-picker-rows';
import type { CustomerPickerRow, ShownCustomerBalance } from '../../customers/balances/customer-picker-rows';
import type { PaymentMethod } from '../../domain/records/payments';
import type { SaleDraft, SaleDraftLine } from '../../domain/records/sale-drafts';
import type { SaleType } from '../../domain/records/sales';

/** What the sale screen shows; rebuilt whenever a record behind it changes. */
export interface SaleViewModel {
  draft: SaleDraft | null;
  correction: CorrectionSummary | null;
  activeDrafts: DraftTab[];
  saleType: SaleType;
  selectedCustomer: SelectedCustomer | null;
  note: string;
  dayKey: string;
  dayKeyLabel: string;
  isDayKeyToday: boolean;
  subtotal: number;
  subtotalLabel: string;
  total: number;
  totalLabel: string;
  lines: SaleViewLine[];
  /** Both lists are empty unless their picker is open. */
  customerPickerRows: CustomerPickerRow[];
  variantPickerRows: VariantPickerRow[];
}

export interface DraftTab {
  id: string;
  title: string;
  subtitle: string;
  customerName: string | null;
  total: number;
  totalLabel: string;
  itemCount: number;
  saleType: SaleType;
  dayKey: string;
  updatedAt: number;
  /** As it was opened: a wholesale draft without anything in it. */
  isBlank: boolean;
}

export interface SelectedCustomer extends ShownCustomerBalance {
  id: string;
  name: string;
  subtitle: string;
  photoId: string | null;
  /** Since he was put into the draft: nothing more is sold to him. */
  isHidden: boolean;
}

/** How the sale that a correction replaces was made and paid. */
export interface CorrectionSummary {
  /** Since the correction was opened: it can no longer be saved. */
  isSourceVoided: boolean;
  sourceCustomerId: string | null;
  originalTotal: number;
  originalDiscountAmount: number;
  originalPaidTotal: number;
  originalDebtRemaining: number;
  suggestedMode: 'full' | 'partial' | 'debt';
  suggestedPaymentAmount: number;
  suggestedPaymentMethod: PaymentMethod;
  availableCustomerCreditAdjustment: number;
  restoredQuantityByVariant: ReadonlyMap<string, number>;
}

export interface SaleViewLine
  extends Pick<
    SaleDraftLine,
    | 'id'
    | 'variantId'
    | 'itemLabel'
    | 'colorNote'
    | 'quantity'
    | 'baseUnitPrice'
    | 'finalUnitPrice'
    | 'unitDiscount'
    | 'lineTotal'
  > {
  productId: string | null;
  productLabel: string;
  categoryLabel: string | null;
  variantLabel: string | null;
  piecesPerPack: number | null;
  storeOnHand: number;
  warehouseOnHand: number;
  defaultUnitCost: number | null;
  quantityLabel: string;
  finalUnitPriceLabel: string;
  lineTotalLabel: string;
  unitCostLabel: string;
  storeOnHandLabel: string;
  warehouseOnHandLabel: string;
  costIssueLabel: string | null;
  costIssueReason: CostIssueReason | null;
  isCostFixable: boolean;
  stockWarningLabel: string | null;
}
