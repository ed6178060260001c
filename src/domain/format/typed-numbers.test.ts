import { expect, test } from 'vitest';
import { localizedValidationMessage } from '../text/validation-texts';
import { type NumberKind, readNumber, requireNumber } from './typed-numbers';

test.each<[NumberKind, string, number | null, string?, string?]>([
  ['whole', ' 12 ', 12],
  ['whole', '0', 0],
  ['whole', '1 200', null, 'Введите целое число цифрами.', 'Butun sonni raqamlar bilan kiriting.'],
  ['positiveWhole', '0', null, 'Количество должно быть больше нуля.', 'Noldan katta butun son kiriting.'],
  ['decimal', '7,05', 70_500],
  ['decimal', '0', 0],
  [
    'decimal',
    '7.00005',
    null,
    'Введите число в формате 12 или 12.3456.',
    'Sonni 12 yoki 12.3456 koʻrinishida kiriting.',
  ],
  [
    'positiveDecimal',
    '0.0',
    null,
    'Значение должно быть больше нуля.',
    'Noldan katta sonni 12 yoki 12.3456 koʻrinishida kiriting.',
  ],
  ['signedWhole', ' +5', 5],
  ['signedWhole', '-5', -5],
  [
    'signedWhole',
    '+-5',
    null,
    'Введите целое число цифрами.',
    'Butun sonni -12 yoki +12 koʻrinishida kiriting.',
  ],
  ['signedDecimal', '-7,05', -70_500],
  ['money', '1 250 000 сум', 1_250_000],
  ['money', '12,5', null, 'Сумма должна содержать только целые сум и корректные разделители тысяч.'],
])('%s: %j is %s', (kind, text, value, russian, uzbek) => {
  expect(readNumber(text, kind)).toEqual({ value, error: russian ?? null });
  if (uzbek) expect(readNumber(text, kind, 'uz-Latn')).toEqual({ value, error: uzbek });
});

test('nothing typed yet is neither a value nor a mistake', () => {
  for (const kind of ['whole', 'positiveWhole', 'decimal', 'money'] as const) {
    expect(readNumber(' ', kind)).toEqual({ value: null, error: null });
  }
});

test.each([
  ['7.00005', 'decimal', 'Sonni 12 yoki 12.3456 koʻrinishida kiriting.'],
  ['', 'positiveDecimal', 'Noldan katta sonni 12 yoki 12.3456 koʻrinishida kiriting.'],
  ['12,5', 'money', 'Summa faqat butun soʻm va toʻgʻri minglik ajratgichlaridan iborat boʻlishi kerak.'],
] as const)('a form that is sent with %j for a %s is refused in Uzbek, too', async (text, kind, words) => {
  const send = async () => requireNumber(text, kind, 'uz-Latn');
  const refusal = await send().catch((error) => localizedValidationMessage(error, 'uz-Latn', ''));
  expect(refusal).toBe(words);
});
