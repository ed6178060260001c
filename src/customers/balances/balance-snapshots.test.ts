import { expect, test } from 'vitest';
import { randomSource } from '../../../tests/random';
import { allocation, payment, sale } from '../../accounting/accounting-fixtures';
import { customerBalance } from '../../accounting/ledger/customer-balance';
import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import type { Payment, PaymentAllocation, PaymentKind } from '../../domain/records/payments';
import type { Sale } from '../../domain/records/sales';
import { testId } from '../../store/test-device';
import { computeBalanceHistory } from './balance-snapshots';

const customerId = sale(1, 1, 1).customerId ?? '';

function snapshotsOf(sales: Sale[], payments: Payment[], paymentAllocations: PaymentAllocation[] = []) {
  const { balanceSnapshots } = computeBalanceHistory({ customerId, sales, payments, paymentAllocations });
  return Object.fromEntries(
    [...balanceSnapshots].map(([id, { balanceBefore, balanceAfter }]) => [
      id.replace(/:.*?0*(\d+)$/, ' $1'),
      [balanceBefore, balanceAfter],
    ]),
  );
}

test('a voided sale raises the balance when it was made and lowers it when it was voided', () => {
  const voided = sale(1, 100, 10, { status: 'voided', voidedBySaleId: testId(2) });
  const record = sale(2, 100, 40, { status: 'void-reversal', voidsSaleId: testId(1) });
  expect(snapshotsOf([voided, record, sale(3, 30, 20)], [payment(11, 'settlement', 50, 50)])).toEqual({
    'sale 1': [0, 100],
    'sale 3': [100, 130],
    'sale 2': [130, 30],
    'payment 11': [30, -20],
  });
});

test('what was paid with a sale comes with it', () => {
  const paid = payment(11, 'sale-time', 40, 10, { saleId: testId(1) });
  expect(snapshotsOf([sale(1, 100, 10)], [paid], [allocation(11, 1, 40, 10)])).toEqual({ 'sale 1': [0, 60] });
});

test('a return, and its void, show what was owed before the payment that they make', () => {
  const returned = sale(2, 140, 20, { saleType: 'return', status: 'voided', voidedBySaleId: testId(4) });
  const record = sale(4, 140, 40, { saleType: 'return', status: 'void-reversal', voidsSaleId: testId(2) });
  const ofReturn = { saleId: testId(2) };
  const payments = [
    payment(11, 'return-debt-offset', 140, 20, ofReturn),
    payment(12, 'void-reversal', 140, 40, ofReturn),
  ];
  const offsets = [allocation(11, 1, 100, 20), allocation(12, 1, 100, 40)];
  expect(snapshotsOf([sale(1, 100, 10), returned, sale(3, 30, 30), record], payments, offsets)).toEqual({
    'sale 1': [0, 100],
    'payment 11': [100, -40],
    'sale 2': [100, -40],
    'sale 3': [-40, -10],
    'payment 12': [-10, 130],
    'sale 4': [-10, 130],
  });
});

/** The whole ledger anew with every record that was there at that time: slow, and right by definition. */
function balanceThen(rows: AccountingRows, isThere: (id: string) => boolean): number {
  const isVoidedLater = (sale: Sale) =>
    rows.sales.some(({ id }) => id === sale.voidedBySaleId && !isThere(id));
  const sales = rows.sales
    .filter(({ id }) => isThere(id))
    .map((sale) => (isVoidedLater(sale) ? { ...sale, status: 'finalized' as const } : sale));
  const { outstandingBalance, creditBalance } = customerBalance(customerId, {
    sales,
    payments: rows.payments.filter(({ id }) => isThere(id)),
    paymentAllocations: rows.paymentAllocations.filter(
      ({ saleId, paymentId }) => isThere(saleId) && isThere(paymentId),
    ),
  });
  return outstandingBalance - creditBalance;
}

test('whatever the records are, each balance is that of the whole ledger at that time', () => {
  for (let seed = 1; seed <= 150; seed += 1) {
    const rows = randomRecords(seed);
    const { balanceSnapshots } = computeBalanceHistory({ customerId, ...rows });
    const there = new Set<string>();
    for (const [event, { balanceAfter }] of balanceSnapshots) {
      const id = event.replace(/^\w+:/, '');
      there.add(id);
      for (const row of rows.payments) {
        if (row.kind === 'sale-time' && row.saleId === id) there.add(row.id);
      }
      expect(balanceAfter, `seed ${seed}, ${event}`).toBe(balanceThen(rows, (key) => there.has(key)));
    }
  }
});

const kinds: readonly PaymentKind[] = [
  'sale-time',
  'sale-time',
  'settlement',
  'settlement',
  'settlement',
  'return-cash',
  'return-debt-offset',
  'credit-payout',
  'void-reversal',
  'void-reversal',
];

/** More tangled than any shop: whatever can be linked is linked at random. */
function randomRecords(seed: number): AccountingRows {
  const random = randomSource(seed);
  const sales: Sale[] = [];
  for (let number = 1; number <= 12; number += 1) {
    const at = random.upTo(100);
    const saleType = random.pick(['wholesale', 'wholesale', 'return'] as const) ?? 'wholesale';
    const voided = random.upTo(3) === 0;
    sales.push(
      sale(number, 1 + random.upTo(100), at, {
        saleType,
        ...(voided && { status: 'voided', voidedBySaleId: testId(50 + number) }),
      }),
    );
    if (voided && random.upTo(4) > 0) {
      const fields = { status: 'void-reversal', voidsSaleId: testId(number), saleType } as const;
      sales.push(sale(50 + number, 1, at + random.upTo(60), fields));
    }
  }
  const payments: Payment[] = [];
  const paymentAllocations: PaymentAllocation[] = [];
  for (let number = 101; number <= 125; number += 1) {
    const kind = random.pick(kinds) ?? 'settlement';
    const target = random.pick(payments);
    const prefixes = ['credit-reversal:', 'credit-payout-void:', 'sale-correction-credit:'];
    const at = random.upTo(160);
    payments.push(
      payment(number, kind, 1 + random.upTo(120), at, {
        saleId: kind === 'sale-time' || random.upTo(2) === 0 ? testId(1 + random.upTo(12)) : null,
        note: kind === 'void-reversal' && target ? `${random.pick(prefixes)}${target.id}` : null,
      }),
    );
    const saleNumbers = new Set([1 + random.upTo(12), 1 + random.upTo(12)]);
    if (random.upTo(3) === 0) continue;
    for (const saleNumber of saleNumbers) {
      paymentAllocations.push(allocation(number, saleNumber, 1 + random.upTo(60), at));
    }
  }
  // Between all that, what a shop sells on most days: paid at once, or a part of it.
  for (let number = 31; number <= 36; number += 1) {
    const [at, paid] = [random.upTo(100), 1 + random.upTo(60)];
    sales.push(sale(number, 50, at));
    payments.push(payment(200 + number, 'sale-time', paid, at, { saleId: testId(number) }));
    paymentAllocations.push(allocation(200 + number, number, paid, at));
    if (random.upTo(3) === 0) paymentAllocations.push(allocation(101 + random.upTo(25), number, 5, at));
  }
  return { sales, payments, paymentAllocations };
}
