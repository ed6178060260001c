import { expect, test, vi } from 'vitest';
import { byId } from '../../domain/collections';
import {
  sampleId,
  sampleLot,
  sampleMovement,
  sampleProduct,
  sampleSale,
  sampleSaleLine,
  sampleVariant,
} from '../../domain/commands/sample-records';
import { addDaysToDayKey } from '../../domain/format/days';
import { posDatabase } from '../database';
import { packAnew } from '../kept-states';
import { startNewRun } from '../new-run-in-test';
import { settled } from '../plain-indexed-db';
import type { Identified } from '../row-journal';
import { deleteRowPacks, readPack, writePack } from '../row-packs';
import { currentGoods } from './current-goods';
import { type KeptCount, sourceOf } from './kept-counts';
import { compareWithPlainCount, oneOf, printOfRule, upTo } from './kept-counts-in-test';
import { lastSales } from './last-sales';
import { lotStocks, stockValueAtCost } from './lot-stocks';
import { recentlySoldSums, soldSums } from './sold-sums';
import { countStock, loadStockSums, stockSums } from './stock-sums';
import { onHandStockValueAtCost } from './stock-value-in-test';
import { tablesInTest } from './tables-in-test';

vi.mock('../row-packs', { spy: true });

const someMovement = () =>
  sampleMovement({
    id: sampleId(1 + upTo(300)),
    variantId: sampleId(400 + upTo(8)),
    storeId: oneOf([sampleId(91), null]),
    locationId: sampleId(71 + upTo(2)),
    lotId: oneOf([null, sampleId(51), sampleId(52), sampleId(53)]),
    quantityDelta: upTo(9) - 4,
  });
const someLot = () => sampleLot({ id: sampleId(51 + upTo(4)), unitCost: 100 * upTo(9) });

test('the stock kept is that of all movements, whoever has changed what and however it ended', () =>
  // Of some goods the lots are told apart, of others not, and with every change that can be others.
  compareWithPlainCount(countStock(20), { stockMovements: someMovement }));

test('what is kept of each lot is what all movements leave of it, also where the lot comes later', () =>
  compareWithPlainCount(lotStocks, { stockMovements: someMovement, stockLots: someLot }));

test('the stock is worth what its lots cost, and without a lot what the variant costs', async () => {
  const variants = [401, 402, 403].map((id) => sampleVariant({ id: sampleId(id), defaultUnitCost: id }));
  for (let round = 0; round < 50; round += 1) {
    const stockMovements = [...byId(Array.from({ length: 40 }, someMovement)).values()];
    const stockLots = [...byId([someLot(), someLot()]).values()];
    const stocks = await lotStocks.countAll(tablesInTest({ stockMovements, stockLots }));
    expect(stockValueAtCost(stocks, variants)).toBe(
      onHandStockValueAtCost({ stockMovements, stockLots, variants }),
    );
  }
});

const today = '2026-12-24';

const someSold = {
  sales: () =>
    sampleSale({
      id: sampleId(1 + upTo(60)),
      storeId: oneOf([sampleId(91), null]),
      dayKey: addDaysToDayKey(today, -upTo(90)),
      finalizedAt: 1 + upTo(50),
      saleType: oneOf(['retail', 'retail', 'return']),
      ...oneOf([{}, {}, { status: 'voided', voidedBySaleId: sampleId(99), voidReason: 'other' }] as const),
    }),
  // A line may come before its sale, or belong to another one than before.
  saleLines: () =>
    sampleSaleLine({
      id: sampleId(1 + upTo(300)),
      saleId: sampleId(1 + upTo(60)),
      variantId: sampleId(400 + upTo(8)),
      quantity: 1 + upTo(9),
    }),
};
const soldCounts: KeptCount<Identified>[] = [soldSums, recentlySoldSums(today), lastSales] as never;

test.each(soldCounts)('$name are those of all sales', (count) => compareWithPlainCount(count, someSold));

const someGoods = {
  products: () =>
    sampleProduct({
      id: sampleId(1 + upTo(60)),
      mergedIntoProductId: oneOf([null, null, null, sampleId(1 + upTo(60))]),
    }),
  productVariants: () =>
    sampleVariant({
      id: sampleId(100 + upTo(200)),
      productId: sampleId(1 + upTo(60)),
      isActive: oneOf([true, false]),
    }),
};

test('the current goods are those that are not archived, with all their variants', () =>
  compareWithPlainCount(currentGoods, someGoods));

test('who changes what is counted gives it the next version', async () => {
  const stockRows = { stockMovements: someMovement, stockLots: someLot };
  expect([
    await printOfRule(countStock(20), stockRows),
    await printOfRule(lotStocks, stockRows),
    await printOfRule(soldSums, someSold),
    await printOfRule(recentlySoldSums(today), someSold),
    await printOfRule(lastSales, someSold),
    await printOfRule(currentGoods, someGoods),
  ]).toEqual([
    'version 2 20: 4d7ab2f8',
    'version 1: eae0dc8e',
    'version 1: 412eaae8',
    'version 1 2026-11-01: a4028aee',
    'version 1: 34fff95e',
    'version 1: 6d9af060',
  ]);
});

test('a first count takes its time, and what is sold meanwhile is in it', async () => {
  await posDatabase.stockMovements.clear();
  const movement = (number: number, quantityDelta: number) =>
    sampleMovement({ id: sampleId(number), variantId: sampleId(400 + (number % 9)), quantityDelta });
  const { stockMovements } = posDatabase;
  await stockMovements.bulkPut(Array.from({ length: 5_000 }, (_none, number) => movement(2 * number, 1)));
  const { readKept } = await startNewRun();
  let isCounted = false;
  const counting = readKept(sourceOf({ ...stockSums, version: 'first' }), []).finally(() => {
    isCounted = true;
  });
  let sold = 0;
  for (; !isCounted; sold += 1) {
    await stockMovements.bulkPut([1, 2, 3].map(() => movement(upTo(11_000), 5)));
    await stockMovements.bulkDelete([sampleId(upTo(11_000)), sampleId(upTo(11_000))]);
  }
  expect(sold).toBeGreaterThan(3);
  await counting;
  const { shown } = await readKept(sourceOf({ ...stockSums, version: 'first' }), []);
  expect(shown).toEqual(
    await stockSums.countAll(tablesInTest({ stockMovements: await stockMovements.toArray() })),
  );
});

test('what a thread of its own has counted is taken over, with what was sold meanwhile', async () => {
  await posDatabase.stockMovements.bulkPut(Array.from({ length: 40 }, someMovement));
  const countAll = vi.fn(stockSums.countAll);
  const source = sourceOf({ ...stockSums, name: 'apart', countAll });
  for (const isPacked of [false, true]) {
    countAll.mockClear();
    await deleteRowPacks();
    const { countLargeStatesIn, readKept } = await startNewRun();
    const pack = async () => {
      if (isPacked) await packAnew(sourceOf({ ...stockSums, name: 'apart' }));
      await posDatabase.stockMovements.put(someMovement());
      return isPacked;
    };
    countLargeStatesIn({ pack, lookUp: async () => null }, 0);
    const { shown } = await readKept(source, []);
    const stockMovements = await posDatabase.stockMovements.toArray();
    expect(shown).toEqual(await stockSums.countAll(tablesInTest({ stockMovements })));
    expect(countAll).toHaveBeenCalledTimes(isPacked ? 0 : 1);
  }
});

test('whoever signs out while a thread counts leaves no figures behind', async () => {
  await posDatabase.stockMovements.put(someMovement());
  const countAll: typeof stockSums.countAll = async (tables) => {
    const sums = await stockSums.countAll(tables);
    await posDatabase.stockMovements.clear();
    await deleteRowPacks();
    return sums;
  };
  await packAnew(sourceOf({ ...stockSums, countAll }));
  expect(await readPack(stockSums.name, `${posDatabase.verno} ${stockSums.version}`)).toBeNull();
});

const someWaiting = (count: number) =>
  Array.from({ length: count }, (_none, index) => {
    const payload = someMovement();
    const fields = { id: sampleId(9_000 + index), mutationId: 'sale', changeIndex: index, createdAt: 1 };
    return {
      ...fields,
      table: 'stockMovements',
      recordId: payload.id,
      operation: 'upsert',
      payload,
    } as const;
  });
const countWaiting = (pendingChanges: ReturnType<typeof someWaiting>) =>
  stockSums.countAll(
    tablesInTest({ stockMovements: [...byId(pendingChanges.map(({ payload }) => payload)).values()] }),
  );

test('after a day without a connection thousands of waiting changes are taken in step by step', async () => {
  await posDatabase.stockMovements.clear();
  const waiting = someWaiting(1_300);
  for (const pendingChanges of [waiting, waiting.slice(900), []]) {
    expect(await loadStockSums(pendingChanges)).toEqual(await countWaiting(pendingChanges));
  }
  // Each of two readers undoes what the other one's list has brought.
  const [sums, sameSums] = await Promise.all([waiting, structuredClone(waiting)].map(loadStockSums));
  expect(sums).toEqual(sameSums);
});

test('the next start does not go through thousands of waiting changes again', async () => {
  await posDatabase.stockMovements.clear();
  const correct = vi.fn(stockSums.correct);
  const source = sourceOf({ ...stockSums, name: 'waiting', correct }, Infinity);
  const waiting = someWaiting(1_300);
  const readInNewRun = async (pendingChanges: typeof waiting) => {
    correct.mockClear();
    const { shown } = await (await startNewRun()).readKept(source, structuredClone(pendingChanges));
    expect(shown).toEqual(await countWaiting(pendingChanges));
  };
  await readInNewRun(waiting);
  const version = `${posDatabase.verno} ${stockSums.version}`;
  await expect.poll(() => readPack('waiting', version)).not.toBeNull();

  vi.mocked(writePack).mockClear();
  await readInNewRun(waiting);
  expect(correct).not.toHaveBeenCalled();
  expect(writePack).not.toHaveBeenCalled();
  // One more was sold, and then the server has taken the first ones.
  await readInNewRun([...waiting, ...someWaiting(1_301).slice(1_300)]);
  await readInNewRun(waiting.slice(700));
});

test('what a power cut has taken from the database, but not from a pack, does not count for ever', async () => {
  const { stockMovements, syncOutbox } = posDatabase;
  await stockMovements.clear();
  await stockMovements.put(someMovement());
  const journalBefore = await syncOutbox.toArray();
  const lost = sampleMovement({ id: sampleId(901), quantityDelta: 500 });
  await stockMovements.put(lost);
  const source = sourceOf({ ...stockSums, name: 'power cut' });
  await (await startNewRun()).readKept(source, []);
  await expect.poll(() => readPack('power cut', `${posDatabase.verno} ${stockSums.version}`)).not.toBeNull();
  const powerCut = posDatabase.backendDB().transaction([stockMovements.name, syncOutbox.name], 'readwrite');
  powerCut.objectStore(stockMovements.name).delete(lost.id);
  powerCut.objectStore(syncOutbox.name).clear();
  for (const entry of journalBefore) powerCut.objectStore(syncOutbox.name).put(entry);
  await settled(powerCut);

  // What is sold next gets the number of what was lost.
  await stockMovements.put(sampleMovement({ id: sampleId(902), quantityDelta: -2 }));
  const { shown } = await (await startNewRun()).readKept(source, []);
  expect(shown).toEqual(
    await stockSums.countAll(tablesInTest({ stockMovements: await stockMovements.toArray() })),
  );
});

test('where there is nothing to count, the next start knows it', async () => {
  await posDatabase.stockMovements.clear();
  const countAll = vi.fn(stockSums.countAll);
  const nothing = sourceOf({ ...stockSums, name: 'nothing', countAll });
  await (await startNewRun()).readKept(nothing, []);
  const version = `${posDatabase.verno} ${stockSums.version}`;
  await expect.poll(() => readPack('nothing', version)).not.toBeNull();
  expect((await (await startNewRun()).readKept(nothing, [])).shown).toEqual([]);
  expect(countAll).toHaveBeenCalledOnce();
});
