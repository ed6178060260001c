import type { SaleVoidPayload } from '../../domain/commands/sale-commands';
import { subtractSafeIntegers } from '../../domain/format/integers';
import { generateUuid } from '../../domain/records/ids';
import { saleCorrectionCreditNote } from '../../domain/records/payment-links';
import {
  type Payment,
  type PaymentAllocation,
  paymentAllocationSchema,
  paymentSchema,
} from '../../domain/records/payments';
import {
  type Sale,
  type SaleLine,
  saleLineSchema,
  saleSchema,
  type VoidReason,
} from '../../domain/records/sales';
import { buildStockMovement, type StockMovement } from '../../domain/records/stock';
import type { FinalizerFields } from '../ledger/finalizer';
import { normalizeTypedNote } from '../ledger/reversal-links';
import type { SaleVoidPreview } from './void-rules';
import { voidRefusal } from './void-texts';

/** The mirror image that undoes every effect of a sale; the sale itself stays, marked as voided. */
export type SaleVoidRecords = Omit<SaleVoidPayload, 'creditOffsetAllocations'> & {
  creditReleasePayments: Payment[];
  creditReleasePaymentAllocations: PaymentAllocation[];
};

export function buildSaleVoidRecords({
  sale,
  saleLines,
  preview,
  now,
  reason,
  note: typedNote,
  finalizerFields,
}: {
  sale: Sale;
  saleLines: readonly SaleLine[];
  preview: SaleVoidPreview;
  now: number;
  reason: VoidReason;
  note: string | null | undefined;
  finalizerFields: FinalizerFields;
}): SaleVoidRecords {
  const { blockingCode } = preview.eligibility;
  if (blockingCode !== null) throw voidRefusal(blockingCode);
  if (![sale.total, sale.paidTotal].every((amount) => Number.isSafeInteger(amount) && amount >= 0)) {
    throw new Error('Для аннулирования суммы продажи и оплаты должны быть целыми числами.');
  }
  const note = normalizeTypedNote(typedNote);
  const reversalSaleId = generateUuid();
  const { saleType, originType, customerId, dayKey, subtotal, total } = sale;
  const reversalPayment = buildReversalPayment(sale, preview.originalPayment, note, now);
  const creditReleases = buildCreditReleasePayments(sale, preview, now);
  return {
    originalSale: saleSchema.parse({
      ...sale,
      status: 'voided',
      voidedBySaleId: reversalSaleId,
      voidsSaleId: null,
      voidReason: reason,
      updatedAt: now,
    }),
    reversalSale: saleSchema.parse({
      id: reversalSaleId,
      status: 'void-reversal',
      saleType,
      originType,
      customerId,
      dayKey,
      note,
      subtotal,
      total,
      paidTotal: 0,
      debtRemaining: 0,
      voidedBySaleId: null,
      voidsSaleId: sale.id,
      voidReason: reason,
      ...finalizerFields,
      createdAt: now,
      updatedAt: now,
      finalizedAt: now,
    }),
    reversalSaleLines: saleLines.map((line) =>
      saleLineSchema.parse({ ...line, id: generateUuid(), saleId: reversalSaleId }),
    ),
    reversalPayment,
    reversalPaymentAllocations: reversalPayment
      ? buildReversalAllocations(sale, preview, reversalPayment)
      : [],
    reversalStockMovements: preview.matchedStockMovements.map((movement) =>
      buildReversalStockMovement(movement, reversalSaleId, note, now),
    ),
    creditReleasePayments: creditReleases.map(({ payment }) => payment),
    creditReleasePaymentAllocations: creditReleases.map(({ allocation }) => allocation),
  };
}

function buildReversalPayment(
  sale: Sale,
  original: Payment | null,
  note: string | null,
  now: number,
): Payment | null {
  if (original === null) return null;
  return paymentSchema.parse({
    id: generateUuid(),
    saleId: sale.id,
    customerId: sale.customerId,
    dayKey: sale.dayKey,
    amount: original.amount,
    kind: 'void-reversal',
    method: original.method,
    note,
    // The ledger undoes only what came before: a payment made by a phone with a fast clock lies in the future.
    createdAt: Math.max(now, original.createdAt + 1),
  });
}

function buildReversalAllocations(
  sale: Sale,
  { originalPaymentAllocations }: SaleVoidPreview,
  { id: paymentId, amount, createdAt }: Payment,
): PaymentAllocation[] {
  const wholeSale = sale.saleType === 'return' ? [] : [{ saleId: sale.id, amount }];
  const undone = originalPaymentAllocations.length > 0 ? originalPaymentAllocations : wholeSale;
  return undone.map((allocation) =>
    paymentAllocationSchema.parse({
      id: generateUuid(),
      paymentId,
      saleId: allocation.saleId,
      amount: allocation.amount,
      createdAt,
    }),
  );
}

function buildReversalStockMovement(
  { variantId, locationId, lotId, dayKey, quantityDelta }: StockMovement,
  refSaleId: string,
  note: string | null,
  now: number,
): StockMovement {
  return buildStockMovement({
    storeId: null,
    variantId,
    locationId,
    lotId,
    dayKey,
    movementType: 'sale-void',
    quantityDelta: subtractSafeIntegers(0, quantityDelta, 'Reversed stock movement quantity'),
    note,
    refSaleId,
    createdAt: now,
  });
}

/** Credit that had paid for the sale goes back to the customer, payment by payment. */
function buildCreditReleasePayments(
  sale: Sale,
  { debtCreditReleases }: SaleVoidPreview,
  now: number,
): { payment: Payment; allocation: PaymentAllocation }[] {
  return debtCreditReleases.map(({ payment: source, amount, notBefore }) => {
    const id = generateUuid();
    const release = {
      storeId: sale.storeId ?? null,
      saleId: sale.id,
      amount,
      createdAt: Math.max(now, notBefore),
    };
    return {
      payment: paymentSchema.parse({
        ...release,
        id,
        customerId: sale.customerId,
        dayKey: sale.dayKey,
        kind: 'void-reversal',
        method: source.method,
        note: saleCorrectionCreditNote(source.id),
      }),
      allocation: paymentAllocationSchema.parse({ ...release, id: generateUuid(), paymentId: id }),
    };
  });
}
