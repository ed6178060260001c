// Somebody takes back or corrects what he has entered before the server has any of it. Where it then refuses the first,
// the second means nothing by itself: what both come to is what he last meant.

import { paymentLinkPrefixes } from '../records/payment-links';
import type { PaymentAllocation } from '../records/payments';
import type { Sale } from '../records/sales';
import type { TypedCommandPayload } from './command-payloads';
import type { SaleFinalizePayload, SaleReplacePayload, SaleVoidPayload } from './sale-commands';
import type { SyncCommand } from './wire';

export type CommandContent = TypedCommandPayload & Pick<SyncCommand, 'baseUpdatedAt'>;

/** What a command enters and a later one can take back: a sale, a payment, a receipt. */
export function enteredRecordId({ type, payload }: TypedCommandPayload): string | null {
  switch (type) {
    case 'sale.finalize':
    case 'customer.add-debt':
      return payload.sale.id;
    case 'sale.replace':
      return payload.replacementRecords.sale.id;
    case 'customer.correct-debt':
      return payload.replacementSale.id;
    case 'payment.settle':
    case 'payment.credit-payout':
      return payload.payment.id;
    case 'supplierPayment.create':
      return payload.supplierPayment.id;
    case 'purchase.receive':
      // New goods stay when their receipt is taken back, and more may have been entered for them.
      return payload.variant && !payload.variantBaseUpdatedAt ? null : payload.receipt.id;
    default:
      return null;
  }
}

export function takenBackRecordId({ type, payload }: TypedCommandPayload): string | null {
  switch (type) {
    case 'sale.void':
      return payload.originalSale.id;
    case 'sale.replace':
    case 'customer.correct-debt':
      return payload.voidRecords.originalSale.id;
    case 'payment.void-settlement':
    case 'payment.void-credit-payout':
      return payload.paymentId;
    case 'supplierPayment.reverse':
      return payload.reversalPayment.originalPaymentId;
    case 'purchase.void-receipt':
      return payload.receipt.id;
    default:
      return null;
  }
}

/** What is left of a command and of the one that takes its record back; null when that is nothing. */
export function joinEntries(entered: SyncCommand, change: SyncCommand): CommandContent | null {
  switch (change.type) {
    case 'sale.replace':
      return joinSales(entered, change.payload);
    case 'customer.correct-debt':
      return joinDebts(entered, change.payload.replacementSale);
    default:
      return isCorrection(entered)
        ? { type: 'sale.void', payload: entered.payload.voidRecords, baseUpdatedAt: null }
        : null;
  }
}

type Correction = Extract<SyncCommand, { type: 'sale.replace' | 'customer.correct-debt' }>;

function isCorrection(command: SyncCommand): command is Correction {
  return command.type === 'sale.replace' || command.type === 'customer.correct-debt';
}

function joinSales(entered: SyncCommand, change: SaleReplacePayload): CommandContent {
  const { draftBaseUpdatedAt } = change;
  if (entered.type !== 'sale.replace') {
    const payload = withDeliveryCharge(asCorrectionOf(null, change), deliveryChargeOf(entered));
    return { type: 'sale.finalize', payload, baseUpdatedAt: draftBaseUpdatedAt };
  }
  const { type, payload, baseUpdatedAt } = entered;
  const replacementRecords = asCorrectionOf(payload.sourceSaleId, change);
  return { type, payload: { ...payload, draftBaseUpdatedAt, replacementRecords }, baseUpdatedAt };
}

function joinDebts(entered: SyncCommand, debt: Sale): CommandContent | null {
  if (entered.type !== 'customer.correct-debt') {
    const sale = { ...debt, correctsSaleId: null };
    return { type: 'customer.add-debt', payload: { sale }, baseUpdatedAt: null };
  }
  const { voidRecords } = entered.payload;
  const { id: correctsSaleId, total } = voidRecords.originalSale;
  // The first amount was right after all.
  if (debt.total === total) return null;
  const replacementSale = { ...debt, correctsSaleId };
  return { type: entered.type, payload: { voidRecords, replacementSale }, baseUpdatedAt: null };
}

/** The charge for the delivery is a debt of its own: neither a void nor a correction of the sale touches it. */
export function deliveryChargeOf({ type, payload }: TypedCommandPayload): Sale | null {
  return (type === 'sale.finalize' && payload.additionalDebtSale) || null;
}

/** Nobody owes it for goods that the server then refuses to sell. The charge of another customer or day stays apart. */
function withDeliveryCharge(sold: SaleFinalizePayload, charge: Sale | null): SaleFinalizePayload {
  const { customerId, dayKey, storeId, finalizedAt } = sold.sale;
  const isOfSale =
    charge?.customerId === customerId && charge.dayKey === dayKey && charge.storeId === storeId;
  if (!isOfSale || sold.additionalDebtSale) return sold;
  return { ...sold, additionalDebtSale: { ...charge, finalizedAt } };
}

/** What is left of a sale and of the command that takes its delivery charge back. */
export function joinDeliveryCharge(
  { type, payload, baseUpdatedAt }: SaleFinalization,
  change: SyncCommand,
): CommandContent {
  const corrected = change.type === 'customer.correct-debt' ? change.payload.replacementSale : null;
  // By their common moment the two are known to belong together.
  const { finalizedAt } = payload.sale;
  const additionalDebtSale = corrected && { ...corrected, correctsSaleId: null, finalizedAt };
  return { type, payload: { ...payload, additionalDebtSale }, baseUpdatedAt };
}

type SaleFinalization = Extract<SyncCommand, { type: 'sale.finalize' }>;

function asCorrectionOf(
  sourceSaleId: string | null,
  { replacementRecords: sold, voidRecords }: SaleReplacePayload,
): SaleFinalizePayload {
  const withCredit = (allocations: readonly PaymentAllocation[]) =>
    paidFromCreditItself(allocations, voidRecords);
  return {
    ...sold,
    finalizedDraft: { ...sold.finalizedDraft, correctionSourceSaleId: sourceSaleId },
    sale: { ...sold.sale, correctsSaleId: sourceSaleId },
    paymentAllocations: withCredit(sold.paymentAllocations),
    ...(sold.creditOffsetAllocations && {
      creditOffsetAllocations: withCredit(sold.creditOffsetAllocations),
    }),
  };
}

/** The void would have given the credit back as new payments, which now never come to be. */
function paidFromCreditItself(
  allocations: readonly PaymentAllocation[],
  { creditReleasePayments = [] }: SaleVoidPayload,
): PaymentAllocation[] {
  const sourceIds = new Map(
    creditReleasePayments.map(({ id, note }) => [
      id,
      note?.replace(paymentLinkPrefixes.saleCorrectionCredit, ''),
    ]),
  );
  return allocations.map((allocation) => ({
    ...allocation,
    paymentId: sourceIds.get(allocation.paymentId) ?? allocation.paymentId,
  }));
}
