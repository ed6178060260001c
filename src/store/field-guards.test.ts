import { expect, it } from 'vitest';
import { assertMaxLength, assertRequiredField, truncateText } from './field-guards';

it('refuses a text beyond its limit', () => {
  expect(() => assertMaxLength('12345', 5, 'Имя')).not.toThrow();
  expect(() => assertMaxLength(null, 5, 'Имя')).not.toThrow();
  expect(() => assertMaxLength('123456', 5, 'Имя')).toThrow('Максимальная длина поля «Имя» — 5 символов.');
});

it('refuses a required field that holds nothing but spaces', () => {
  expect(() => assertRequiredField('Имя', 'Имя')).not.toThrow();
  expect(() => assertRequiredField(' \n', 'Имя')).toThrow('Заполните поле «Имя».');
});

it('cuts a text at its limit, but never an emoji in half', () => {
  expect(truncateText('12345', 5)).toBe('12345');
  expect(truncateText('123456', 5)).toBe('12345');
  expect(truncateText('123👕', 5)).toBe('123👕');
  expect(truncateText('1234👕', 5)).toBe('1234');
});
