import { expect, it } from 'vitest';
import { filterToCurrentStore, isInCurrentStore, paymentsForSales } from './store-scope';

type Rows = Omit<Parameters<typeof filterToCurrentStore>[0], 'currentStoreContext'>;

const rows = {
  sales: [
    { id: 'sale-a', storeId: 'a' },
    { id: 'sale-b', storeId: 'b' },
    { id: 'sale-old', storeId: null },
  ],
  saleLines: [
    { id: 'line-a', saleId: 'sale-a', storeId: 'a' },
    { id: 'line-b', saleId: 'sale-b', storeId: 'a' },
  ],
  payments: [
    { id: 'payment-a', storeId: 'a', saleId: 'sale-a' },
    { id: 'payment-of-b-taken-in-a', storeId: 'a', saleId: 'sale-b' },
    { id: 'payment-b', storeId: 'b', saleId: null },
  ],
  paymentAllocations: [
    { id: 'a-to-a', paymentId: 'payment-a', saleId: 'sale-a', storeId: 'a' },
    { id: 'a-to-b', paymentId: 'payment-of-b-taken-in-a', saleId: 'sale-b', storeId: 'a' },
    { id: 'b-to-a', paymentId: 'payment-b', saleId: 'sale-a', storeId: 'a' },
  ],
  stockMovements: [{ id: 'movement-old' }, { id: 'movement-a', storeId: 'a' }],
  expenses: [
    { id: 'expense-a', storeId: 'a', voidedAt: null },
    { id: 'expense-void', storeId: 'a', voidedAt: 5 },
  ],
} as unknown as Rows;

function idsByList(lists: Rows) {
  return Object.fromEntries(Object.entries(lists).map(([name, list]) => [name, list.map(({ id }) => id)]));
}

it.each([
  ['no context', null, [true, true, true]],
  ['no store', { storeId: null, source: 'unresolved' }, [false, false, false]],
  ['the default store', { storeId: 'a', source: 'owner-default' }, [true, false, true]],
  ['a chosen store', { storeId: 'a', source: 'owner-selected' }, [true, false, false]],
  ["a seller's store", { storeId: 'a', source: 'seller-assignment' }, [true, false, false]],
] as const)('with %s shows the right records', (_name, context, expected) => {
  const records = [{ storeId: 'a' }, { storeId: 'b' }, { storeId: null }];
  expect(records.map((record) => isInCurrentStore(record, context))).toEqual(expected);
});

it('narrows the lists together, and keeps a payment whose sale is of another store', () => {
  const expected = {
    sales: ['sale-a'],
    saleLines: ['line-a'],
    payments: ['payment-a', 'payment-of-b-taken-in-a'],
    paymentAllocations: ['a-to-a'],
    stockMovements: ['movement-a'],
    expenses: ['expense-a'],
  };
  const currentStoreContext = { storeId: 'a', source: 'owner-selected' } as const;
  expect(idsByList(filterToCurrentStore({ ...rows, currentStoreContext }))).toEqual(expected);
});

it('drops voided expenses even when no store restricts the lists', () => {
  const lists = filterToCurrentStore({ ...rows, currentStoreContext: null });
  expect(lists.expenses.map(({ id }) => id)).toEqual(['expense-a']);
  expect(lists.stockMovements).toHaveLength(2);
});

it('finds the payments of sales by allocation or by the sale they were made with', () => {
  const found = paymentsForSales({
    saleIds: ['sale-b'],
    payments: [
      { id: 'with-sale', saleId: 'sale-b' },
      { id: 'other', saleId: 'sale-a' },
    ] as unknown as Rows['payments'],
    paymentAllocations: [
      { id: 'orphan', paymentId: 'not-given', saleId: 'sale-b' },
    ] as unknown as Rows['paymentAllocations'],
  });
  expect(found.payments.map(({ id }) => id)).toEqual(['with-sale']);
  expect(found.paymentAllocations).toEqual([]);
});
