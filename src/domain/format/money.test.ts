import { afterEach, describe, expect, test } from 'vitest';
import {
  computeLineTotal,
  computeSaleTotals,
  computeUnitDiscount,
  defaultMoneyConfig,
  formatMoneyAmount,
  formatUzsAmount,
  keepDigitGroupsTogether,
  multiplyMoneyAmount,
  parseMoneyInput,
  remainingDebtAmount,
  setActiveMoneyConfig,
  sumMoneyAmounts,
  sumSignedMoneyAmounts,
  toMoneyInputText,
  tryParseMoneyInput,
} from './money';

const somConfig = { ...defaultMoneyConfig, currency: 'KGS', label: 'сом' } as const;
const notAnAmount = 'Сумма должна быть целым числом и не меньше нуля.';
const unreadableRu = 'Сумма должна содержать только целые сум и корректные разделители тысяч.';

afterEach(() => setActiveMoneyConfig(null));

describe('arithmetic', () => {
  test.each([
    [() => sumMoneyAmounts([5, -1]), notAnAmount],
    [() => sumMoneyAmounts([Number.MAX_SAFE_INTEGER, 1]), 'Сумма must be a safe integer.'],
    [() => sumSignedMoneyAmounts([0.5]), 'Сумма должна быть целым числом.'],
    [
      () => multiplyMoneyAmount(5000, -1),
      'Множитель суммы должен быть безопасным целым числом и не меньше нуля.',
    ],
    [() => multiplyMoneyAmount(Number.MAX_SAFE_INTEGER, 2), 'Произведение суммы must be a safe integer.'],
    [() => remainingDebtAmount(100, -1), notAnAmount],
    [() => computeLineTotal(0, 5000), 'Quantity must be a positive integer.'],
    [() => computeLineTotal(1, -1), 'Unit price must be a non-negative integer.'],
    [() => computeUnitDiscount(0.5, -1), 'Base unit price must be a non-negative integer.'],
    [() => computeUnitDiscount(1, -1), 'Final unit price must be a non-negative integer.'],
  ])('%s fails', (compute, message) => {
    expect(compute).toThrow(message);
  });

  test('neither an overpaid sale nor a raised price turns negative', () => {
    expect(remainingDebtAmount(100, 150)).toBe(0);
    expect(computeUnitDiscount(5000, 7000)).toBe(0);
    expect(computeUnitDiscount(7000, 5000)).toBe(2000);
  });

  test('sale totals leave the unpaid part as debt', () => {
    expect(computeSaleTotals([{ lineTotal: 10_000 }, { lineTotal: 5000 }], 12_000)).toEqual({
      subtotal: 15_000,
      total: 15_000,
      paidTotal: 12_000,
      debtRemaining: 3000,
    });
  });
});

describe('display', () => {
  test('the default label follows the language, a label of the business does not', () => {
    expect(formatMoneyAmount(1_250_000, 'ru')).toBe('1 250 000 сум');
    expect(formatMoneyAmount(1_250_000, 'uz-Latn')).toBe('1 250 000 soʻm');
    setActiveMoneyConfig(somConfig);
    expect(formatMoneyAmount(1_250_000, 'uz-Latn')).toBe('1 250 000 сом');
    expect(formatMoneyAmount(5000, 'ru')).toBe('5 000 сом');
    expect(formatUzsAmount(5000, 'ru')).toBe('5 000 сум');
    expect(formatMoneyAmount(5000, 'ru', defaultMoneyConfig)).toBe('5 000 сум');
  });

  test('signs', () => {
    expect(formatMoneyAmount(-5000, 'ru')).toBe('-5 000 сум');
    expect(formatMoneyAmount(-0, 'ru')).toBe('0 сум');
    expect(() => formatMoneyAmount(0.5, 'ru')).toThrow(new RangeError('Money must be a safe integer'));
  });

  test('digit groups stay on one line, the currency may wrap', () => {
    expect(keepDigitGroupsTogether('1 250 000 сум')).toBe('1\u00a0250\u00a0000 сум');
  });
});

describe('typed amounts', () => {
  test.each([
    ['', 'ru', 0],
    ['  ', 'ru', 0],
    ['сум', 'ru', 0],
    ['007', 'ru', 7],
    ['1250000', 'ru', 1_250_000],
    ['1 250 000 сум', 'ru', 1_250_000],
    ['1 250 000 СУМ', 'ru', 1_250_000],
    ["1'250'000", 'ru', 1_250_000],
    ['1\u00a0250\u202f000\u2009000сум', 'ru', 1_250_000_000],
    ['5 000 soʻm', 'uz-Latn', 5000],
    ['5 000 SOʻM', 'uz-Latn', 5000],
    ['5 000 сум', 'uz-Latn', 5000],
  ] as const)('%j in %s is %d', (text, locale, amount) => {
    expect(parseMoneyInput(text, locale)).toBe(amount);
  });

  test.each(['1,250,000', '-5000', '5000.50', '12 34', '1000 000', '1  000', '5 000 soʻm', '5 сум сум'])(
    '%j is refused',
    (text) => {
      expect(tryParseMoneyInput(text)).toEqual({ amount: 0, errorMessage: unreadableRu });
    },
  );

  test('a figure with digits too many, which would stop every sum, is refused', () => {
    expect(parseMoneyInput('9 007 199 254 740')).toBe(9_007_199_254_740);
    for (const text of ['9 007 199 254 741', '9007199254740993']) {
      expect(() => parseMoneyInput(text)).toThrow('Сумма слишком большая.');
    }
  });

  test('a label of the business with signs in it is taken literally', () => {
    setActiveMoneyConfig({ ...somConfig, label: 'у.е. ($)' });
    expect(parseMoneyInput('5 000 У.Е. ($)', 'uz-Latn')).toBe(5000);
    expect(() => parseMoneyInput('5 000 уxеx ($)')).toThrow('целые у.е. ($) и');
  });

  test('an empty field stands for nothing', () => {
    expect([0, null, undefined, 125_000].map(toMoneyInputText)).toEqual(['', '', '', '125000']);
  });
});
