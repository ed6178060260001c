import { expect, test } from 'vitest';
import { normalizeCustomerInput } from './customer-input';

test('a customer is stored without stray blanks, and refused without a name or with too much text', () => {
  expect(normalizeCustomerInput({ name: '  Али   ака ', shopName: '  ', phone: ' +998 90 ' })).toEqual({
    name: 'Али ака',
    shopName: null,
    phone: '+998 90',
  });
  expect(() => normalizeCustomerInput({ name: '  ' })).toThrow('Заполните поле «Имя».');
  expect(() => normalizeCustomerInput({ name: 'Али', phone: '1'.repeat(241) })).toThrow(
    'Максимальная длина поля «Телефон» — 240 символов.',
  );
});
