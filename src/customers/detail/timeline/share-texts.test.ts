import { expect, test } from 'vitest';
import { buildPaymentShareText, buildSaleShareText } from './share-texts';

const context = {
  customerName: 'Азиз ака',
  shopName: 'Ипподром, 214',
  customerBalance: 1_500_000,
  businessName: 'Карвон',
  locale: 'ru',
} as const;
const noon = Date.UTC(2026, 0, 5, 7);
const day = { dayKey: '2026-01-05', storeName: 'Чорсу' };

test('the receipt of a sale names the goods, the discount and all that is owed', () => {
  const text = buildSaleShareText({
    ...context,
    receipt: {
      ...day,
      saleId: 's',
      finalizedAt: noon,
      lines: [{ id: 'l', itemLabel: '2345 Лён', quantity: 10, unitPrice: 195_000, lineTotal: 1_950_000 }],
      subtotal: 1_950_000,
      total: 1_900_000,
      paidAmount: 400_000,
      outstandingAmount: 1_500_000,
    },
  });
  // A chat would break the numbers at plain blanks.
  expect(text).toContain('Итого: 1\u00a0900\u00a0000 сум');
  expect(text.replaceAll('\u00a0', ' ')).toBe(`Карвон · Чорсу
Чек от 05.01.2026, 12:00
Клиент: Азиз ака Ипподром, 214

1. 2345 Лён
   10 шт. × 195 000 = 1 950 000

Сумма товаров: 1 950 000 сум
Скидка: 50 000 сум
Итого: 1 900 000 сум
Оплачено: 400 000 сум
Долг по этой покупке: 1 500 000 сум

Общий долг: 1 500 000 сум`);
});

test.each([
  {
    allocations: [
      { id: 'a', label: 'Продажа 01.01.2026', amount: 100, remainingAfter: 0 },
      { id: 'b', label: null, amount: 50, remainingAfter: 20 },
    ],
    lines: [
      'В счёт покупок:',
      '1. Продажа 01.01.2026: 100 сум — оплачено полностью',
      '2. Покупка: 50 сум — осталось 20 сум',
      'В аванс клиента: 10 сум',
    ],
  },
  { allocations: null, lines: [] },
])('the receipt of a payment: $lines', ({ allocations, lines }) => {
  const text = buildPaymentShareText({
    ...context,
    businessName: null,
    shopName: null,
    customerBalance: -10,
    receipt: {
      ...day,
      storeName: null,
      paymentId: 'p',
      createdAt: noon,
      amount: 160,
      methodLabel: 'Карта',
      allocations,
      creditAmount: 10,
    },
  });
  expect(text.replaceAll('\u00a0', ' ')).toBe(
    [
      'Оплата от 05.01.2026, 12:00',
      'Клиент: Азиз ака',
      '',
      'Принято: 160 сум (Карта)',
      ...lines,
      '',
      'Переплата: 10 сум',
    ].join('\n'),
  );
});
