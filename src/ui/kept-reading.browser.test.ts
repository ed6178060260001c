import { afterEach, expect, test } from 'vitest';
import { waitMs } from '../platform/idle';
import { posDatabase } from '../store/database';
import { computeStoreContextAhead } from '../store/store-context';
import { clearDevice, signInOnDevice, testSession, testStore } from '../store/test-device';
import { keptReading } from './kept-reading';

const { stores, products } = posDatabase;
const names = keptReading(async () => (await stores.toArray()).map(({ name }) => name));

afterEach(clearDevice);

test('what was read is known until something changes that it was read from', async () => {
  await stores.put(testStore({ name: 'Чорсу' }));
  expect(await names.renew()).toEqual(['Чорсу']);
  await expect.poll(names.current).toEqual(['Чорсу']);

  await products.clear();
  await products.count();
  expect(names.current()).toEqual(['Чорсу']);

  await stores.put(testStore({ name: 'Ипподром' }));
  await expect.poll(names.current).toBeUndefined();
  expect(await names.renew()).toEqual(['Ипподром']);
});

test('what changes while it is read is not taken for known, and nobody waits for ever', async () => {
  let goOn: (() => void) | undefined;
  const counted = keptReading(async () => {
    const count = await stores.count();
    await new Promise<void>((resolve) => {
      goOn = resolve;
    });
    return count;
  });
  const reading = counted.renew();
  await expect.poll(() => goOn).toBeDefined();
  await stores.put(testStore({ name: 'Чорсу' }));
  goOn?.();
  expect(await reading).toBe(0);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(counted.current()).toBeUndefined();
});

test('whoever asks while another does gets his answer as well', async () => {
  expect(await Promise.all([names.renew(), names.renew()])).toEqual([[], []]);
  await expect.poll(names.current).toEqual([]);
});

test('what is read for the store at work outlives a sync that brings nothing, but no change of the account', async () => {
  await signInOnDevice();
  const atWork = keptReading(async () => (await computeStoreContextAhead())?.storeId);
  const storeId = await atWork.renew();
  await expect.poll(atWork.current).toBe(storeId);
  await posDatabase.syncState.update('sync', { status: 'syncing' });
  await waitMs(100);
  expect(atWork.current()).toBe(storeId);

  await posDatabase.authSession.put(testSession({ role: 'seller' }));
  await expect.poll(atWork.current).toBeUndefined();
});
