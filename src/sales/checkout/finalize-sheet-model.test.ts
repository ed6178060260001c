import { expect, test } from 'vitest';
import { defaultMoneyConfig } from '../../domain/format/money';
import { readNumber } from '../../domain/format/typed-numbers';
import type { CheckoutEntries } from '../drafts/draft-memory';
import { findBlocker, findCostFixLine, findFieldError, shortageTexts } from './finalize-sheet-blockers';
import { confirmLabel, footerSummary } from './finalize-sheet-footer';
import { priceCheckout, startingEntries } from './finalize-sheet-model';
import { buildFinalizeRequest } from './finalize-sheet-request';
import {
  correctionRows,
  customerBalancePreview,
  offsetOption,
  paymentChips,
  returnChips,
} from './finalize-sheet-sections';
import type { CheckoutDraft } from './finalize-sheet-types';
import { checkoutWords } from './finalize-sheet-words';
import {
  lineWithoutCost,
  sampleCheckoutDraft,
  sampleCorrection,
  sampleCustomer,
  sampleViewLine,
} from './sample-checkout';

const words = checkoutWords('ru', defaultMoneyConfig);
const plain = (text: string) => text.replaceAll('\u00a0', ' ');

interface Situation {
  draft?: Partial<CheckoutDraft>;
  entries?: Partial<CheckoutEntries>;
  canKeepCredit?: boolean;
}

/** The checkout as the seller sees it, in short. */
function openCheckout({ draft: fields = {}, entries = {}, canKeepCredit = true }: Situation) {
  const draft = sampleCheckoutDraft(fields);
  const checkout = priceCheckout(draft, { ...startingEntries(draft.correction), ...entries }, canKeepCredit);
  const { label, amount, meta } = footerSummary(checkout, words);
  const balance = checkout.kind === 'sale' ? customerBalancePreview(checkout, words) : null;
  return {
    checkout,
    shown: {
      footer: `${label} ${amount}`,
      meta: plain(meta),
      button: confirmLabel(
        checkout,
        { isCostFixReady: findCostFixLine(checkout) !== null, hasGeneralError: false, isSubmitting: false },
        words,
      ),
      blocker: findBlocker(checkout, words),
      balance: balance && plain(`${balance.beforeLabel} → ${balance.afterLabel}`),
    },
  };
}

const free = { blocker: null, balance: null };

test.each<{ name: string; situation: Situation; shown: object; request: object }>([
  {
    name: 'retail is paid in full, whatever was chosen before',
    situation: { draft: { saleType: 'retail' }, entries: { paymentMode: 'debt', additionalDebtText: '50' } },
    shown: { ...free, footer: 'К оплате 1000', meta: 'Наличные', button: 'Оплатить' },
    request: { paymentAmountNow: 1000, paymentMethod: 'cash', additionalDebtAmount: 0 },
  },
  {
    name: 'the whole sum at once, by transfer',
    situation: { entries: { paymentMethod: 'transfer', transferRecipient: ' Олим ' } },
    shown: { ...free, footer: 'К оплате 1000', meta: 'Перевод', button: 'Оплатить' },
    request: { paymentAmountNow: 1000, paymentMethod: 'transfer', paymentNote: 'Олим' },
  },
  {
    name: 'credit lowers what is paid at once',
    situation: { draft: { selectedCustomer: sampleCustomer(-400) } },
    shown: {
      footer: 'К оплате 600',
      meta: 'Наличные • кредит 400 сум',
      button: 'Оплатить',
      blocker: null,
      balance: 'Кредит 400 сум → Без долга',
    },
    request: { paymentAmountNow: 600 },
  },
  {
    name: 'a part now, typed with its digit groups and currency, the rest as debt',
    situation: {
      draft: { lines: [sampleViewLine({ finalUnitPrice: 5000 })], selectedCustomer: sampleCustomer(100) },
      entries: { paymentMode: 'partial', partialAmountText: '4 000 сум' },
    },
    shown: {
      footer: 'Сейчас 4000',
      meta: 'Наличные • долг 6 000 сум',
      button: 'Провести',
      blocker: null,
      balance: 'Долг 100 сум → Долг 6 100 сум',
    },
    request: { paymentAmountNow: 4000, paymentMethod: 'cash' },
  },
  {
    name: 'more than the sum becomes credit of the customer',
    situation: { entries: { paymentMode: 'partial', partialAmountText: '1200' } },
    shown: {
      footer: 'К оплате 1200',
      meta: 'Наличные • новый кредит 200 сум',
      button: 'Оплатить',
      blocker: null,
      balance: 'Без долга → Кредит 200 сум',
    },
    request: { paymentAmountNow: 1200 },
  },
  {
    name: 'all as debt, with an extra debt on top',
    situation: { entries: { paymentMode: 'debt', additionalDebtText: '50' } },
    shown: {
      footer: 'К оплате 1000',
      meta: 'долг 1 050 сум • включая араву 50 сум • оплата позже',
      button: 'В долг',
      blocker: null,
      balance: 'Без долга → Долг 1 050 сум',
    },
    request: { paymentAmountNow: 0, paymentMethod: null, additionalDebtAmount: 50 },
  },
  {
    name: 'credit that covers the sum pays for a sale "as debt"',
    situation: {
      draft: { selectedCustomer: sampleCustomer(-1000) },
      entries: { paymentMode: 'debt' },
    },
    shown: {
      footer: 'К оплате 1000',
      meta: 'кредит 1 000 сум',
      button: 'Провести',
      blocker: null,
      balance: 'Кредит 1 000 сум → Без долга',
    },
    request: { paymentAmountNow: 0, paymentMethod: null },
  },
  {
    name: 'a discount of the whole sum',
    situation: { entries: { discountText: '1000' } },
    shown: {
      ...free,
      footer: 'К оплате 0',
      meta: 'скидка 1 000 сум • оплата позже',
      button: 'Оплатить',
    },
    request: { purchaseDiscountAmount: 1000, paymentAmountNow: 0, paymentMethod: null },
  },
  {
    name: 'an extra debt that is not offered is not recorded',
    situation: { entries: { additionalDebtText: '50' } },
    shown: { ...free, footer: 'К оплате 1000', meta: 'Наличные', button: 'Оплатить' },
    request: { additionalDebtAmount: 0 },
  },
  {
    name: 'a return in money',
    situation: {
      draft: { saleType: 'return' },
      entries: { refundMethod: 'transfer', transferRecipient: ' ', discountText: '100' },
    },
    shown: {
      ...free,
      footer: 'К возврату 1000',
      meta: 'Перевод • Азиз ака',
      button: 'Оформить возврат',
    },
    request: {
      paymentAmountNow: 0,
      paymentMethod: null,
      purchaseDiscountAmount: 0,
      returnResolution: 'cash',
      refundMethod: 'transfer',
      paymentNote: null,
    },
  },
  {
    name: 'a return that the debt takes up',
    situation: {
      draft: { saleType: 'return', selectedCustomer: sampleCustomer(1500) },
      entries: { returnResolution: 'debt-offset', refundMethod: 'transfer', transferRecipient: 'Олим' },
    },
    shown: {
      ...free,
      footer: 'Вычесть из долга 1000',
      meta: 'долг 1 000 сум • Азиз ака',
      button: 'Вычесть из долга',
    },
    request: { returnResolution: 'debt-offset', refundMethod: null, paymentNote: null },
  },
  {
    name: 'a return above the debt leaves the rest as credit',
    situation: {
      draft: { saleType: 'return', selectedCustomer: sampleCustomer(300) },
      entries: { returnResolution: 'debt-offset' },
    },
    shown: {
      ...free,
      footer: 'На счёт клиента 1000',
      meta: 'долг 300 сум • аванс 700 сум • Азиз ака',
      button: 'Оставить авансом',
    },
    request: { returnResolution: 'debt-offset' },
  },
  {
    name: 'a return without any debt stays as credit',
    situation: { draft: { saleType: 'return' }, entries: { returnResolution: 'debt-offset' } },
    shown: {
      ...free,
      footer: 'В аванс 1000',
      meta: 'аванс 1 000 сум • Азиз ака',
      button: 'Оставить авансом',
    },
    request: { returnResolution: 'debt-offset' },
  },
  {
    name: 'a correction starts from how the sale was paid',
    situation: { draft: { correction: sampleCorrection(), selectedCustomer: sampleCustomer(500) } },
    shown: {
      ...free,
      footer: 'Сейчас 300',
      meta: 'получено 300 сум • Карта • долг 700 сум',
      button: 'Сохранить исправление',
    },
    request: { paymentAmountNow: 300, paymentMethod: 'card' },
  },
])('$name', ({ situation, shown, request }) => {
  const opened = openCheckout(situation);
  expect(opened.shown).toEqual(shown);
  expect(buildFinalizeRequest(opened.checkout, words)).toMatchObject(request);
});

const noCustomer = { selectedCustomer: null };
const fixable = { lines: [lineWithoutCost] };
const offset = { returnResolution: 'debt-offset' } as const;

test.each<Situation & { blocker: string; field?: string }>([
  { draft: { lines: [] }, blocker: 'Сначала добавьте хотя бы один товар.' },
  {
    draft: { selectedCustomer: { ...sampleCustomer(), isHidden: true } },
    blocker: 'Клиент скрыт. Выберите другого клиента или уберите этого.',
  },
  {
    draft: { lines: [{ ...lineWithoutCost, storeOnHand: 1 }], canFixCost: true },
    blocker: 'Оформление заблокировано: не хватает товара.',
  },
  {
    draft: { ...fixable, canFixCost: true },
    blocker: 'Для оформления укажите текущую себестоимость: 2512 Классик / Чёрный.',
  },
  { draft: fixable, blocker: 'Нет себестоимости.' },
  {
    entries: { discountText: '1001' },
    blocker: 'Скидка не может быть больше суммы продажи.',
    field: 'purchase-discount',
  },
  {
    entries: { discountText: '1 000' },
    blocker: 'Укажите сумму скидки целым числом в сум и проверьте разделители тысяч.',
    field: 'purchase-discount',
  },
  {
    entries: { paymentMode: 'partial', partialAmountText: '12 0' },
    blocker: 'Укажите полученную сумму целым числом в сум и проверьте разделители тысяч.',
    field: 'payment',
  },
  {
    draft: noCustomer,
    entries: { paymentMode: 'partial', partialAmountText: '1001' },
    blocker: 'Чтобы сохранить переплату как кредит клиента, сначала выберите клиента.',
    field: 'payment',
  },
  ...['5o', String(Number.MAX_SAFE_INTEGER)].map((additionalDebtText) => ({
    entries: { paymentMode: 'debt' as const, additionalDebtText },
    blocker: 'Укажите сумму аравы целым числом в сум и проверьте разделители тысяч.',
    field: 'additional-debt',
  })),
  {
    draft: noCustomer,
    entries: { paymentMode: 'debt' },
    blocker: 'Для продажи с долгом сначала выберите клиента.',
  },
  {
    draft: { saleType: 'return', ...noCustomer },
    entries: offset,
    blocker: 'Для зачёта возврата в счёт долга сначала выберите клиента.',
  },
  {
    draft: { saleType: 'return', selectedCustomer: sampleCustomer(-50) },
    entries: offset,
    canKeepCredit: false,
    blocker: 'У выбранного клиента сейчас нет долга для зачёта возврата.',
  },
  {
    draft: { saleType: 'return', selectedCustomer: sampleCustomer(999) },
    entries: offset,
    canKeepCredit: false,
    blocker: 'Сумма возврата больше текущего долга клиента.',
  },
])('blocked: $blocker', ({ blocker, field, ...situation }) => {
  const { checkout, shown } = openCheckout(situation);
  expect(shown.blocker).toBe(blocker);
  const fieldError = findFieldError(checkout, words);
  expect(fieldError).toEqual(field === undefined ? null : { field, text: blocker });
  if (field !== undefined) expect(() => buildFinalizeRequest(checkout, words)).toThrow(blocker);
});

test('missing stock counts all lines of a variant, and a correction has its first pieces back', () => {
  const lines = ['a', 'b'].map((id) => sampleViewLine({ id, quantity: 6 }));
  const blocked = openCheckout({ draft: { lines } });
  expect(shortageTexts(blocked.checkout, words)).toEqual([
    '2512 Классик / Чёрный: нужно 12 шт., в магазине 10 шт.',
  ]);
  const correction = sampleCorrection({ restoredQuantityByVariant: new Map([['variant', 2]]) });
  expect(openCheckout({ draft: { lines, correction } }).shown.blocker).toBeNull();
  expect(openCheckout({ draft: { lines, saleType: 'return' } }).shown.blocker).toBeNull();
});

test('stock below zero is told as none', () => {
  const { checkout } = openCheckout({ draft: { lines: [sampleViewLine({ storeOnHand: -3 })] } });
  expect(shortageTexts(checkout, words)).toEqual(['2512 Классик / Чёрный: нужно 2 шт., в магазине 0 шт.']);
});

test.each([
  {
    name: 'the debt of the replaced sale is gone',
    balance: 500,
    adjustment: 0,
    sameCustomer: true,
    credit: 0,
  },
  {
    name: 'credit beside that debt shows again',
    balance: 200,
    adjustment: 0,
    sameCustomer: true,
    credit: 300,
  },
  {
    name: 'credit that it had spent comes back',
    balance: 500,
    adjustment: 80,
    sameCustomer: true,
    credit: 80,
  },
  {
    name: 'credit that it had left is taken back',
    balance: 0,
    adjustment: -600,
    sameCustomer: true,
    credit: 0,
  },
  { name: 'another customer has his own', balance: -70, adjustment: 80, sameCustomer: false, credit: 70 },
])('credit for a correction: $name', ({ balance, adjustment, sameCustomer, credit }) => {
  const correction = sampleCorrection({
    sourceCustomerId: sameCustomer ? 'customer' : 'another',
    availableCustomerCreditAdjustment: adjustment,
  });
  const { checkout } = openCheckout({ draft: { correction, selectedCustomer: sampleCustomer(balance) } });
  expect(checkout).toMatchObject({ availableCustomerCredit: credit });
});

test('a correction is laid beside the sale that it replaces', () => {
  const correction = sampleCorrection();
  const { checkout } = openCheckout({
    draft: { correction, selectedCustomer: sampleCustomer(500) },
    entries: { discountText: '100' },
  });
  if (checkout.kind !== 'sale') throw new Error('A correction is a sale.');
  expect(correctionRows(checkout, correction)).toEqual([
    { row: 'total', before: 800, after: 900 },
    { row: 'discount', before: 0, after: 100 },
    { row: 'paid', before: 300, after: 300 },
    { row: 'debt', before: 500, after: 600 },
  ]);
});

test.each<{
  name: string;
  received: number;
  entries?: Partial<CheckoutEntries>;
  buyer?: string;
  meta: string;
}>([
  { name: 'less is due', received: 1500, meta: 'вернуть 500 сум • получено 1 500 сум • Карта' },
  { name: 'more is due', received: 600, meta: 'взять ещё 400 сум • получено 600 сум • Карта' },
  { name: 'nothing was received', received: 0, meta: 'Карта' },
  {
    name: 'another customer and way of payment were meant',
    received: 1000,
    entries: { paymentMethod: 'cash' },
    buyer: 'another',
    meta: 'получено 1 000 сум • Наличные',
  },
  {
    name: 'what is too much stays as credit',
    received: 1500,
    entries: { paymentMode: 'partial' },
    meta: 'получено 1 500 сум • Карта • новый кредит 500 сум',
  },
  {
    name: 'it becomes a debt',
    received: 1000,
    entries: { paymentMode: 'debt' },
    meta: 'вернуть 1 000 сум • получено 1 000 сум • долг 1 000 сум • оплата позже',
  },
])('a correction names the money that still changes hands: $name', (situation) => {
  const { received, entries = {}, buyer = 'customer', meta } = situation;
  const correction = sampleCorrection({
    originalPaidTotal: received,
    originalDebtRemaining: 0,
    suggestedMode: 'full',
    suggestedPaymentAmount: received,
  });
  const selectedCustomer = { ...sampleCustomer(), id: buyer };
  expect(openCheckout({ draft: { correction, selectedCustomer }, entries }).shown.meta).toBe(meta);
});

test.each([
  { mode: 'debt', chips: ['Доступный кредит 400 сум', 'Автозачёт 400 сум', 'Долг 600 сум'] },
  { mode: 'partial', chips: ['Доступный кредит 400 сум', 'Автозачёт 400 сум', 'Новый кредит 400 сум'] },
] as const)('what the credit does is listed: $mode', ({ mode, chips }) => {
  const { checkout } = openCheckout({
    draft: { selectedCustomer: sampleCustomer(-400) },
    entries: { paymentMode: mode, partialAmountText: '1000' },
  });
  if (checkout.kind !== 'sale') throw new Error('A wholesale draft is a sale.');
  expect(paymentChips(checkout, words).map(({ text }) => plain(text))).toEqual(chips);
});

test.each([
  { balance: null, canKeepCredit: true, kind: 'credit', disabled: true },
  { balance: 0, canKeepCredit: true, kind: 'credit', disabled: false },
  { balance: 0, canKeepCredit: false, kind: 'debtOffset', disabled: true },
  { balance: 300, canKeepCredit: true, kind: 'debtAndCredit', disabled: false },
  { balance: 300, canKeepCredit: false, kind: 'debtOffset', disabled: false },
  { balance: 1000, canKeepCredit: true, kind: 'debtOffset', disabled: false },
])('a return without money, balance $balance, credit kept $canKeepCredit: $kind', (situation) => {
  const { balance, canKeepCredit, ...option } = situation;
  const selectedCustomer = balance === null ? null : sampleCustomer(balance);
  const { checkout } = openCheckout({ draft: { saleType: 'return', selectedCustomer }, canKeepCredit });
  if (checkout.kind !== 'return') throw new Error('A return draft is a return.');
  expect(offsetOption(checkout)).toEqual(option);
});

test('a return lists what goes off the debt and what stays as credit', () => {
  const { checkout } = openCheckout({
    draft: { saleType: 'return', selectedCustomer: sampleCustomer(300) },
    entries: offset,
  });
  if (checkout.kind !== 'return') throw new Error('A return draft is a return.');
  expect(returnChips(checkout, words).map(({ text }) => plain(text))).toEqual([
    'Возврат 1 000 сум',
    'Долг 300 сум',
    'Вычесть из долга 300 сум',
    'В аванс 700 сум',
  ]);
});

test.each([
  ['sales.finalize.discount.error.invalid', 'whole'],
  ['sales.costFix.error.invalidInput', 'positiveWhole'],
  ['sales.finalize.payment.error.invalid', 'money'],
  ['sales.finalize.additionalDebt.error.invalid', 'money'],
] as const)('who follows the example of %s is understood', (key, kind) => {
  const hint = checkoutWords('uz-Latn', defaultMoneyConfig).withCurrency(key);
  const [, example = ''] = /masalan (.+)\.$/.exec(hint) ?? [];
  expect(readNumber(example, kind)).toEqual({ value: 50_000, error: null });
});
