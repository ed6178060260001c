import { expect, test } from 'vitest';
import { addPacks, type QuantityChange } from './LineCard';
import { createQuantityQueue } from './line-quantity-queue';

const plusPack = addPacks(1, 10);
const minusOne: QuantityChange = (quantity) => Math.max(1, quantity - 1);

/** A draft of one line whose writes take a while; those of the given quantities fail. */
function slowDraft(stored: number, refused: number[] = []) {
  const writes: number[] = [];
  const queue = createQuantityQueue({
    read: async () => stored,
    write: async (_draftId, _lineId, quantity) => {
      await new Promise((resolve) => setTimeout(resolve, 5 - writes.length));
      writes.push(quantity);
      if (refused.includes(quantity)) throw new Error('refused');
      return writes.length;
    },
  });
  const tap = (change: QuantityChange) => queue.enqueue('draft', 'line', change);
  return { writes, queue, tap };
}

test.each<{ name: string; stored: number; taps: QuantityChange[]; refused?: number[]; writes: number[] }>([
  {
    name: 'quick taps add up in their order',
    stored: 10,
    taps: [plusPack, plusPack, minusOne],
    writes: [20, 30, 29],
  },
  { name: 'the last piece stays, without a write', stored: 1, taps: [minusOne, minusOne], writes: [] },
  {
    name: 'a tap behind a failed write carries both',
    stored: 10,
    taps: [plusPack, plusPack],
    refused: [20],
    writes: [20, 30],
  },
  {
    name: 'also one that changes nothing itself',
    stored: 2,
    taps: [minusOne, minusOne],
    refused: [1],
    writes: [1, 1],
  },
])('$name', async ({ stored, taps, refused, writes }) => {
  const draft = slowDraft(stored, refused);
  for (const change of taps) draft.tap(change).completion.catch(() => undefined);
  await draft.queue.whenIdle('draft');
  expect(draft.writes).toEqual(writes);
});

test('waiting for a draft also waits for what is tapped meanwhile', async () => {
  const { queue, tap, writes } = slowDraft(1);
  const first = tap(plusPack);
  void first.completion.then(() => tap(plusPack));
  await queue.whenIdle('draft');
  expect(writes).toEqual([11, 21]);
  expect(first.isLatest()).toBe(false);
});
