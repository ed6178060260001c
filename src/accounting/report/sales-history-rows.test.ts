import { expect, test } from 'vitest';
import {
  sampleId,
  samplePayment,
  samplePaymentAllocation,
  sampleSale,
  sampleSaleLine,
  sampleVoidedSales,
} from '../../domain/commands/sample-records';
import { settlementVoidNote } from '../../domain/records/payment-links';
import type { Payment } from '../../domain/records/payments';
import type { Sale, SaleLine } from '../../domain/records/sales';
import { buildStaffNameDirectory } from '../ledger/finalizer';
import { periodRangeForPreset } from './report-periods';
import { buildSalesHistoryRows, type SalesHistoryInput } from './sales-history-rows';

const always = periodRangeForPreset('all', '2026-12-31');

function historyOf(sales: readonly Sale[], rows: Partial<SalesHistoryInput> = {}) {
  return buildSalesHistoryRows({
    range: always,
    sales,
    saleLines: [],
    payments: [],
    customers: [],
    staffNames: buildStaffNameDirectory([]),
    locale: 'ru',
    ...rows,
  });
}

const paidBy = (kind: Payment['kind'], amount = 60) =>
  samplePayment({ kind, amount, saleId: sampleSale().id });
const returned: Partial<Sale> = { saleType: 'return', originType: 'return', debtRemaining: 0 };
const voidedSale = sampleVoidedSales().originalSale;

test.each<{ debt: string; paid: string; sale: Sale; payment: Payment | null }>([
  {
    debt: 'Долг 40 сум',
    paid: 'Наличные · 60 сум',
    sale: sampleSale({ debtRemaining: 40 }),
    payment: paidBy('sale-time'),
  },
  {
    debt: 'Оплачено полностью',
    paid: 'Не зафиксировано',
    sale: sampleSale({ debtRemaining: 0 }),
    payment: null,
  },
  { debt: 'Аннулирована', paid: 'Не зафиксировано', sale: voidedSale, payment: paidBy('void-reversal') },
  {
    debt: 'Аннулирована',
    paid: 'Наличные · 60 сум',
    sale: { ...voidedSale, ...returned },
    payment: paidBy('return-cash'),
  },
  {
    debt: 'Выдано клиенту',
    paid: 'Наличные · 60 сум',
    sale: sampleSale(returned),
    payment: paidBy('return-cash'),
  },
  {
    debt: 'Вычтено из долга',
    paid: 'В счёт долга · 60 сум',
    sale: sampleSale(returned),
    payment: paidBy('return-debt-offset'),
  },
  { debt: 'Возврат', paid: 'Не зафиксировано', sale: sampleSale(returned), payment: null },
])('a sale reads "$debt", "$paid"', ({ debt, paid, sale, payment }) => {
  const [row] = historyOf([sale], { payments: payment ? [payment] : [] });
  expect(row).toMatchObject({
    debtLabel: debt,
    initialPaymentLabel: paid,
    hasOutstandingDebt: debt.startsWith('Долг'),
  });
});

test('what a customer paid later is no longer owed', () => {
  const sale = sampleSale({ total: 100, debtRemaining: 100 });
  const settlement = samplePayment({ amount: 70 });
  const saleBalanceRows = {
    payments: [settlement],
    paymentAllocations: [samplePaymentAllocation({ amount: 70 })],
  };
  expect(historyOf([sale], { saleBalanceRows })).toMatchObject([{ debtLabel: 'Долг 30 сум' }]);
});

test('what ties a reversal to its payment is no comment on the sale', () => {
  const reversal = samplePayment({
    kind: 'void-reversal',
    saleId: sampleSale().id,
    note: settlementVoidNote(sampleId(9)),
  });
  expect(historyOf([sampleSale()], { payments: [reversal] })).toMatchObject([{ paymentNoteLabel: null }]);
});

test('the newest come first, without debt entries and the records of voids', () => {
  const sales = [
    sampleSale({ id: sampleId(21), finalizedAt: 1 }),
    sampleSale({ id: sampleId(22), finalizedAt: 5 }),
    sampleSale({ id: sampleId(23), finalizedAt: 5 }),
    sampleSale({ id: sampleId(24), finalizedAt: 9, originType: 'opening-balance' }),
    sampleVoidedSales().reversalSale,
  ];
  expect(historyOf(sales).map(({ id }) => id)).toEqual([sampleId(22), sampleId(23), sampleId(21)]);
});

const line = (quantity: number, price: number, fields: Partial<SaleLine> = {}) =>
  sampleSaleLine({
    id: sampleId(30 + quantity),
    quantity,
    baseUnitPrice: 10_000,
    finalUnitPrice: price,
    lineTotal: quantity * price,
    ...fields,
  });

test.each<{ name: string; sale: Partial<Sale>; lines: SaleLine[]; receipt: (string | null)[] }>([
  {
    name: 'a discount on the whole sale',
    sale: { subtotal: 100_000, total: 90_000 },
    lines: [line(10, 10_000, { colorNote: 'синяя' })],
    receipt: ['100 000 сум', '10 000 сум', 'Куртка (синяя), 10 шт. по 10 000 сум: 100 000 сум'],
  },
  {
    name: 'an old discount, spread over the pieces',
    sale: { subtotal: 99_997, total: 99_997 },
    lines: [line(3, 9_999), line(7, 10_000)],
    receipt: ['100 000 сум', '3 сум', 'Куртка, 10 шт. по 10 000 сум: 100 000 сум'],
  },
  {
    name: 'two prices that merely differ',
    sale: { subtotal: 99_994, total: 99_994 },
    lines: [line(3, 9_998), line(7, 10_000)],
    receipt: [
      null,
      null,
      'Куртка, 3 шт. по 9 998 сум: 29 994 сум',
      'Куртка, 7 шт. по 10 000 сум: 70 000 сум',
    ],
  },
  {
    name: 'a return',
    sale: { ...returned, subtotal: 10_000, total: 10_000 },
    lines: [line(1, 10_000)],
    receipt: [null, null, 'Куртка, 1 шт. по 10 000 сум: -10 000 сум'],
  },
])('the receipt of $name', ({ sale, lines, receipt }) => {
  const [row] = historyOf([sampleSale(sale)], { saleLines: lines });
  expect([
    row?.subtotalLabel,
    row?.discountLabel,
    ...(row?.lines ?? []).map(
      ({ itemLabel, quantityLabel, finalUnitPriceLabel, lineTotalLabel }) =>
        `${itemLabel}, ${quantityLabel} по ${finalUnitPriceLabel}: ${lineTotalLabel}`,
    ),
  ]).toEqual(receipt);
});
