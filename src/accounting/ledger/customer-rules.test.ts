import { expect, test } from 'vitest';
import type { Customer } from '../../domain/records/customers';
import {
  customerNameMatchRank,
  hasOpenBalance,
  normalizeCustomerInput,
  phoneMatchesQuery,
} from './customer-rules';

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

test.each([
  { query: '12-3', matches: true },
  { query: '(90) 123', matches: true },
  { query: '321', matches: false },
  { query: '12a', matches: false },
  { query: '()', matches: false },
])('the phone is found by "$query": $matches', ({ query, matches }) => {
  expect(phoneMatchesQuery('+998 (90) 123-45-67', query)).toBe(matches);
});

test.each([
  { name: 'Абдулла', shopName: null, rank: 0 },
  { name: 'Карим', shopName: 'Абу-Сахий', rank: 1 },
  { name: 'Кабаб (Аброр)', shopName: null, rank: 1 },
  { name: 'Кабаб', shopName: null, rank: 2 },
  { name: 'Карим', shopName: null, rank: 2 },
])('$name $shopName is of rank $rank for "аб"', ({ name, shopName, rank }) => {
  const customer: Pick<Customer, 'name' | 'shopName' | 'phone'> = { name, shopName, phone: null };
  expect(customerNameMatchRank(customer, 'аб')).toBe(rank);
});

test('credit is an open balance, a debt below nothing is not', () => {
  expect(hasOpenBalance({ outstandingBalance: 0, creditBalance: 5 })).toBe(true);
  expect(hasOpenBalance({ outstandingBalance: -5, creditBalance: 0 })).toBe(false);
});
