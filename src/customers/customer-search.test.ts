import { expect, test } from 'vitest';
import { customerNameMatchRank, phoneMatchesQuery, searchCustomerRows } from './customer-search';
import { buildCustomerRecord } from './editing/create-customer';
import type { CustomerInput } from './editing/customer-input';

const customer = (customerId: string, input: CustomerInput) =>
  buildCustomerRecord({ input, customerId: `00000000-0000-4000-8000-00000000000${customerId}`, now: 1 });

const customers = [
  customer('1', { name: 'Козим', phone: '+998 (90) 123-45-67' }),
  customer('2', { name: 'Дилноза', shopName: 'Азиза мода' }),
  customer('3', { name: 'Азиз ака 10' }),
  customer('4', { name: 'Азиз ака 9' }),
  customer('5', { name: 'Паризод', phone: '901 23 4567' }),
  customer('6', { name: 'Oʻktam' }),
  customer('8', { name: 'Артём', shopName: 'Ёлка' }),
  { ...customer('7', { name: 'Азиз старый' }), deletedAt: 5 },
];

test.each([
  ['азиз', ['Азиз ака 9', 'Азиз ака 10', 'Дилноза Азиза мода']],
  ['ИЗ', ['Азиз ака 9', 'Азиз ака 10', 'Дилноза Азиза мода', 'Паризод']],
  ['90 123-45', ['Козим', 'Паризод']],
  ['\u202d+998 90 123\u201145\u201167\u202c', ['Козим', 'Паризод']],
  ['998901234567', ['Козим', 'Паризод']],
  ['+998 90 1', ['Козим', 'Паризод']],
  ['90 123 а', []],
  ['- +', []],
  ["o'ktam", ['Oʻktam']],
  ['артем ел', ['Артём Ёлка']],
  ['азиз мода', ['Дилноза Азиза мода']],
])('"%s" finds %j in this order', (query, names) => {
  expect(searchCustomerRows(customers, query).map(({ name }) => name)).toEqual(names);
});

test('without a query every customer but the hidden ones is listed', () => {
  expect(searchCustomerRows(customers, '  ')).toHaveLength(7);
});

test.each([
  { query: '12-3', matches: true },
  { query: '(90) 123', matches: true },
  { query: '321', matches: false },
  { query: '99 812 3', matches: false },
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
  expect(customerNameMatchRank({ name, shopName }, 'аб')).toBe(rank);
});
