import { expect, test } from 'vitest';
import type { Payment } from '../../domain/records/payments';
import { customerBalanceLabel, type PaymentAllocationSummary, paymentAllocationText } from './balance-labels';

const withPlainBlanks = (text: string) => text.replaceAll(/\s/gu, ' ');

test.each([
  [-120_000, 'Кредит 120 000 сум'],
  [0, 'Без долга'],
  [600_000, 'Долг 600 000 сум'],
])('a balance of %i reads "%s"', (balance, text) => {
  expect(withPlainBlanks(customerBalanceLabel(balance, 'ru'))).toBe(text);
});

const spread = { allocationCount: 2, allocatedTotal: 60, creditAmount: 40 };
const unspread = { allocationCount: 0, allocatedTotal: 0, creditAmount: 100 };

test.each<[Payment['kind'], Partial<PaymentAllocationSummary>, string]>([
  ['settlement', spread, 'Распределено 60 сум на 2 продажи, кредит 40 сум'],
  ['sale-time', { ...spread, allocationCount: 1, creditAmount: 0 }, 'Распределено 60 сум на 1 продажу'],
  ['settlement', unspread, 'Кредит клиента 100 сум'],
  ['return-debt-offset', spread, 'Вычтено 60 сум из 2 продаж, 40 сум осталось авансом'],
  ['return-debt-offset', unspread, '100 сум осталось авансом клиента'],
  [
    'void-reversal',
    { ...spread, isReturnCreditVoid: true },
    'Долг 60 сум по 2 продажам восстановлен, аванс уменьшен на 40 сум',
  ],
  ['void-reversal', { ...unspread, isReturnCreditVoid: true }, 'Аванс клиента уменьшен на 100 сум'],
  [
    'void-reversal',
    { ...spread, isSaleCorrectionCredit: true, isVoidedSaleCredit: true },
    '100 сум снова в авансе клиента',
  ],
  ['void-reversal', unspread, 'Отмена кредита клиента 100 сум'],
  ['void-reversal', spread, 'Отмена оплаты 60 сум по 2 продажам'],
])('where the money of a %s went: %o', (kind, summary, text) => {
  const payment = { kind, amount: 100, saleId: null };
  expect(withPlainBlanks(paymentAllocationText({ payment, ...spread, ...summary }))).toBe(text);
});
