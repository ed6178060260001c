import { describe, expect, test } from 'vitest';
import {
  formatScaledDecimal,
  parseScaledDecimal,
  parseSignedScaledDecimal,
  scaledDecimalToText,
} from './scaled-decimals';

const largest = Number.MAX_SAFE_INTEGER;
const wrongFormat = 'Введите число в формате 12 или 12.3456.';
const wrongSignedFormat = 'Введите число со знаком в формате -12, +12 или 12.3456.';
const outOfRange = 'Значение вышло за безопасный числовой диапазон.';

describe('typed decimals', () => {
  test.each([
    [' 12,5 ', 125_000],
    ['12.3456', 123_456],
    ['007.5', 75_000],
    ['0.0001', 1],
    ['0', 0],
    ['900719925474.0991', largest],
  ])('%j is read as %d', (text, value) => {
    expect(parseScaledDecimal(text)).toBe(value);
  });

  test.each(['', '12.34567', '12.', '.5', '1 000', '1,234.5', '1,2,3', '-1', '+1', '1e3', '٣'])(
    '%j is refused',
    (text) => {
      expect(() => parseScaledDecimal(text)).toThrow(wrongFormat);
    },
  );

  test('zero and values past the range have their own messages', () => {
    expect(() => parseScaledDecimal('0,0000', { allowZero: false })).toThrow(
      'Значение должно быть больше нуля.',
    );
    expect(() => parseScaledDecimal('900719925474.0992')).toThrow(new RangeError(outOfRange));
    expect(() => parseSignedScaledDecimal('-900719925474.0992')).toThrow(new RangeError(outOfRange));
  });

  test.each([
    ['-0', 0],
    ['+0,25', 2_500],
    ['-12', -120_000],
    ['12.3456', 123_456],
    ['-900719925474.0991', -largest],
  ])('with a sign, %j is read as %d', (text, value) => {
    expect(parseSignedScaledDecimal(text)).toBe(value);
  });

  test.each(['--1', '- 1', '+', '', '1-'])('with a sign, %j is refused', (text) => {
    expect(() => parseSignedScaledDecimal(text)).toThrow(wrongSignedFormat);
  });
});

describe('plain text', () => {
  test.each([
    [125_000, undefined, '12.5'],
    [120_000, undefined, '12'],
    [1_000_000, 0, '100'],
    [5, undefined, '0.0005'],
    [-5, undefined, '-0.0005'],
    [123_456, 2, '12.35'],
    [5, 2, '0'],
    [-5, 2, '0'],
    [0, undefined, '0'],
  ])('%d with %s digits is %s', (value, fractionDigits, text) => {
    expect(scaledDecimalToText(value, fractionDigits)).toBe(text);
  });

  test('what is put into a field is read back unchanged, also where a double would round', () => {
    for (let value = largest - 20; value <= largest; value += 1) {
      expect(parseScaledDecimal(scaledDecimalToText(value))).toBe(value);
    }
  });
});

test('localized text groups the whole part and takes a comma', () => {
  expect(formatScaledDecimal(123_456_789_012, 'ru')).toBe('12 345 678,9012');
  expect(formatScaledDecimal(-123_456_789_012, 'uz-Latn')).toBe('-12 345 678,9012');
  expect(formatScaledDecimal(120_000, 'ru', 2)).toBe('12');
  expect(formatScaledDecimal(-5, 'ru', 2)).toBe('0');
  expect(() => formatScaledDecimal(0.5, 'ru')).toThrow(
    new RangeError('Scaled decimal must be a safe integer'),
  );
  expect(() => formatScaledDecimal(1, 'ru', 5)).toThrow('Fraction digits must be an integer between 0 and 4');
});
