import { afterEach, expect, test, vi } from 'vitest';
import { sampleMovement } from '../domain/commands/sample-records';
import { keepPhoneFree } from '../platform/idle';
import { posDatabase } from '../store/database';
import { readPack } from '../store/row-packs';
import { stockSums } from '../store/stock-sums';
import { countApart } from './count-apart';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('a thread of its own counts the stock into its pack, and says so where it cannot', async () => {
  await posDatabase.stockMovements.put(sampleMovement({ quantityDelta: 7 }));
  expect(await countApart('stockSums')).toBe(true);
  const pack = await readPack('stockSums', `${posDatabase.verno} ${stockSums.version}`);
  expect(pack?.rows).toMatchObject([{ quantityDelta: 7, rowCount: 1 }]);
  expect(await countApart('no such count')).toBe(false);
});

test('a thread rests while somebody saves, and one whose code never arrives is not waited for', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const told: unknown[] = [];
  const Silent = vi.fn(function (this: object) {
    Object.assign(this, { postMessage: (message: unknown) => told.push(message), terminate: () => {} });
  });
  vi.stubGlobal('Worker', Silent);
  const counted = Promise.all([countApart('stockSums'), countApart('soldSums')]);
  await vi.waitFor(() => expect(told).toEqual(['stockSums']));
  keepPhoneFree();
  expect(told).toEqual(['stockSums', null]);
  await vi.advanceTimersByTimeAsync(5_000);
  expect(await counted).toEqual([false, false]);
  expect(Silent).toHaveBeenCalledOnce();
});
