import { afterEach, expect, test, vi } from 'vitest';
import { openCartPrefix, persistentStore, unfinishedWorkPrefix } from '../platform/key-value-store';
import { keepTypedOnDisk, whenTypedIsOnDisk } from './typed-on-disk';

const expense = `${unfinishedWorkPrefix}expense`;
const customer = `${unfinishedWorkPrefix}customer`;
const note = `${openCartPrefix}note`;

const { read, write, remove } = persistentStore;

afterEach(() => vi.restoreAllMocks());

/** The browser had written its small storage to the disk when it last stood like this. */
async function dieWith(entries: Record<string, string>): Promise<void> {
  await whenTypedIsOnDisk();
  localStorage.clear();
  for (const [key, text] of Object.entries(entries)) localStorage.setItem(key, text);
}

test('after a dead battery what was typed last is back, and what was saved or given up is not', async () => {
  await keepTypedOnDisk();
  write('theme', 'dark');
  write(expense, 'Аренда');
  write(customer, 'Азиз');
  const onDisk = { ...localStorage };
  write(note, 'Заберёт');
  for (const text of ['Аренда с', 'Аренда ск', 'Аренда склада']) write(expense, text);
  remove(customer);

  await dieWith(onDisk);
  await keepTypedOnDisk();
  expect([expense, note, customer, 'theme'].map(read)).toEqual(['Аренда склада', 'Заберёт', null, 'dark']);

  // It goes on from there, also when the same happens again.
  write(expense, 'Такси');
  await dieWith(onDisk);
  await keepTypedOnDisk();
  expect(read(expense)).toBe('Такси');
});

test('what somebody else had typed stays away with all his data', async () => {
  await keepTypedOnDisk();
  write(expense, 'Аренда');
  write(note, 'Долг спросить');
  const onDisk = { ...localStorage };
  persistentStore.removeAllUnder(unfinishedWorkPrefix);
  persistentStore.removeAllUnder(openCartPrefix);
  await dieWith(onDisk);
  await keepTypedOnDisk();
  expect([expense, note].map(read)).toEqual([null, null]);
});

test('a phone without room or a database stops nobody from typing', async () => {
  await keepTypedOnDisk();
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  write(expense, 'Аренда');
  await whenTypedIsOnDisk();
  await keepTypedOnDisk();
  expect(read(expense)).toBe('Аренда');

  vi.restoreAllMocks();
  write(note, 'Заберёт');
  await dieWith({});
  await keepTypedOnDisk();
  expect([expense, note].map(read)).toEqual(['Аренда', 'Заберёт']);
});
