// Receipts of a line are counted against its order one after another, so their order must not change later on.

import { compareTexts } from '../../domain/format/collation';
import type { Purchase, PurchaseReceipt, Supplier } from '../../domain/records/procurement';
import { isNotVoided } from '../../store/record-lists';
import { compareReceiptOrder } from './line-quantities';
import { type RefusalKey, refusal } from './refusal-texts';

export function assertNoLaterReceipt({
  receipts,
  purchaseLineId,
  receiptId: id,
  receivedAt,
  createdAt,
  refusalKey,
}: {
  receipts: readonly PurchaseReceipt[];
  purchaseLineId: string;
  receiptId: string;
  receivedAt: number;
  createdAt: number;
  refusalKey: RefusalKey;
}): void {
  const isLater = (receipt: PurchaseReceipt) =>
    receipt.purchaseLineId === purchaseLineId &&
    receipt.id !== id &&
    isNotVoided(receipt) &&
    compareReceiptOrder(receipt, { id, receivedAt, createdAt }) > 0;
  if (receipts.some(isLater)) throw refusal(refusalKey);
}

/** The receipt whose prices and rates a new one most likely repeats. */
export function latestReceiptForPrefill({
  purchases,
  suppliers,
  receipts,
  supplierId,
  linkedProductId,
}: {
  purchases: readonly Purchase[];
  suppliers: readonly Supplier[];
  receipts: readonly PurchaseReceipt[];
  supplierId: string;
  linkedProductId: string | null;
}): PurchaseReceipt | null {
  const supplierOf = new Map(purchases.map((purchase) => [purchase.id, purchase.supplierId]));
  const currencyOf = new Map(suppliers.map(({ id, currency }) => [id, currency]));
  const currency = currencyOf.get(supplierId);
  const newestFirst = receipts
    .filter(isNotVoided)
    .sort((a, b) => b.createdAt - a.createdAt || compareTexts(b.id, a.id));

  const isOfSupplier = ({ purchaseId }: PurchaseReceipt) => supplierOf.get(purchaseId) === supplierId;
  const isInHisCurrency = ({ purchaseId }: PurchaseReceipt) =>
    currency !== undefined && currencyOf.get(supplierOf.get(purchaseId) ?? '') === currency;
  const ofProduct = linkedProductId
    ? newestFirst.find(
        (receipt) =>
          receipt.productId === linkedProductId && (isOfSupplier(receipt) || isInHisCurrency(receipt)),
      )
    : undefined;
  return ofProduct ?? newestFirst.find(isOfSupplier) ?? null;
}
