import { expect, test } from 'vitest';
import type { Payment } from '../../domain/records/payments';
import type { Sale } from '../../domain/records/sales';
import { testId } from '../../store/test-device';
import { allocation, balanceOf, payment, sale } from '../accounting-fixtures';
import { findVoidedSettlementIds } from '../ledger/voided-payments';
import {
  buildSettlementVoidRecords,
  previewSettlementVoid,
  type SettlementVoidBlockingCode,
  type SettlementVoidRows,
} from './settlement-void-rules';

const settlement = payment(11, 'settlement', 100, 1_000);
const customerId = settlement.customerId ?? '';

function rowsOf(
  paid: [saleNumber: number, amount: number][],
  { payments = [], ofSale = {} }: { payments?: Payment[]; ofSale?: Partial<Sale> } = {},
): SettlementVoidRows {
  return {
    payment: settlement,
    allPayments: [settlement, ...payments],
    paymentAllocations: paid.map(([number, amount]) => allocation(11, number, amount, 1_000 + number)),
    sales: paid.map(([number]) => sale(number, 100, 10, ofSale)),
  };
}

test.each<{ name: string; paid: [number, number][]; reversed: number[] }>([
  {
    name: 'two sales',
    paid: [
      [1, 60],
      [2, 40],
    ],
    reversed: [60, 40],
  },
  { name: 'one sale, the rest is credit', paid: [[1, 70]], reversed: [70, 30] },
  { name: 'nothing', paid: [], reversed: [100] },
])('a settlement that paid $name is taken back as $reversed', ({ paid, reversed }) => {
  const rows = rowsOf(paid);
  expect(previewSettlementVoid(rows).eligibility.canVoid).toBe(true);
  // This phone's clock is behind the one that took the money.
  const records = buildSettlementVoidRecords({ ...rows, now: 500 });
  expect(records.reversalPayments.map(({ amount, createdAt }) => [amount, createdAt])).toEqual(
    reversed.map((amount, index) => [amount, 1_001 + index]),
  );

  const after = {
    sales: rows.sales,
    payments: [...rows.allPayments, ...records.reversalPayments],
    paymentAllocations: [...rows.paymentAllocations, ...records.reversalPaymentAllocations],
  };
  expect(balanceOf(customerId, after)).toEqual({ debt: 100 * paid.length, credit: 0 });
  expect(findVoidedSettlementIds(after)).toEqual(new Set([settlement.id]));
  expect(previewSettlementVoid({ ...rows, ...after, allPayments: after.payments }).eligibility.canVoid).toBe(
    false,
  );
});

const reversalNote = { saleId: testId(1), note: `settlement-void:${settlement.id}` };

test.each<{ name: string; rows: SettlementVoidRows; code: SettlementVoidBlockingCode | null }>([
  {
    name: 'no settlement',
    rows: { ...rowsOf([[1, 100]]), payment: { ...settlement, kind: 'sale-time', customerId: null } },
    code: 'wrong-payment-kind',
  },
  {
    name: 'nobody’s settlement',
    rows: { ...rowsOf([[1, 100]]), payment: { ...settlement, customerId: null } },
    code: 'customer-missing',
  },
  { name: 'a sale that is gone', rows: { ...rowsOf([[1, 100]]), sales: [] }, code: 'sale-missing' },
  {
    name: 'a sale of somebody else',
    rows: rowsOf([[1, 100]], { ofSale: { customerId: testId(99), status: 'voided' } }),
    code: 'sale-missing',
  },
  { name: 'a voided sale', rows: rowsOf([[1, 100]], { ofSale: { status: 'voided' } }), code: 'sale-voided' },
  { name: 'a return', rows: rowsOf([[1, 100]], { ofSale: { saleType: 'return' } }), code: 'sale-invalid' },
  {
    name: 'more than its amount',
    rows: rowsOf([
      [1, 70],
      [2, 40],
    ]),
    code: 'allocation-overflow',
  },
  {
    name: 'credit that was handed out',
    rows: rowsOf([[1, 70]], { payments: [payment(12, 'credit-payout', 20, 2_000)] }),
    code: 'credit-consumed',
  },
  {
    name: 'a reversal',
    rows: rowsOf([[1, 100]], { payments: [payment(12, 'void-reversal', 100, 2_000, reversalNote)] }),
    code: 'already-voided',
  },
  {
    name: 'a reversal from before it',
    rows: rowsOf([[1, 100]], { payments: [payment(12, 'void-reversal', 100, 1_000, reversalNote)] }),
    code: null,
  },
])('a settlement with $name: $code', ({ rows, code }) => {
  expect(previewSettlementVoid(rows).eligibility.blockingCode).toBe(code);
});
