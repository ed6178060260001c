import { expect, test } from 'vitest';
import { samplePayment, samplePaymentAllocation } from '../../domain/commands/sample-records';
import type { SaleVoidPreview } from './void-rules';
import {
  type VoidRecordKind,
  type VoidSheetFailure,
  voidBlockingText,
  voidErrorText,
  voidMoneyEffects,
  voidRecordKind,
  voidWarnings,
} from './void-sheet-model';

const preview: SaleVoidPreview = {
  saleId: 'sale',
  status: 'finalized',
  saleType: 'wholesale',
  originType: 'sale',
  customerId: 'customer',
  saleTotal: 500,
  saleTimePaidAmount: 0,
  currentOutstandingAmount: 200,
  isDebtEntry: false,
  eligibility: { canVoid: true, blockingCode: null, blockingReason: null },
  matchedStockMovements: [],
  originalPayment: null,
  originalPaymentAllocations: [],
  debtCreditReleases: [],
  customerCreditCancelAmount: 0,
};
const allocations = [30, 40].map((amount) => samplePaymentAllocation({ amount }));

test.each<{
  name: string;
  kind: VoidRecordKind;
  fields: Partial<SaleVoidPreview>;
  effects: [string, number][];
}>([
  { name: 'a paid part of a debt entry', kind: 'debt', fields: {}, effects: [['debtCredit', 300]] },
  { name: 'a debt entry that grew', kind: 'debt', fields: { currentOutstandingAmount: 600 }, effects: [] },
  { name: 'a sale in money', kind: 'sale', fields: {}, effects: [] },
  {
    name: 'a sale that credit paid',
    kind: 'sale',
    fields: { debtCreditReleases: [{ payment: samplePayment(), amount: 40, notBefore: 1 }] },
    effects: [['saleCredit', 40]],
  },
  {
    name: 'a return that lowered the debt and left credit',
    kind: 'return',
    fields: {
      originalPayment: samplePayment({ kind: 'return-debt-offset' }),
      originalPaymentAllocations: allocations,
      customerCreditCancelAmount: 10,
    },
    effects: [
      ['returnDebt', 70],
      ['returnCredit', 10],
    ],
  },
  {
    name: 'a return in money',
    kind: 'return',
    fields: {
      originalPayment: samplePayment({ kind: 'return-cash' }),
      originalPaymentAllocations: allocations,
    },
    effects: [],
  },
])('$name', ({ kind, fields, effects }) => {
  expect(voidMoneyEffects(kind, { ...preview, ...fields })).toEqual(
    effects.map(([effect, amount]) => ({ key: `sales.voidSheet.effect.${effect}`, amount })),
  );
});

test('the opener knows the kind before the record is read', () => {
  expect(voidRecordKind(null, {})).toBe('sale');
  expect(voidRecordKind(null, { isReturn: true })).toBe('return');
  expect(voidRecordKind({ saleType: 'return', isDebtEntry: false }, {})).toBe('return');
  expect(voidRecordKind({ saleType: 'wholesale', isDebtEntry: true }, {})).toBe('debt');
});

test('what is better known before the void is told at once, and nothing of it where there can be none', () => {
  const paid = samplePayment({ amount: 300, dayKey: '2026-01-04', kind: 'sale-time' });
  const review = { ...preview, deliveryCharge: 50, pastPayment: paid, returnedSince: 0 };
  expect(voidWarnings(review, 'ru')).toEqual([
    expect.stringMatching(/^Doziv на 50.сум останется/),
    expect.stringMatching(/^300.сум уйдут из денег за 04.* Лучше оформите возврат в счёт долга/),
  ]);
  const settled = { ...review, deliveryCharge: 0, currentOutstandingAmount: 0, returnedSince: 4 };
  expect(voidWarnings(settled, 'ru')).toEqual([
    expect.stringMatching(/вернули 4 шт\. .* не аннулируйте\. Что ещё не вернули, можно вернуть/),
    expect.stringContaining('Лучше оформите возврат за столько, за сколько продали'),
  ]);
  const refund = { ...review, deliveryCharge: 0, pastPayment: { ...paid, kind: 'return-cash' as const } };
  expect(voidWarnings(refund, 'uz-Latn')).toEqual([
    expect.stringContaining('04/01/2026 dagi pulga qoʻshiladi'),
  ]);
  const eligibility = { canVoid: false, blockingCode: null, blockingReason: 'Закрыто.' };
  expect(voidWarnings({ ...review, eligibility }, 'ru')).toEqual(['Закрыто.']);
});

test('a refusal without a text of its own is told in Russian only', () => {
  const eligibility = { canVoid: false, blockingCode: null, blockingReason: 'Закрыто.' };
  expect(voidBlockingText({ eligibility }, 'ru')).toBe('Закрыто.');
  expect(voidBlockingText({ eligibility }, 'uz-Latn')).toBe('Bu yozuvni hozir bekor qilib boʻlmaydi.');
});

const caught: VoidSheetFailure = { kind: 'confirm-failed', message: 'Уже аннулирована.' };
const generic = { ru: 'Не удалось аннулировать запись.', uz: 'Yozuvni bekor qilib boʻlmadi.' };

test.each([
  { opener: null, failure: null, ru: null, uz: null },
  { opener: 'Нет связи.', failure: null, ru: 'Нет связи.', uz: [generic.uz, 'Нет связи.'] },
  { opener: 'Нет связи.', failure: caught, ru: caught.message, uz: [generic.uz, caught.message] },
  { opener: null, failure: caught, ru: generic.ru, uz: [generic.uz, caught.message] },
  {
    opener: null,
    failure: { kind: 'reason-missing' } as const,
    ru: 'Выберите причину аннулирования.',
    uz: ['Bekor qilish sababini tanlang.', null],
  },
])('opener says $opener, the sheet has $failure', ({ opener, failure, ru, uz }) => {
  expect(voidErrorText(opener, failure, 'ru')?.text ?? null).toBe(ru);
  const inUzbek = voidErrorText(opener, failure, 'uz-Latn');
  expect(inUzbek && [inUzbek.text, inUzbek.details]).toEqual(uz);
});
