import { describe, expect, test } from 'vitest';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import type { Sale } from '../../domain/records/sales';
import { testId } from '../../store/test-device';
import { allocation, debtProjection, payment, sale } from '../accounting-fixtures';
import { computeCreditOffsetPlan } from './credit-offset-rules';
import {
  offsetCreditAgainstDebt,
  projectDebtAfterReplacement,
  projectDebtAfterSale,
  projectDebtAfterVoid,
} from './debt-projection-rules';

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

test.each<{ name: string; replacementCustomerId: string; after: Balance[] }>([
  { name: 'the same customer', replacementCustomerId: customerId, after: [[110, 0]] },
  {
    name: 'another customer',
    replacementCustomerId: testId(99),
    after: [
      [0, 10],
      [120, 0],
    ],
  },
])('a correction for $name', ({ replacementCustomerId, after }) => {
  const source = projectionOf([90, 0]);
  const projections = projectDebtAfterReplacement({
    sourceProjection: source,
    replacementProjection:
      replacementCustomerId === customerId ? source : projectionOf([0, 0], replacementCustomerId),
    sourceSale: sale(1, 100, 10),
    sourceOutstandingAmount: 70,
    sourceCreditReleaseAmount: 30,
    replacementSale: sale(2, 120, 20, { customerId: replacementCustomerId }),
    replacementPayment: null,
    replacementPaymentAllocations: [],
  });
  expect(projections.map(balanceOf)).toEqual(after);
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
