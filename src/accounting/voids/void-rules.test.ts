import { describe, expect, test } from 'vitest';
import { sampleMovement, sampleSaleLine, sampleVariant } from '../../domain/commands/sample-records';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { Sale } from '../../domain/records/sales';
import { testId } from '../../store/test-device';
import { allocation, payment, sale } from '../accounting-fixtures';
import type { VoidBlockingCode } from './void-blocking';
import { previewSaleVoid, type SaleVoidRows } from './void-rules';

const soldAt = 100;
const ofSale = { saleId: testId(1) };
const line = sampleSaleLine({ saleId: testId(1), quantity: 5 });
const movement = sampleMovement({ movementType: 'sale', quantityDelta: -5, refSaleId: testId(1) });
const returned = {
  ...movement,
  movementType: 'return' as const,
  quantityDelta: 5,
  lotId: testId(3),
  locationId: testId(4),
};

interface Case {
  name: string;
  sale?: Partial<Sale>;
  payments?: Payment[];
  allocations?: PaymentAllocation[];
  rows?: Partial<SaleVoidRows>;
  blocked?: VoidBlockingCode;
  /** What a void that goes through does to money: reversed payment, credit given back, credit taken back. */
  money?: [original: string | null, released: [string, number][], cancelled: number];
}

function previewOf({ sale: fields, payments = [], allocations = [], rows }: Case) {
  return previewSaleVoid({
    sale: sale(1, 100, soldAt, fields),
    saleLines: [line],
    payments,
    paymentAllocations: allocations,
    stockMovements: [movement],
    ...rows,
  });
}

function check(row: Case): void {
  const preview = previewOf(row);
  expect(preview.eligibility.blockingCode).toBe(row.blocked ?? null);
  if (!row.money) return;
  expect([
    preview.originalPayment?.id ?? null,
    preview.debtCreditReleases.map((release) => [release.payment.id, release.amount]),
    preview.customerCreditCancelAmount,
  ]).toEqual(row.money);
}

describe('a sale', () => {
  const cash = payment(11, 'sale-time', 100, soldAt, ofSale);
  const earlierCredit = payment(12, 'settlement', 100, 50);

  test.each<Case>([
    { name: 'unpaid', money: [null, [], 0] },
    {
      name: 'paid when it was made',
      sale: { paidTotal: 100 },
      payments: [cash],
      allocations: [allocation(11, 1, 100, soldAt)],
      money: [testId(11), [], 0],
    },
    {
      name: 'paid before payments were allocated',
      sale: { paidTotal: 100 },
      payments: [cash],
      money: [testId(11), [], 0],
    },
    {
      name: 'paid with earlier credit and money',
      sale: { paidTotal: 100 },
      payments: [{ ...cash, amount: 60 }, earlierCredit],
      allocations: [allocation(12, 1, 40, soldAt), allocation(11, 1, 60, soldAt)],
      money: [testId(11), [[testId(12), 40]], 0],
    },
    {
      name: 'paid afterwards with credit of a return',
      payments: [payment(13, 'return-debt-offset', 80, 120, { saleId: testId(2) })],
      allocations: [allocation(13, 1, 80, 130)],
      money: [null, [[testId(13), 80]], 0],
    },
    {
      name: 'voided, its rows gone',
      sale: { status: 'voided' },
      rows: { saleLines: [] },
      blocked: 'already-voided',
    },
    { name: 'a reversal', sale: { status: 'void-reversal' }, blocked: 'reversal-cannot-be-voided' },
    {
      name: 'of a merged product, its movements gone',
      rows: {
        productVariants: [sampleVariant({ id: line.variantId, mergedIntoVariantId: testId(8) })],
        stockMovements: [],
      },
      blocked: 'merged-product',
    },
    { name: 'without lines', rows: { saleLines: [] }, blocked: 'sale-lines-missing' },
    { name: 'without movements', rows: { stockMovements: [] }, blocked: 'stock-movements-missing' },
    {
      name: 'with movements of another kind in the wrong direction',
      rows: { stockMovements: [returned] },
      blocked: 'stock-movement-type-changed',
    },
    {
      name: 'that brought goods',
      rows: { stockMovements: [{ ...movement, quantityDelta: 5 }] },
      blocked: 'stock-movement-direction-invalid',
    },
    {
      name: 'that took fewer pieces than it sold',
      rows: { stockMovements: [{ ...movement, quantityDelta: -3 }] },
      blocked: 'stock-movement-mismatch',
    },
    {
      name: 'settled later and reversed',
      payments: [payment(12, 'settlement', 50, 150), payment(13, 'void-reversal', 50, 160, ofSale)],
      allocations: [allocation(12, 1, 50, 150), allocation(13, 1, 50, 160)],
      blocked: 'later-debt-settlement',
    },
    {
      name: 'reversed',
      payments: [payment(13, 'void-reversal', 50, 160, ofSale)],
      allocations: [allocation(13, 1, 50, 160)],
      blocked: 'already-has-reversal',
    },
    {
      name: 'that a voided return had paid',
      payments: [payment(13, 'void-reversal', 50, 160, { saleId: testId(2) })],
      allocations: [allocation(13, 1, 50, 160)],
      blocked: 'voided-return-offset',
    },
    {
      name: 'paid in another store',
      allocations: [allocation(12, 1, 50, soldAt)],
      blocked: 'payment-history-unavailable',
    },
    {
      name: 'paid for with another sale',
      sale: { paidTotal: 100 },
      payments: [cash],
      allocations: [allocation(11, 1, 60, soldAt), allocation(11, 2, 40, soldAt)],
      blocked: 'payment-shared-across-sales',
    },
    {
      name: 'that took more money than its total',
      sale: { paidTotal: 100 },
      payments: [{ ...cash, amount: 130 }],
      allocations: [allocation(11, 1, 100, soldAt)],
      blocked: 'payment-amount-mismatch',
    },
    {
      name: 'that a return has paid',
      payments: [payment(13, 'return-debt-offset', 80, 120, { saleId: testId(2) })],
      allocations: [allocation(13, 1, 80, 120)],
      blocked: 'unsupported-unpaid-payment-history',
    },
  ])('$name', check);

  test('gives credit back after every allocation of the sale', () => {
    const { debtCreditReleases } = previewOf({
      name: '',
      sale: { paidTotal: 40 },
      payments: [earlierCredit],
      allocations: [allocation(12, 1, 40, soldAt), { ...allocation(12, 1, 10, 900), id: testId(5) }],
    });
    expect(debtCreditReleases).toMatchObject([{ amount: 50, notBefore: 901 }]);
  });
});

describe('a return', () => {
  const refund = payment(11, 'return-cash', 100, soldAt, ofSale);
  const offset = payment(11, 'return-debt-offset', 100, soldAt, ofSale);
  const debt = sale(2, 70, 50);
  const debtPaid = allocation(11, 2, 70, soldAt);
  const customerRows = (...more: Payment[]) => ({
    customerAccountingRows: {
      sales: [debt, sale(1, 100, soldAt, { saleType: 'return', originType: 'return' })],
      payments: [offset, ...more],
      paymentAllocations: [debtPaid],
    },
  });
  const asReturn = (row: Case): Case => ({
    ...row,
    sale: { saleType: 'return', originType: 'return' },
    rows: { stockMovements: [returned], currentStockMovements: [returned], ...row.rows },
  });

  test.each<Case>([
    { name: 'in money', payments: [refund], money: [testId(11), [], 0] },
    {
      name: 'whose goods are sold again',
      payments: [refund],
      rows: { currentStockMovements: [returned, { ...returned, quantityDelta: -1 }] },
      blocked: 'return-stock-unavailable',
    },
    {
      name: 'whose lot moved away while other pieces came',
      payments: [refund],
      rows: {
        currentStockMovements: [
          returned,
          { ...returned, quantityDelta: -5 },
          { ...returned, lotId: testId(9), quantityDelta: 9 },
        ],
      },
      blocked: 'return-stock-unavailable',
    },
    {
      name: 'that paid 70 of debt and left 30 as credit',
      payments: [offset],
      allocations: [debtPaid],
      rows: customerRows(),
      money: [testId(11), [], 30],
    },
    {
      name: 'whose credit was handed out',
      payments: [offset],
      allocations: [debtPaid],
      rows: customerRows(payment(12, 'credit-payout', 20, 200)),
      blocked: 'return-credit-paid-out',
    },
    {
      name: 'that left credit, without the rows of the customer',
      payments: [offset],
      allocations: [debtPaid],
      blocked: 'payment-history-unavailable',
    },
    {
      name: 'reversed',
      payments: [refund, payment(12, 'void-reversal', 100, 200, ofSale)],
      blocked: 'return-already-has-reversal',
    },
    { name: 'without a refund', blocked: 'return-payment-count-unsupported' },
    {
      name: 'refunded in part',
      payments: [{ ...refund, amount: 99 }],
      blocked: 'return-payment-amount-mismatch',
    },
    {
      name: 'that pays itself',
      payments: [offset],
      allocations: [allocation(11, 1, 100, soldAt)],
      blocked: 'return-debt-allocation-points-to-return',
    },
    {
      name: 'that paid more debt than it was worth',
      payments: [offset],
      allocations: [allocation(11, 2, 130, soldAt)],
      blocked: 'return-debt-allocation-mismatch',
    },
  ])('$name', (row) => check(asReturn(row)));
});

describe('a debt entry', () => {
  const settled = payment(12, 'settlement', 30, 150);
  const offset = payment(13, 'return-debt-offset', 40, 160, { saleId: testId(2) });
  const asEntry = (row: Case): Case => ({
    ...row,
    sale: { originType: 'opening-balance', ...row.sale },
    rows: { saleLines: [], stockMovements: [], ...row.rows },
  });

  test.each<Case>([
    { name: 'unpaid', money: [null, [], 0] },
    {
      name: 'that a settlement paid in part',
      payments: [settled],
      allocations: [allocation(12, 1, 30, 150)],
      money: [null, [[testId(12), 30]], 0],
    },
    {
      name: 'whose settlement was voided',
      payments: [
        settled,
        payment(14, 'void-reversal', 30, 170, { ...ofSale, note: `settlement-void:${testId(12)}` }),
      ],
      allocations: [allocation(12, 1, 30, 150), allocation(14, 1, 30, 170)],
      money: [null, [], 0],
    },
    {
      name: 'that a return paid',
      payments: [offset],
      allocations: [allocation(13, 1, 40, 160)],
      blocked: 'debt-entry-return-offset',
    },
    {
      name: 'whose return was voided',
      payments: [offset, payment(14, 'void-reversal', 40, 170, { saleId: testId(2) })],
      allocations: [allocation(13, 1, 40, 160), allocation(14, 1, 40, 170)],
      money: [null, [], 0],
    },
    {
      name: 'reversed by nobody knows what',
      payments: [payment(14, 'void-reversal', 40, 170, ofSale)],
      allocations: [allocation(14, 1, 40, 170)],
      blocked: 'debt-entry-payment-history-unsupported',
    },
    { name: 'with goods', rows: { stockMovements: [movement] }, blocked: 'debt-entry-has-items' },
    { name: 'from an import', sale: { note: 'Стартовый долг (импорт)' }, blocked: 'opening-balance' },
  ])('$name', (row) => check(asEntry(row)));
});

test('a sale that is not there is an error', () => {
  expect(() => previewOf({ name: '', rows: { sale: null } })).toThrow('Продажа не найдена.');
});
