import { collectedPaymentEffect } from '../../src/accounting/ledger/customer-ledger';
import {
  findVoidedCreditPayoutIds,
  findVoidedSettlementIds,
} from '../../src/accounting/ledger/voided-payments';
import { addToSum } from '../../src/domain/collections';
import type { Payment } from '../../src/domain/records/payments';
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
