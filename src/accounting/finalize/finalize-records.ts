import type { SaleFinalizePayload } from '../../domain/commands/sale-commands';
import { subtractSafeIntegers } from '../../domain/format/integers';
import { generateOrderedUuid, generateUuid } from '../../domain/records/ids';
import { defaultStoreLocationId } from '../../domain/records/locations';
import {
  type Payment,
  type PaymentAllocation,
  type PaymentKind,
  type PaymentMethod,
  paymentAllocationSchema,
  paymentSchema,
} from '../../domain/records/payments';
import { type SaleDraft, type SaleDraftLine, saleDraftSchema } from '../../domain/records/sale-drafts';
import {
  type Sale,
  type SaleLine,
  type SaleLineLotAllocation,
  saleLineLotAllocationSchema,
  saleLineSchema,
  saleSchema,
} from '../../domain/records/sales';
import {
  buildStockLot,
  buildStockMovement,
  type StockLot,
  type StockMovement,
} from '../../domain/records/stock';
import { customerIdForSaleType } from '../drafts/draft-rules';
import { sumAmounts } from '../ledger/customer-ledger';
import type { LotTake } from './lot-allocation';

/** Everything that one finalized draft leaves behind; also the body of the command that tells the server. */
export interface FinalizeRecords {
  finalizedDraft: SaleDraft;
  sale: Sale;
  additionalDebtSale: Sale | null;
  saleLines: SaleLine[];
  saleLineLotAllocations: SaleLineLotAllocation[];
  stockLots: StockLot[];
  payment: Payment | null;
  paymentAllocations: PaymentAllocation[];
  stockMovements: StockMovement[];
  /** A seller's phone does not know costs: the server takes the lots. */
  inventoryResolution?: 'server';
  /** A seller's phone does not see all of the customer's sales: the server spends the credit. */
  customerCreditResolution?: 'server';
  /** The amount that the server is to spend; stays on the device. */
  deferredCustomerCredit: number;
}

/** What all records of one finalize share. */
export interface FinalizeContext {
  saleId: string;
  storeId: string | null;
  storeLocationId: string;
  dayKey: string;
  normalizedCustomerId: string | null;
  now: number;
  generateRecordId: () => string;
}

export function buildFinalizeContext({
  draft,
  now,
  storeId = null,
  storeLocationId = defaultStoreLocationId,
  generateRecordId = generateUuid,
  // Of debts from the same moment, an advance pays the one with the lower id first: that is the sale, not its delivery.
  saleId = generateOrderedUuid(),
}: Partial<FinalizeContext> & { draft: SaleDraft; now: number }): FinalizeContext {
  return {
    saleId,
    storeId,
    storeLocationId,
    dayKey: draft.dayKey,
    normalizedCustomerId: customerIdForSaleType(draft.saleType, draft.customerId),
    now,
    generateRecordId,
  };
}

export type SaleAmounts = Pick<Sale, 'subtotal' | 'total' | 'paidTotal' | 'debtRemaining'>;

export function buildFinalizedDraft(
  context: FinalizeContext,
  draft: SaleDraft,
  lines: readonly SaleDraftLine[],
  amounts: SaleAmounts,
): SaleDraft {
  return saleDraftSchema.parse({
    ...draft,
    storeId: context.storeId,
    status: 'finalized',
    customerId: context.normalizedCustomerId,
    ...amounts,
    lines,
    updatedAt: context.now,
  });
}

export function buildFinalizedSale(
  context: FinalizeContext,
  draft: SaleDraft,
  originType: 'sale' | 'return',
  amounts: SaleAmounts,
): Sale {
  return saleSchema.parse({
    id: context.saleId,
    storeId: context.storeId,
    correctsSaleId: draft.correctionSourceSaleId,
    status: 'finalized',
    saleType: originType === 'return' ? 'return' : draft.saleType,
    originType,
    customerId: context.normalizedCustomerId,
    dayKey: context.dayKey,
    note: draft.note,
    ...amounts,
    voidedBySaleId: null,
    voidsSaleId: null,
    voidReason: null,
    createdAt: context.now,
    updatedAt: context.now,
    finalizedAt: context.now,
  });
}

export function buildSaleLineRecord(
  { saleId, storeId }: FinalizeContext,
  line: SaleDraftLine,
  costTotal: number,
  profitTotal: number,
): SaleLine {
  return saleLineSchema.parse({ ...line, saleId, storeId, costTotal, profitTotal });
}

export function buildLotAllocationRecord(
  { generateRecordId, storeId, now }: FinalizeContext,
  saleLineId: string,
  take: LotTake,
): SaleLineLotAllocation {
  return saleLineLotAllocationSchema.parse({
    ...take,
    id: generateRecordId(),
    storeId,
    saleLineId,
    createdAt: now,
  });
}

export function buildReturnLot(
  { generateRecordId, saleId, now }: FinalizeContext,
  variantId: string,
  unitCost: number,
): StockLot {
  return buildStockLot({
    id: generateRecordId(),
    variantId,
    unitCost,
    originType: 'return',
    originRef: saleId,
    createdAt: now,
  });
}

export function buildSaleStockMovement(
  context: FinalizeContext,
  movement: Pick<StockMovement, 'variantId' | 'lotId' | 'quantityDelta'> & {
    movementType: 'sale' | 'return';
  },
): StockMovement {
  return buildStockMovement({
    ...movement,
    id: context.generateRecordId(),
    storeId: context.storeId,
    locationId: context.storeLocationId,
    dayKey: context.dayKey,
    refSaleId: context.saleId,
    createdAt: context.now,
  });
}

export function buildSalePayment(
  context: FinalizeContext,
  payment: { amount: number; kind: PaymentKind; method: PaymentMethod; note: string | null },
): Payment {
  return paymentSchema.parse({
    ...payment,
    id: context.generateRecordId(),
    storeId: context.storeId,
    saleId: context.saleId,
    customerId: context.normalizedCustomerId,
    dayKey: context.dayKey,
    createdAt: context.now,
  });
}

export function buildPaymentAllocationRecord(
  { generateRecordId, now }: FinalizeContext,
  allocation: Pick<PaymentAllocation, 'paymentId' | 'saleId' | 'storeId' | 'amount'>,
): PaymentAllocation {
  return paymentAllocationSchema.parse({ ...allocation, id: generateRecordId(), createdAt: now });
}

export function finalizePayload({
  deferredCustomerCredit: _stays,
  ...records
}: FinalizeRecords): SaleFinalizePayload {
  return records;
}

/** What a return leaves with the customer beyond the debt that it pays. */
export function returnCreditAmount({
  sale,
  payment,
  paymentAllocations,
  deferredCustomerCredit,
}: FinalizeRecords): number {
  if (sale.saleType !== 'return' || payment?.kind !== 'return-debt-offset') return 0;
  const spent = sumAmounts(paymentAllocations) + deferredCustomerCredit;
  return Math.max(0, subtractSafeIntegers(payment.amount, spent, 'Return amount kept as customer credit'));
}

export function requireCorrectionSourceId(draft: SaleDraft | null | undefined): string {
  if (!draft?.correctionSourceSaleId) {
    throw new Error('Этот черновик не является исправлением оформленной продажи.');
  }
  return draft.correctionSourceSaleId;
}
