import { expect, test, vi } from 'vitest';
import type { Store } from '../domain/records/stores';
import { posDatabase } from '../store/database';
import { testStore } from '../store/test-device';
import { renderInTest } from './render-in-test';
import { useLiveQuery } from './use-live-query';

const { stores } = posDatabase;
const nameNow = async () => (await stores.toCollection().first())?.name;

let shown: string | undefined;

function Probe() {
  shown = useLiveQuery(async () => {
    const name = await nameNow();
    for (let step = 0; step < 20; step += 1) await stores.count();
    return name;
  });
  return null;
}

async function writeWithoutPause(isWanted: () => boolean): Promise<void> {
  for (let name = 1; isWanted(); name += 1) await stores.put(testStore({ name: String(name) }));
}

test('a slow read shows what it has found although the table keeps changing', async () => {
  await stores.put(testStore({ name: '0' }));
  const view = renderInTest(<Probe />);
  await expect.poll(() => shown).toBe('0');

  let isChanging = true;
  const writing = writeWithoutPause(() => isChanging);
  await expect.poll(() => Number(shown)).toBeGreaterThan(0);
  isChanging = false;
  await writing;
  await vi.waitFor(async () => expect(shown).toBe(await nameNow()), 10_000);
  view.unmount();
  await stores.clear();
});

let read: (string | undefined)[];

function RestingProbe() {
  const query = async () => {
    read.push(await nameNow());
  };
  useLiveQuery(query, [], undefined, restMs);
  return null;
}

/** Far above what a busy machine takes for one change. */
const restMs = 2_000;

test('what may rest is read again once, after the last of several changes', async () => {
  read = [];
  await stores.put(testStore({ name: 'first' }));
  const view = renderInTest(<RestingProbe />);
  await expect.poll(() => read).toEqual(['first']);
  for (const round of ['a', 'b']) {
    for (const number of [1, 2, 3]) {
      await stores.put(testStore({ name: `${round}${number}` }));
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
    await expect.poll(() => read.at(-1)).toBe(`${round}3`);
  }
  expect(read).toEqual(['first', 'a3', 'b3']);
  view.unmount();
  await stores.clear();
});

interface Found {
  asked: object;
  stores: Store[];
}

let drawn: (Found | undefined)[];

function FollowingProbe({ asked }: { asked: object }) {
  drawn.push(useLiveQuery(async () => ({ asked, stores: await stores.toArray() }), [asked]));
  return null;
}

test('a read that finds the same again leaves the very object, unless something else was asked for', async () => {
  drawn = [];
  await stores.put(testStore({ name: 'first' }));
  const view = renderInTest(<FollowingProbe asked={{ day: 1 }} />);
  await expect.poll(() => drawn.at(-1)?.stores).toHaveLength(1);
  const first = drawn.at(-1);
  await stores.put(testStore({ name: 'first' }));
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(drawn.at(-1)).toBe(first);

  await stores.put(testStore({ name: 'second' }));
  await expect.poll(() => drawn.at(-1)?.stores[0]?.name).toBe('second');
  const askedAnew = { day: 1 };
  view.rerender(<FollowingProbe asked={askedAnew} />);
  await expect.poll(() => drawn.at(-1)?.asked).toBe(askedAnew);
  view.unmount();
  await stores.clear();
});
