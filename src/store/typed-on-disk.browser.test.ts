import { afterEach, expect, test, vi } from 'vitest';
import { waitMs } from '../platform/idle';
import {
  openCartPrefix,
  persistentStore,
  tagChatPrefix,
  unfinishedWorkPrefix,
} from '../platform/key-value-store';
import { answerOf } from './plain-indexed-db';
import { keepTypedOnDisk, whenTypedIsOnDisk } from './typed-on-disk';

const expense = `${unfinishedWorkPrefix}expense`;
const customer = `${unfinishedWorkPrefix}customer`;
const note = `${openCartPrefix}note`;
const behindNote = `${note}:waiting`;
const words = `${tagChatPrefix}words`;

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

/** A slow phone: nothing is read before the answer is called. */
async function holdUpDatabase(): Promise<() => void> {
  const database = await answerOf<IDBDatabase>(indexedDB.open('quillet-typed'));
  const texts = database.transaction('typed', 'readwrite').objectStore('typed');
  let isHeldUp = true;
  function goOn() {
    if (isHeldUp) texts.count().onsuccess = goOn;
    else database.close();
  }
  goOn();
  return () => {
    isHeldUp = false;
  };
}

test('whoever goes on before it is back loses nothing but what he has changed himself', async () => {
  await keepTypedOnDisk();
  write(customer, 'Азиз');
  const onDisk = { ...localStorage };
  write(expense, 'Аренда');
  write(note, 'Заберёт');
  write(behindNote, 'Перезвонит');
  remove(customer);
  await dieWith(onDisk);
  const answer = await holdUpDatabase();
  const isBack = keepTypedOnDisk();
  write(note, 'Позвонить');
  remove(note);
  // Whoever closes an empty form gives up nothing.
  remove(behindNote);
  await waitMs(100);
  answer();
  await isBack;
  const whatIsLeft = () => [expense, note, behindNote, customer].map(read);
  expect(whatIsLeft()).toEqual(['Аренда', null, 'Перезвонит', null]);

  await dieWith(onDisk);
  await keepTypedOnDisk();
  expect(whatIsLeft()).toEqual(['Аренда', null, 'Перезвонит', null]);
});

test('taught words come back as well, and those that an older build had not put there stay', async () => {
  await keepTypedOnDisk();
  const onDisk: Record<string, string> = { ...localStorage };
  write(expense, 'Аренда');
  await dieWith({ ...onDisk, [words]: 'пике' });
  await keepTypedOnDisk();
  expect([expense, words].map(read)).toEqual(['Аренда', 'пике']);

  write(words, 'пике, лён');
  await dieWith(onDisk);
  await keepTypedOnDisk();
  expect(read(words)).toBe('пике, лён');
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
