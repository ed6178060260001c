import { expect, test } from 'vitest';
import { fillPlaceholders, translateWithFallback } from './translate';

test('placeholders are filled once, by valid names only', () => {
  expect(
    fillPlaceholders('Максимум {count}, {count} {unit_1}.', { count: '{unit_1}', unit_1: 80, more: 1 }),
  ).toBe('Максимум {unit_1}, {unit_1} 80.');
  expect(fillPlaceholders('{1} { a } {}')).toBe('{1} { a } {}');
  expect(() => fillPlaceholders('{toString}', {})).toThrow('Missing translation parameter: toString');
});

test.each([
  ['4 шт.', 'Сверх заказа: 4 шт. Приём…'],
  ['4 dona', 'Сверх заказа: 4 dona. Приём…'],
])('a sentence that ends with %s has one full stop', (pieces, sentence) => {
  expect(fillPlaceholders('Сверх заказа: {pieces}. Приём…', { pieces })).toBe(sentence);
});

test('a blank Uzbek text gives way to the Russian one, filled as well', () => {
  const ru = { left: 'Осталось {count}', right: 'Право' };
  const dictionaries = { ru, 'uz-Latn': { left: '  ', right: 'Huquq' } };
  expect(translateWithFallback('uz-Latn', 'left', dictionaries, ru, { count: 3 })).toBe('Осталось 3');
  expect(translateWithFallback('uz-Latn', 'right', dictionaries, ru)).toBe('Huquq');
});
