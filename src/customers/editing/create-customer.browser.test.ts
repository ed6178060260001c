import { afterEach, beforeEach, expect, test } from 'vitest';
import { posDatabase } from '../../store/database';
import { loadLocalCustomers } from '../../store/table-readers';
import { closeDevice, openDevice } from '../../sync/test-modes';
import { createCustomer } from './create-customer';

beforeEach(() => openDevice('demo'));
afterEach(closeDevice);

test('a new customer is stored clean and can be found at once', async () => {
  const id = await createCustomer({ name: '  Азиз   ака ', shopName: '', phone: ' 90 1 ' });
  expect(await loadLocalCustomers()).toMatchObject([
    { id, name: 'Азиз ака', shopName: null, phone: '90 1', searchText: 'азиз ака 90 1', deletedAt: null },
  ]);
});

test('a name of blanks is refused and nothing is stored', async () => {
  await expect(createCustomer({ name: '  ' })).rejects.toThrow('Заполните поле «Имя».');
  expect(await posDatabase.customers.count()).toBe(0);
});
