import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  sampleId,
  sampleMovement,
  sampleSale,
  sampleSaleLine,
  sampleVariant,
} from '../domain/commands/sample-records';
import type { LocalPendingChange } from '../domain/commands/sync-records';
import type { ProductVariant } from '../domain/records/products';
import type { Sale } from '../domain/records/sales';
import { keepPhoneFree } from '../platform/idle';
import { posDatabase } from '../store/database';
import { loadFiguresOfGoods } from '../store/figures/figures-of-goods';
import { soldSums } from '../store/figures/sold-sums';
import { stockSums } from '../store/figures/stock-sums';
import { countLargeStatesIn } from '../store/kept-states';
import { readPack } from '../store/row-packs';
import { countingThread } from './count-apart';

// Here the thread's code comes in hundreds of files: on a busy machine it would be given up before it has begun.
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('a thread of its own counts the stock into its pack, and says so where it cannot', async () => {
  await posDatabase.stockMovements.put(sampleMovement({ quantityDelta: 7 }));
  expect(await countingThread.pack('stockSums', false)).toBe(true);
  const pack = await readPack('stockSums', `${posDatabase.verno} ${stockSums.version}`);
  expect(pack?.rows).toMatchObject([{ quantityDelta: 7, rowCount: 1 }]);
  expect(await countingThread.pack('no such count', false)).toBe(false);
});

test('the thread of a page that sleeps ends at once, and counts anew when the page is seen again', async () => {
  await posDatabase.open();
  const end = vi.spyOn(Worker.prototype, 'terminate');
  const packed = countingThread.pack('stockSums', false);
  await Promise.resolve();
  document.dispatchEvent(new Event('freeze'));
  expect(end).toHaveBeenCalledTimes(1);
  document.dispatchEvent(new Event('resume'));
  expect(await packed).toBe(true);
});

test('while all is counted, the figures of some goods are looked up, with what waits for the server', async () => {
  const [asked, other] = [sampleVariant({ id: sampleId(401) }), sampleVariant({ id: sampleId(402) })];
  const movement = (id: number, { id: variantId }: ProductVariant, quantityDelta: number) =>
    sampleMovement({ id: sampleId(id), variantId, quantityDelta });
  const line = (id: number, { id: saleId }: Sale, { id: variantId }: ProductVariant) =>
    sampleSaleLine({ id: sampleId(id), saleId, variantId, quantity: 3 });
  const sale = sampleSale({ id: sampleId(1) });
  const takenBack = sampleSale({ id: sampleId(2), saleType: 'return' });
  await posDatabase.stockMovements.clear();
  await posDatabase.stockMovements.bulkPut([movement(1, asked, 7), movement(2, other, 5)]);
  await posDatabase.sales.bulkPut([sale, takenBack]);
  await posDatabase.saleLines.bulkPut([
    line(1, sale, asked),
    line(2, sale, other),
    line(3, takenBack, asked),
  ]);
  const sold = movement(3, asked, -2);
  const waiting: LocalPendingChange = {
    ...{ id: sampleId(900), mutationId: sampleId(901), changeIndex: 0, createdAt: 1 },
    ...{ table: 'stockMovements', recordId: sold.id, operation: 'upsert', payload: sold },
  };

  countLargeStatesIn(countingThread);
  const [goods, endless] = [Promise.resolve({ variants: [asked] }), new Promise<never>(() => {})];
  const lookedUp = Promise.all([
    loadFiguresOfGoods(stockSums, endless, goods, [waiting]),
    loadFiguresOfGoods(soldSums, endless, goods, [waiting]),
  ]);
  await vi.advanceTimersByTimeAsync(2_000);
  const [stock, soldPieces] = await lookedUp;
  expect(stock).toMatchObject([{ variantId: asked.id, quantityDelta: 5, rowCount: 2 }]);
  expect(soldPieces).toMatchObject([{ variantId: asked.id, quantityDelta: 3, rowCount: 1 }]);

  // What changes until the count is there needs no second look.
  const lookUp = vi.fn(countingThread.lookUp);
  countLargeStatesIn({ ...countingThread, lookUp });
  await posDatabase.stockMovements.put(movement(4, asked, 1));
  const followed = loadFiguresOfGoods(stockSums, endless, goods, []);
  await vi.advanceTimersByTimeAsync(0);
  expect(await followed).toMatchObject([{ variantId: asked.id, quantityDelta: 8, rowCount: 2 }]);
  expect(lookUp).not.toHaveBeenCalled();
});

test('a thread rests while somebody saves, and one whose code comes late is not waited for until it begins in time', async () => {
  const told: unknown[] = [];
  const threads: Worker[] = [];
  const Silent = vi.fn(function (this: Worker) {
    Object.assign(this, { postMessage: (message: unknown) => told.push(message), terminate: () => {} });
    threads.push(this);
  });
  vi.stubGlobal('Worker', Silent);
  const say = (data: unknown) => threads.at(-1)?.onmessage?.(new MessageEvent('message', { data }));
  const counted = Promise.all([
    countingThread.pack('stockSums', false),
    countingThread.pack('soldSums', false),
  ]);
  await vi.waitFor(() => expect(told).toEqual([{ name: 'stockSums' }]), 10_000);
  keepPhoneFree();
  expect(told).toEqual([{ name: 'stockSums' }, null]);
  await vi.advanceTimersByTimeAsync(5_000);
  expect(await counted).toEqual([false, false]);
  expect(Silent).toHaveBeenCalledOnce();

  await vi.advanceTimersByTimeAsync(10_000);
  expect(Silent).toHaveBeenCalledTimes(2);
  expect(await countingThread.pack('stockSums', false)).toBe(false);
  expect(Silent).toHaveBeenCalledTimes(2);
  say('begun');
  say(null);
  const next = countingThread.pack('stockSums', false);
  await vi.waitFor(() => expect(Silent).toHaveBeenCalledTimes(3), 10_000);
  say(true);
  expect(await next).toBe(true);
});
