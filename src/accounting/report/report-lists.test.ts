import { expect, test } from 'vitest';
import {
  sampleId,
  sampleMovement,
  samplePayment,
  sampleProduct,
  sampleSale,
  sampleSaleLine,
  sampleVariant,
} from '../../domain/commands/sample-records';
import { countMovementDays } from './movement-days';
import { sampleExpense } from './report-fixtures';
import { periodRangeForPreset } from './report-periods';
import { buildReportSummary } from './report-summary';
import type { ReportSummaryInput } from './report-summary-types';
import { buildMovementFigures } from './stock-figures';

const goods = {
  range: periodRangeForPreset('all', '2026-12-31'),
  products: [sampleProduct()],
  variants: [sampleVariant({ color: 'Синий' })],
  locale: 'ru',
} as const;

const report = (rows: Partial<ReportSummaryInput>) =>
  buildReportSummary({
    ...goods,
    sales: [],
    saleLines: [],
    payments: [],
    customers: [],
    ...rows,
  });

test('goods are listed by what stayed sold; what came back lowers the pieces', () => {
  const [sold, returned] = [sampleId(21), sampleId(22)];
  const known = sampleVariant().id;
  const [unknown, cameBack] = [sampleId(31), sampleId(32)];
  const line = (saleId: string, variantId: string, quantity: number) =>
    sampleSaleLine({ saleId, variantId, quantity, lineTotal: quantity * 1_000 });
  const { topSoldVariants, totalSoldQuantity } = report({
    sales: [sampleSale({ id: sold }), sampleSale({ id: returned, saleType: 'return', originType: 'return' })],
    saleLines: [
      line(sold, unknown, 2),
      line(sold, known, 9),
      line(sold, cameBack, 3),
      line(returned, cameBack, 5),
    ],
  });
  expect(
    topSoldVariants?.map((row) => [row.productLabel, row.variantLabel, row.quantityLabel, row.totalLabel]),
  ).toEqual([
    ['Куртка', 'Синий', '9 шт.', '9 000 сум'],
    ['Неизвестный товар', '', '2 шт.', '2 000 сум'],
  ]);
  expect(totalSoldQuantity).toBe(9);
});

test('a category is one whatever the spelling of its name, and is called as it was last', () => {
  const { expenseCategoryRows } = report({
    expenses: [
      sampleExpense({ id: sampleId(21), categoryLabel: 'УЧЁТ', createdAt: 2 }),
      sampleExpense({ id: sampleId(22), categoryLabel: ' учет ', createdAt: 1 }),
      sampleExpense({ id: sampleId(23), categoryLabel: 'Аренда', amount: 50_000 }),
    ],
    moneyConfig: { currency: 'KGS', label: 'сом', priceStep: 1, costRoundingStep: 1 },
  });
  expect(
    expenseCategoryRows.map((row) => [row.categoryLabel, row.expenseCountLabel, row.amountLabel]),
  ).toEqual([
    ['Аренда', '1 запись', '50 000 сом'],
    ['УЧЁТ', '2 записи', '10 000 сом'],
  ]);
});

test('a seller is one whatever his name was, and is called as on his newest sale', () => {
  const seller = { finalizedByUserId: sampleId(41), finalizedByRole: 'seller' } as const;
  const { sellerRows } = report({
    sales: [
      sampleSale({ id: sampleId(21), finalizedAt: 2, ...seller, finalizedByUsername: 'Азиз' }),
      sampleSale({ id: sampleId(22), finalizedAt: 1, ...seller, finalizedByUsername: 'Азизбек' }),
      sampleSale({ id: sampleId(23) }),
    ],
  });
  expect(sellerRows.map((row) => [row.sellerLabel, row.salesCountLabel])).toEqual([
    ['Азиз · продавец', '2 чека'],
    ['Без автора', '1 чек'],
  ]);
});

test('a method that only paid out stands last, below zero; a settlement voided elsewhere counts nowhere', () => {
  const voided = samplePayment({ id: sampleId(23), amount: 900 });
  const { collectedByMethodRows, settlementCustomerRows } = report({
    payments: [
      samplePayment({ id: sampleId(21), kind: 'credit-payout', amount: 100 }),
      samplePayment({ id: sampleId(22), method: 'card', amount: 50 }),
      voided,
    ],
    voidedSettlementPaymentIds: [voided.id],
  });
  expect(collectedByMethodRows.map((row) => [row.methodLabel, row.amountLabel])).toEqual([
    ['Карта', '50 сум'],
    ['Наличные', '-100 сум'],
  ]);
  expect(settlementCustomerRows).toMatchObject([
    { customerName: 'Клиент', paymentCountLabel: '1 погашение' },
  ]);
});

test('the newest movements say what was moved and why', () => {
  const counted = { movementType: 'adjustment', countedOnHand: 4, quantityDelta: -2, note: 'дырка' } as const;
  const movements = [sampleMovement({ ...counted, reason: 'damage' }), sampleMovement(), sampleMovement()];
  const { recentMovementRows, movementSummaryRows } = buildMovementFigures(
    { ...goods, days: countMovementDays(movements), newest: movements },
    'ru',
  );
  expect(recentMovementRows.slice(0, 2)).toMatchObject([
    { deltaLabel: '-2 шт.', detailLabel: 'Фактический остаток: 4 шт. Причина: Брак. Примечание: дырка' },
    { deltaLabel: '+10 шт.', detailLabel: '22.12.2026' },
  ]);
  expect(movementSummaryRows.map((row) => [row.movementLabel, row.countLabel, row.quantityLabel])).toEqual([
    ['Приход товара', '2 записи', '+20 шт.'],
    ['Корректировка остатка', '1 запись', '-2 шт.'],
  ]);
});
