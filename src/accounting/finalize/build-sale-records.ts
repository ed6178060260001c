import { subtractSafeIntegers } from '../../domain/format/integers';
import { multiplyMoneyAmount, sumMoneyAmounts } from '../../domain/format/money';
import type { PaymentAllocation } from '../../domain/records/payments';
import type { ProductVariant } from '../../domain/records/products';
import type { SaleDraft, SaleDraftLine } from '../../domain/records/sale-drafts';
import type { SaleLine, SaleLineLotAllocation } from '../../domain/records/sales';
import type { StockMovement } from '../../domain/records/stock';
import { groupStockByVariant, type StockRows } from '../../store/figures/variant-stock';
import {
  allocateCustomerCredit,
  type CustomerCreditBalance,
  type PaymentAmount,
} from '../ledger/customer-credit';
import { sumAmounts } from '../ledger/customer-ledger';
import type { SaleFinalizePreview } from './finalize-checks';
import {
  buildFinalizeContext,
  buildFinalizedDraft,
  buildFinalizedSale,
  buildLotAllocationRecord,
  buildPaymentAllocationRecord,
  buildSaleLineRecord,
  buildSalePayment,
  buildSaleStockMovement,
  type FinalizeContext,
  type FinalizeRecords,
} from './finalize-records';
import { allocateLotsOldestFirst, variantHasLotHistory } from './lot-allocation';
import { throwIfCostIssues } from './sale-cost-issues';

export interface BuildRecordsInput<Preview> {
  draft: SaleDraft;
  preview: Preview;
  /** Empty when the server takes the lots. */
  variants: readonly ProductVariant[];
  deferInventoryResolutionToServer: boolean;
  paymentNote: string | null;
  storeId: string | null;
  storeLocationId: string;
  now: number;
}

export type BuiltRecords = Omit<
  FinalizeRecords,
  'additionalDebtSale' | 'inventoryResolution' | 'customerCreditResolution' | 'deferredCustomerCredit'
>;

export function buildSaleRecords({
  draft,
  preview,
  variants,
  stockLots,
  stockMovements,
  customerCreditBalances,
  deferInventoryResolutionToServer,
  deferCustomerCreditResolutionToServer,
  paymentNote,
  ...place
}: BuildRecordsInput<SaleFinalizePreview> &
  StockRows & {
    customerCreditBalances: readonly CustomerCreditBalance[];
    deferCustomerCreditResolutionToServer: boolean;
  }): BuiltRecords {
  const context = buildFinalizeContext({ draft, ...place });
  if (!deferInventoryResolutionToServer) throwIfCostIssues(preview.costIssues);
  const creditTakes = deferCustomerCreditResolutionToServer
    ? []
    : spendCredit(preview.appliedCustomerCredit, customerCreditBalances);

  const { subtotal, total, paidTotal, outstandingAmount: debtRemaining } = preview;
  const amounts = { subtotal, total, paidTotal, debtRemaining };
  const sale = buildFinalizedSale(context, draft, 'sale', amounts);
  const goods = sellLines(context, preview.normalizedLines, { variants, stockLots, stockMovements });

  const { paymentAmountNow: amount, paymentMethod: method } = preview;
  const payment =
    amount > 0 && method
      ? buildSalePayment(context, { amount, kind: 'sale-time', method, note: paymentNote })
      : null;
  const allocate = ({ paymentId, amount: part }: PaymentAmount): PaymentAllocation =>
    buildPaymentAllocationRecord(context, {
      paymentId,
      saleId: sale.id,
      storeId: context.storeId,
      amount: part,
    });
  const paid = preview.appliedPaymentAmountNow;
  return {
    finalizedDraft: buildFinalizedDraft(context, draft, preview.normalizedLines, amounts),
    sale,
    ...goods,
    stockLots: [],
    payment,
    // What exceeds the sale stays unallocated: that is the customer's credit from now on.
    paymentAllocations: [
      ...creditTakes.map(allocate),
      ...(payment && paid > 0 ? [allocate({ paymentId: payment.id, amount: paid })] : []),
    ],
  };
}

function spendCredit(amount: number, creditBalances: readonly CustomerCreditBalance[]): PaymentAmount[] {
  const takes = allocateCustomerCredit({ amountToApply: amount, creditBalances });
  if (sumAmounts(takes) !== amount) {
    throw new Error('Доступного кредита клиента уже не хватает. Обновите данные и повторите.');
  }
  return takes;
}

function sellLines(
  context: FinalizeContext,
  lines: readonly SaleDraftLine[],
  { variants, ...earlierStock }: StockRows & { variants: readonly ProductVariant[] },
): Pick<BuiltRecords, 'saleLines' | 'saleLineLotAllocations' | 'stockMovements'> {
  const variantsById = new Map(variants.map((variant) => [variant.id, variant]));
  const stockOf = groupStockByVariant(earlierStock);
  const saleLines: SaleLine[] = [];
  const saleLineLotAllocations: SaleLineLotAllocation[] = [];
  const stockMovements: StockMovement[] = [];
  for (const line of lines) {
    const { variantId, quantity } = line;
    const variant = variantsById.get(variantId);
    if (variants.length > 0 && variant === undefined) {
      throw new Error('Один из товаров в продаже больше не найден.');
    }
    // Two lines of one variant take from its lots one after the other.
    const earlier = stockOf(variantId);
    const stock = { ...earlier, stockMovements: [...earlier.stockMovements, ...stockMovements] };
    const takes = variantHasLotHistory(variantId, stock)
      ? allocateLotsOldestFirst({
          variantId,
          requestedQuantity: quantity,
          storeLocationId: context.storeLocationId,
          ...stock,
        })
      : [];
    const costTotal =
      takes.length > 0
        ? sumMoneyAmounts(takes.map((take) => take.costTotal))
        : multiplyMoneyAmount(variant?.defaultUnitCost ?? 0, quantity);
    const profit = subtractSafeIntegers(line.lineTotal, costTotal, 'Sale line profit');
    saleLines.push(buildSaleLineRecord(context, line, costTotal, profit));
    saleLineLotAllocations.push(...takes.map((take) => buildLotAllocationRecord(context, line.id, take)));

    const taken = takes.length > 0 ? takes : [{ lotId: null, quantity }];
    for (const { lotId, quantity: pieces } of taken) {
      const movement = { variantId, lotId, movementType: 'sale', quantityDelta: -pieces } as const;
      stockMovements.push(buildSaleStockMovement(context, movement));
    }
  }
  return { saleLines, saleLineLotAllocations, stockMovements };
}
