import { describe, expect, test } from 'vitest';
import type { Payment } from '../../domain/records/payments';
import type { Sale } from '../../domain/records/sales';
import { testId } from '../../store/test-device';
import { allocation, balanceOf, payment, sale } from '../accounting-fixtures';
import { allocateCustomerCredit, creditUsableForSale } from './customer-credit';
import {
  type AccountingRows,
  allocateToOpenSales,
  checkSettlementAmount,
  computeSaleBalances,
  listOpenSales,
  primaryPaymentBySale,
} from './customer-ledger';

const customerId = sale(1, 1, 1).customerId ?? '';
const otherStore = { saleId: testId(9) };

function rows(
  sales: Sale[],
  payments: Payment[] = [],
  paymentAllocations: AccountingRows['paymentAllocations'] = [],
): AccountingRows {
  return { sales, payments, paymentAllocations };
}

describe('what a customer owes and holds', () => {
  test.each<{ name: string; ledger: AccountingRows; debt: number; credit: number }>([
    {
      name: 'an overpaid settlement leaves its rest as credit',
      ledger: rows([sale(1, 100, 10)], [payment(11, 'settlement', 150, 20)], [allocation(11, 1, 100, 20)]),
      debt: 0,
      credit: 50,
    },
    {
      name: 'a payment without any allocation pays its own sale',
      ledger: rows([sale(1, 100, 10)], [payment(11, 'sale-time', 70, 10, { saleId: testId(1) })]),
      debt: 30,
      credit: 0,
    },
    {
      name: 'it is credit where another payment is allocated to that sale',
      ledger: rows(
        [sale(1, 100, 10)],
        [payment(11, 'sale-time', 70, 10, { saleId: testId(1) }), payment(12, 'settlement', 20, 20)],
        [allocation(12, 1, 20, 20)],
      ),
      debt: 80,
      credit: 70,
    },
    {
      name: 'money taken with a sale that a discount made free stays with the customer',
      ledger: rows([sale(1, 0, 10)], [payment(11, 'sale-time', 500, 10, { saleId: testId(1) })]),
      debt: 0,
      credit: 500,
    },
    {
      name: 'a voided sale whose payment had no allocation leaves nothing',
      ledger: rows(
        [sale(1, 1_000, 10, { status: 'voided' })],
        [
          payment(11, 'sale-time', 1_000, 10, { saleId: testId(1) }),
          payment(12, 'void-reversal', 1_000, 20, { saleId: testId(1) }),
        ],
        [allocation(12, 1, 1_000, 20)],
      ),
      debt: 0,
      credit: 0,
    },
    {
      name: 'an allocation whose payment is not here counts nothing',
      ledger: rows([sale(1, 100, 10)], [], [allocation(11, 1, 60, 20)]),
      debt: 100,
      credit: 0,
    },
    {
      name: 'a voided sale and a return owe nothing, whatever is allocated to them',
      ledger: rows([sale(1, 100, 10, { status: 'voided' }), sale(2, 100, 10, { saleType: 'return' })]),
      debt: 0,
      credit: 0,
    },
    {
      name: 'a payout takes the oldest credit, and never credit that came later',
      ledger: rows(
        [],
        [
          payment(11, 'settlement', 50, 10),
          payment(12, 'settlement', 20, 20),
          payment(13, 'credit-payout', 80, 30),
          payment(14, 'settlement', 5, 30),
        ],
      ),
      debt: 0,
      credit: 5,
    },
    {
      name: 'a cancelled payout never was',
      ledger: rows(
        [],
        [
          payment(11, 'settlement', 50, 10),
          payment(12, 'credit-payout', 30, 20),
          payment(13, 'void-reversal', 30, 30, { note: `credit-payout-void:${testId(12)}` }),
        ],
      ),
      debt: 0,
      credit: 50,
    },
    {
      name: 'the credit reversal of a settlement takes only the credit of that settlement',
      ledger: rows(
        [],
        [
          payment(11, 'settlement', 50, 10),
          payment(12, 'settlement', 20, 20),
          payment(13, 'void-reversal', 60, 30, { note: `credit-reversal:${testId(12)}` }),
        ],
      ),
      debt: 0,
      credit: 50,
    },
    {
      name: 'credit spent on a sale comes back when that sale is voided',
      ledger: rows(
        [sale(1, 100, 20, { status: 'voided' })],
        [
          payment(11, 'settlement', 100, 10),
          payment(12, 'void-reversal', 100, 30, {
            saleId: testId(1),
            note: `sale-correction-credit:${testId(11)}`,
          }),
        ],
        [allocation(11, 1, 100, 20), allocation(12, 1, 100, 30)],
      ),
      debt: 0,
      credit: 100,
    },
    {
      name: 'the void of a return takes back what the return left as credit, and reopens the debt it paid',
      ledger: rows(
        [sale(1, 60, 10), sale(2, 100, 20, { saleType: 'return', status: 'voided' })],
        [
          payment(11, 'return-debt-offset', 100, 20, { saleId: testId(2) }),
          payment(12, 'void-reversal', 100, 30, { saleId: testId(2) }),
        ],
        [allocation(11, 1, 60, 20), allocation(12, 1, 60, 30)],
      ),
      debt: 60,
      credit: 0,
    },
  ])('$name', ({ ledger, debt, credit }) => {
    expect(balanceOf(customerId, ledger)).toEqual({ debt, credit });
  });
});

test('a sale is never paid below nothing or beyond its total', () => {
  const balances = computeSaleBalances(
    rows(
      [sale(1, 100, 10), sale(2, 100, 10)],
      [payment(11, 'settlement', 300, 20), payment(12, 'void-reversal', 50, 30, otherStore)],
      [allocation(11, 1, 130, 20), allocation(12, 2, 50, 30)],
    ),
  );
  expect(balances.map(({ paidAmount, outstandingAmount }) => [paidAmount, outstandingAmount])).toEqual([
    [100, 0],
    [0, 100],
  ]);
});

test('money pays the oldest business day first, or in the order of entry', () => {
  const openSales = listOpenSales(
    rows([
      sale(1, 100, 30, { dayKey: '2026-12-20' }),
      sale(3, 100, 10, { dayKey: '2026-12-22' }),
      sale(2, 100, 10, { dayKey: '2026-12-22' }),
    ]),
  );
  const paid = (order: 'business-date' | 'entry-time', paymentAmount: number) =>
    allocateToOpenSales({ paymentAmount, openSales, order }).map(({ saleId, amount }) => [saleId, amount]);
  expect(paid('business-date', 150)).toEqual([
    [testId(1), 100],
    [testId(2), 50],
  ]);
  expect(paid('entry-time', 1_000)).toEqual([
    [testId(2), 100],
    [testId(3), 100],
    [testId(1), 100],
  ]);
  expect(() => paid('entry-time', -1)).toThrow('Сумма оплаты должна быть целым числом и не меньше нуля.');
});

test('credit is spent oldest first, and covers less when there is not enough', () => {
  const creditBalances = [
    { paymentId: 'new', createdAt: 2, availableAmount: 200 },
    { paymentId: 'empty', createdAt: 0, availableAmount: 0 },
    { paymentId: 'old', createdAt: 1, availableAmount: 100 },
  ];
  expect(allocateCustomerCredit({ amountToApply: 500, creditBalances })).toEqual([
    { paymentId: 'old', amount: 100 },
    { paymentId: 'new', amount: 200 },
  ]);
});

test.each([
  { creditBalance: 100, outstandingBalance: 30, usable: 70 },
  { creditBalance: 100, outstandingBalance: -20, usable: 100 },
  { creditBalance: 30, outstandingBalance: 50, usable: 0 },
])(
  'credit $creditBalance beside debt $outstandingBalance leaves $usable for a sale',
  ({ usable, ...balance }) => {
    expect(creditUsableForSale(balance)).toBe(usable);
  },
);

test('a settlement needs an amount and a method, in this order', () => {
  const check = (paymentAmount: number, totalOutstanding: number, paymentMethod: 'cash' | null = 'cash') =>
    checkSettlementAmount({ paymentAmount, totalOutstanding, paymentMethod });
  expect(check(150, 100)).toMatchObject({ remainingOutstanding: 0, createdCreditAmount: 50 });
  expect(() => check(1.5, -1, null)).toThrow('Сумма оплаты должна быть целым числом и не меньше нуля.');
  expect(() => check(0, -1, null)).toThrow('Долг должен быть целым числом и не меньше нуля.');
  expect(() => check(0, 100, null)).toThrow('Сумма оплаты должна быть больше нуля.');
  expect(() => check(1, 100, null)).toThrow('Выберите способ оплаты.');
});

test('its own payment stands for a sale, its refund for a return, before any reversal', () => {
  const ofSale = { saleId: testId(1) };
  const ofReturn = { saleId: testId(2) };
  const primary = primaryPaymentBySale({
    sales: [sale(1, 100, 10), sale(2, 100, 10, { saleType: 'return' })],
    payments: [
      payment(11, 'settlement', 100, 1, ofSale),
      payment(12, 'void-reversal', 100, 2, ofSale),
      payment(13, 'sale-time', 100, 3, ofSale),
      payment(14, 'void-reversal', 100, 1, ofReturn),
      payment(15, 'return-cash', 100, 3, ofReturn),
      payment(16, 'return-debt-offset', 100, 3, ofReturn),
    ],
  });
  expect([...primary].map(([saleId, { id }]) => [saleId, id])).toEqual([
    [testId(1), testId(13)],
    [testId(2), testId(15)],
  ]);
});
