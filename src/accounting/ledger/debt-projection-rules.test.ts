import { describe, expect, test } from 'vitest';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import type { Sale } from '../../domain/records/sales';
import { testId } from '../../store/test-device';
import { allocation, debtProjection, payment, sale } from '../accounting-fixtures';
import { computeCreditOffsetPlan, toCreditOffsetAllocationRecords } from './credit-offset-rules';
import { customerBalance } from './customer-balance';
import { offsetCreditAgainstDebt, projectDebtAfterSale, projectDebtAfterVoid } from './debt-projection-rules';

type Balance = [outstanding: number, credit: number];

const customerId = sale(1, 1, 1).customerId ?? '';
const projectionOf = ([outstandingBalance, creditBalance]: Balance, id = customerId) =>
  debtProjection(id, { outstandingBalance, creditBalance });
const balanceOf = (projection: CustomerDebtProjection | undefined) => [
  projection?.outstandingBalance,
  projection?.creditBalance,
];

test.each<{ before: Balance; after: Balance }>([
  { before: [500, 300], after: [200, 0] },
  { before: [-100, 50], after: [-100, 50] },
])('debt and credit of $before become $after', ({ before, after }) => {
  expect(balanceOf(offsetCreditAgainstDebt(projectionOf(before)))).toEqual(after);
});

describe('after a sale', () => {
  test.each<{
    name: string;
    before: Balance;
    sold: Partial<Sale>;
    paid: number;
    applied: number;
    deferred?: number;
    after: Balance;
  }>([
    {
      name: 'overpaid',
      before: [0, 0],
      sold: { debtRemaining: 0 },
      paid: 1_000,
      applied: 800,
      after: [0, 200],
    },
    {
      name: 'paid with credit',
      before: [0, 900],
      sold: { debtRemaining: 0 },
      paid: 0,
      applied: 800,
      after: [0, 100],
    },
    {
      name: 'whose credit the server spends',
      before: [0, 900],
      sold: { debtRemaining: 0 },
      paid: 0,
      applied: 0,
      deferred: 800,
      after: [0, 100],
    },
    { name: 'on debt', before: [50, 0], sold: { debtRemaining: 800 }, paid: 0, applied: 0, after: [850, 0] },
    {
      name: 'that was a return beyond the debt',
      before: [300, 0],
      sold: { saleType: 'return', debtRemaining: 0 },
      paid: 500,
      applied: 300,
      after: [0, 200],
    },
    {
      name: 'that was a return against a debt which an advance has covered since',
      before: [0, 900],
      sold: { saleType: 'return', debtRemaining: 0 },
      paid: 300,
      applied: 300,
      after: [0, 1_200],
    },
  ])('$name', ({ before, sold, paid, applied, deferred = 0, after }) => {
    const kind = sold.saleType === 'return' ? 'return-debt-offset' : 'sale-time';
    const projection = projectDebtAfterSale({
      projection: projectionOf(before),
      sale: sale(1, 800, 10, sold),
      payment: paid > 0 ? payment(11, kind, paid, 10) : null,
      paymentAllocations: applied > 0 ? [allocation(11, 1, applied, 10)] : [],
      deferredCustomerCredit: deferred,
    });
    expect(balanceOf(projection)).toEqual(after);
    expect(projection.updatedAt).toBe(10);
  });

  test('a return in money changes no balance, so it must not come here', () => {
    const returned = sale(1, 100, 10, { saleType: 'return' });
    const refund = payment(11, 'return-cash', 100, 10);
    expect(() =>
      projectDebtAfterSale({
        projection: projectionOf([0, 0]),
        sale: returned,
        payment: refund,
        paymentAllocations: [],
      }),
    ).toThrow('Cash returns do not change the customer debt projection.');
  });
});

test('a void takes the rest of the debt away and gives spent credit back', () => {
  const projection = projectDebtAfterVoid({
    projection: projectionOf([450, 0]),
    originalSale: sale(1, 500, 10, { debtRemaining: 500 }),
    reversalPaymentAllocations: [],
    currentOutstandingAmount: 400,
    creditReleasePayments: [payment(12, 'void-reversal', 100, 20)],
  });
  expect(balanceOf(projection)).toEqual([0, 50]);
});

test('a void that takes back credit which the balance does not show yet leaves a debt', () => {
  const projection = projectDebtAfterVoid({
    projection: projectionOf([0, 200]),
    originalSale: sale(1, 500, 10, { saleType: 'return' }),
    reversalPaymentAllocations: [],
    customerCreditCancelAmount: 500,
  });
  expect(balanceOf(projection)).toEqual([300, 0]);
});

test('the oldest credit pays the oldest debt, and nobody else’s', () => {
  const plan = computeCreditOffsetPlan({
    customerId,
    sales: [
      sale(2, 300, 10, { dayKey: '2026-12-21' }),
      sale(1, 150, 20, { dayKey: '2026-12-20' }),
      sale(3, 900, 5, { customerId: testId(99) }),
    ],
    payments: [payment(12, 'settlement', 200, 40), payment(11, 'settlement', 100, 30)],
    paymentAllocations: [],
  });
  expect(plan).toEqual({
    creditBalance: 300,
    outstandingBalance: 450,
    amount: 300,
    allocations: [
      { paymentId: testId(11), saleId: testId(1), amount: 100 },
      { paymentId: testId(12), saleId: testId(1), amount: 50 },
      { paymentId: testId(12), saleId: testId(2), amount: 150 },
    ],
  });
});

test('money that an old payment sets free when its sale is paid otherwise pays debt as well', () => {
  // 400 of the first sale were paid at once, without an allocation; 700 came later and are credit still.
  const rows = {
    sales: [sale(1, 1_000, 10), sale(2, 500, 20)],
    payments: [
      payment(11, 'sale-time', 400, 10, { saleId: testId(1), customerId }),
      payment(12, 'settlement', 700, 30, { customerId }),
    ],
  };
  const plan = computeCreditOffsetPlan({ customerId, ...rows, paymentAllocations: [] });
  expect(plan).toMatchObject({ creditBalance: 700, outstandingBalance: 1_100, amount: 700 });

  const offsets = { pairs: plan.allocations, sales: rows.sales, offsetAt: 40, fallbackStoreId: null };
  const paymentAllocations = toCreditOffsetAllocationRecords(offsets);
  expect(customerBalance(customerId, { ...rows, paymentAllocations })).toMatchObject({
    outstandingBalance: 400,
    creditBalance: 0,
  });
});
