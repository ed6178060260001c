import { expect, test } from 'vitest';
import { checkDictionaries } from './dictionary-check';

test.each([
  ['Долг {amount}', 'Qarz {amount}', []],
  ['{a} из {b}', '{b} tadan {a} tasi', []],
  ['Язык: Русский', 'Til: Русский', []],
  ['Долг {amount}', 'Qarz {summa}', ['text: other placeholders in Uzbek']],
  ['Долг {amount}', 'Qarz { amount}', ['text: other placeholders in Uzbek']],
  ['Сум', 'So’m', ['text: an apostrophe in place of ʻ']],
  ['Цена', 'Nаrx', ['text: Cyrillic letters in Uzbek']],
  ['Цена', ' ', ['text: no Uzbek text']],
  ['', 'Narx', ['text: no Russian text']],
])('«%s» and «%s»', (russian, uzbek, faults) => {
  expect(checkDictionaries({ ru: { text: russian }, 'uz-Latn': { text: uzbek } }, ['Русский'])).toEqual(
    faults,
  );
});

test('a key that only one language has is a fault', () => {
  expect(checkDictionaries({ ru: { old: 'Цена' }, 'uz-Latn': { new: 'Narx' } })).toEqual([
    'old: no Uzbek text',
    'new: no Russian text',
  ]);
});
