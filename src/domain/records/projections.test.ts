import { expect, it } from 'vitest';
import { sampleSale, sampleSaleLine } from '../commands/sample-records';
import { customerPurchaseLineSchema, customerPurchaseSaleSchema } from './projections';

it('reads purchases in other stores, of which the server tells less', () => {
  const { id, storeId, customerId, status, saleType, finalizedAt } = sampleSale();
  const summary = { id, storeId, customerId, status, saleType, finalizedAt };
  expect(customerPurchaseSaleSchema.parse(summary)).toEqual(summary);
  expect(customerPurchaseSaleSchema.safeParse({ ...summary, customerId: undefined }).success).toBe(false);
});

it('takes no amounts from a purchase that is not sound as a whole, since they would make it count as full', () => {
  const sale = customerPurchaseSaleSchema.parse({ ...sampleSale(), dayKey: 'вчера' });
  const line = customerPurchaseLineSchema.parse({ ...sampleSaleLine(), lineTotal: -1 });
  expect(sale).not.toHaveProperty('total');
  expect(line).not.toHaveProperty('lineTotal');
});

it('fills in full purchases like any sale', () => {
  const { originType, ...sale } = sampleSale({ customerId: null });
  const { costTotal, ...line } = sampleSaleLine();
  expect(customerPurchaseSaleSchema.parse(sale)).toEqual({ ...sale, originType: 'sale' });
  expect(customerPurchaseLineSchema.parse(line)).toEqual({ ...line, costTotal: 0 });
});
