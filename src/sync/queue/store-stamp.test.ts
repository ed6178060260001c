import { expect, test } from 'vitest';
import { stampStoreIdInCommandPayload, storeScopedCommandTypes } from './store-stamp';

test.each([
  {
    type: 'sale.finalize' as const,
    payload: { sale: { storeId: 'A' }, additionalDebtSale: null, saleLines: [{}, { storeId: null }] },
    stamped: {
      sale: { storeId: 'A' },
      additionalDebtSale: null,
      saleLines: [{ storeId: 'B' }, { storeId: 'B' }],
    },
  },
  {
    type: 'sale.void' as const,
    payload: { originalSale: {}, reversalSale: {}, creditReleasePayments: [{}] },
    stamped: {
      originalSale: {},
      reversalSale: { storeId: 'B' },
      creditReleasePayments: [{ storeId: 'B' }],
    },
  },
  {
    type: 'sale.replace' as const,
    payload: {
      voidRecords: { reversalSale: {}, creditReleasePayments: [{}] },
      replacementRecords: { sale: {} },
    },
    stamped: {
      voidRecords: { reversalSale: { storeId: 'B' }, creditReleasePayments: [{}] },
      replacementRecords: { sale: { storeId: 'B' } },
    },
  },
  {
    type: 'product.save-with-initial-stock' as const,
    payload: { initialStock: [{ lot: {}, movement: {} }] },
    stamped: { initialStock: [{ lot: {}, movement: { storeId: 'B' } }] },
  },
  {
    type: 'inventory.transfer' as const,
    payload: { movements: [{}] },
    stamped: { initiatingStoreId: 'B', movements: [{ storeId: 'B' }] },
  },
  {
    type: 'inventory.transfer' as const,
    payload: { initiatingStoreId: 'A', movements: [] },
    stamped: { initiatingStoreId: 'A', movements: [] },
  },
  { type: 'customer.upsert' as const, payload: { customer: {} }, stamped: { customer: {} } },
])('$type names the store where it is missing', ({ type, payload, stamped }) => {
  expect(stampStoreIdInCommandPayload({ type, payload }, 'B')).toEqual({ type, payload: stamped });
});

test('22 kinds of commands need a current store', () => {
  expect(storeScopedCommandTypes.size).toBe(22);
});
