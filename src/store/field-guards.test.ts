import { expect, it } from 'vitest';
import { assertMaxLength, assertRequiredField } from './field-guards';

it('refuses a text beyond its limit', () => {
  expect(() => assertMaxLength('12345', 5, 'Имя')).not.toThrow();
  expect(() => assertMaxLength(null, 5, 'Имя')).not.toThrow();
  expect(() => assertMaxLength('123456', 5, 'Имя')).toThrow('Максимальная длина поля «Имя» — 5 символов.');
});

it('refuses a required field that holds nothing but spaces', () => {
  expect(() => assertRequiredField('Имя', 'Имя')).not.toThrow();
  expect(() => assertRequiredField(' \n', 'Имя')).toThrow('Заполните поле «Имя».');
});
