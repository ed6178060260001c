import { collectedPaymentEffect } from '../../src/accounting/ledger/customer-ledger';
import {
  findVoidedCreditPayoutIds,
  findVoidedSettlementIds,
} from '../../src/accounting/ledger/voided-payments';
import { addToSum } from '../../src/domain/collections';
import type { Payment } from '../../src/domain/records/payments';
import { type SupplierBooks, supplierLedger } from '../../src/procurement/ledger/supplier-ledger';
import { sumLedgerAmounts } from '../../src/procurement/rules/amounts';
import { isNotVoided } from '../../src/store/record-lists';
import { stockBalanceByLot } from '../../src/store/stock-balances';
import { type Business, listOf } from '../server/business';

/** What each customer owes, by hand: what he got, less what he brought back, less the money he left here. */
export function balancesByHand(business: Business): Map<string, number> {
  const sales = listOf(business, 'sales');
  const payments = listOf(business, 'payments');
  const paymentAllocations = listOf(business, 'paymentAllocations');
  const standing = new Set(sales.filter(({ status }) => status === 'finalized').map(({ id }) => id));
  const undone = new Set([
    ...findVoidedCreditPayoutIds(payments),
    ...findVoidedSettlementIds({ sales, payments, paymentAllocations }),
  ]);
  const stands = ({ id, saleId }: Payment) => !undone.has(id) && (saleId === null || standing.has(saleId));

  const balances = new Map(listOf(business, 'customers').map(({ id }) => [id, 0]));
  for (const { id, customerId, saleType, total } of sales) {
    if (customerId && standing.has(id))
      addToSum(balances, customerId, saleType === 'return' ? -total : total, 'Balance');
  }
  for (const payment of payments) {
    if (payment.customerId && stands(payment)) {
      addToSum(balances, payment.customerId, -collectedPaymentEffect(payment), 'Balance');
    }
  }
  return balances;
}

type SupplierRows = Pick<SupplierBooks, 'lines' | 'receipts' | 'shortages' | 'payments'> &
  Required<Pick<SupplierBooks, 'corrections'>>;

/**
 * What the suppliers are owed, by hand. Goods that were ordered are paid even if they are late, and goods that came on top
 * cost what the others did.
 */
export function owedToSuppliers({ lines, receipts, shortages, corrections, payments }: SupplierRows): number {
  const owedForGoods = lines.map(({ id, orderedQuantityPieces, orderedUnitPriceLocal }) => {
    const ofLine = <Row extends { purchaseLineId: string }>(rows: readonly Row[]) =>
      rows.filter(({ purchaseLineId }) => purchaseLineId === id);
    const short = sum(ofLine(shortages.filter(isNotVoided)).map((row) => row.quantityPieces));
    const came = sum(ofLine(receipts.filter(isNotVoided)).map((row) => row.receivedQuantityPieces));
    return orderedUnitPriceLocal * Math.max(orderedQuantityPieces - short, came);
  });
  const corrected = corrections.map(({ amountLocalDelta }) => amountLocalDelta);
  const paid = payments.map(({ kind, amountLocal }) => (kind === 'payment' ? -amountLocal : amountLocal));
  return sum([...owedForGoods, ...corrected, ...paid]);
}

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);

/** Of each supplier, by hand and as the app counts it. */
export function supplierBalances(business: Business): { byHand: number; shown: number }[] {
  const purchases = listOf(business, 'purchases');
  const rows = {
    purchases,
    lines: listOf(business, 'purchaseLines'),
    receipts: listOf(business, 'purchaseReceipts'),
    shortages: listOf(business, 'purchaseShortages'),
    corrections: listOf(business, 'procurementCorrections'),
    payments: listOf(business, 'supplierPayments'),
  };
  return listOf(business, 'suppliers').map((supplier) => {
    const own = new Set(purchases.filter((row) => row.supplierId === supplier.id).map(({ id }) => id));
    const ofPurchases = <Row extends { purchaseId: string }>(all: readonly Row[]) =>
      all.filter(({ purchaseId }) => own.has(purchaseId));
    const byHand = owedToSuppliers({
      lines: ofPurchases(rows.lines),
      receipts: ofPurchases(rows.receipts),
      shortages: ofPurchases(rows.shortages),
      corrections: ofPurchases(rows.corrections),
      payments: rows.payments.filter(({ supplierId }) => supplierId === supplier.id),
    });
    return { byHand, shown: sumLedgerAmounts(supplierLedger({ supplier, ...rows })) };
  });
}

/** Each receipt and correction beside the pieces that it has brought onto the shelves. */
export function receivedPieces(business: Business): { booked: number; moved: number }[] {
  const movements = listOf(business, 'stockMovements');
  const movedAt = (time: number | null, variantId: string | null) =>
    sum(
      movements
        .filter((row) => row.movementType === 'adjustment' && row.createdAt === time)
        .filter((row) => row.variantId === variantId)
        .map(({ quantityDelta }) => quantityDelta),
    );
  const receipts = listOf(business, 'purchaseReceipts').filter(({ stockMovementId }) => stockMovementId);
  return [
    ...receipts.map(({ stockMovementId, receivedQuantityPieces, variantId, voidedAt }) => ({
      booked: voidedAt === null ? receivedQuantityPieces : 0,
      moved:
        sum(movements.filter(({ id }) => id === stockMovementId).map(({ quantityDelta }) => quantityDelta)) +
        (voidedAt === null ? 0 : movedAt(voidedAt, variantId)),
    })),
    ...listOf(business, 'procurementCorrections').map(({ quantityDeltaPieces, createdAt, variantId }) => ({
      booked: quantityDeltaPieces,
      moved: variantId === null ? 0 : movedAt(createdAt, variantId),
    })),
  ];
}

/** How many pieces of each variant have left with customers and not come back. */
export function piecesSold(business: Business): Map<string, number> {
  const signs = new Map(
    listOf(business, 'sales')
      .filter(({ status }) => status === 'finalized')
      .map(({ id, saleType }) => [id, saleType === 'return' ? -1 : 1]),
  );
  const pieces = new Map(listOf(business, 'productVariants').map(({ id }) => [id, 0]));
  for (const { saleId, variantId, quantity } of listOf(business, 'saleLines')) {
    addToSum(pieces, variantId, quantity * (signs.get(saleId) ?? 0), 'Pieces');
  }
  return pieces;
}

/** Lots with pieces of goods that were merged into others: nobody could sell or count them. */
export function lotsOnDuplicates(business: Business): string[] {
  const variants = listOf(business, 'productVariants').filter(
    ({ mergedIntoVariantId }) => mergedIntoVariantId,
  );
  const merged = new Set(variants.map(({ id }) => id));
  const moved = listOf(business, 'stockMovements').filter(({ variantId }) => merged.has(variantId));
  return [...stockBalanceByLot(moved)].flatMap(([lotId, pieces]) => (pieces === 0 ? [] : [lotId]));
}
