import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import {
  closeShop,
  fillDraft,
  openShop,
  readShop,
  shopVariant,
  startingStock,
} from '../../accounting/accounting-fixtures';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import { sampleMovement } from '../../domain/commands/sample-records';
import { defaultStoreLocationId as shopId } from '../../domain/records/locations';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { posDatabase } from '../../store/database';
import { onHandStockValueAtCost } from '../../store/figures/stock-value-in-test';
import { loadLocalStockLots } from '../../store/large-tables-in-test';
import { loadLocalStockLocations } from '../../store/table-readers';
import { testId, testStore } from '../../store/test-device';
import { checkAdjustPrecondition } from './adjust-precondition';
import { adjustStock } from './adjust-stock';
import { createContainerLocation, updateLocation } from './location-mutators';
import { receiveIntoNewContainer, receiveStock } from './receive-stock';
import { transferStock, transferStockItem } from './transfer-stock';

afterEach(closeShop);

const goods = { variantId: shopVariant.id, note: null };
const count = (countedOnHand: number, locationId: string | null = null, shownOnHand?: number) =>
  adjustStock({
    ...goods,
    locationId,
    countedOnHand,
    reason: 'count-correction',
    ...(shownOnHand !== undefined && { shownOnHand }),
  });
const carry = (quantity: number, fromLocationId: string, toLocationId: string) =>
  transferStockItem({ ...goods, quantity, fromLocationId, toLocationId });
const sell = async (quantity: number) =>
  finalizeSale({ draftId: await fillDraft({ quantity }), paymentAmountNow: 0, paymentMethod: null });

/** A plain recount: each lot at each place, without those that are empty. */
async function recount() {
  const { stockMovements } = await readShop();
  const pieces = new Map<string, number>();
  for (const { locationId, lotId, quantityDelta } of stockMovements) {
    const key = `${locationId} ${lotId}`;
    pieces.set(key, (pieces.get(key) ?? 0) + quantityDelta);
  }
  const lots = [...pieces].filter(([, count]) => count !== 0);
  const at = (locationId: string) =>
    lots.filter(([key]) => key.startsWith(locationId)).reduce((sum, [, count]) => sum + count, 0);
  return { lots: lots.map(([, count]) => count), at };
}

const stockValue = async () =>
  onHandStockValueAtCost({
    stockLots: await loadLocalStockLots(),
    variants: [],
    stockMovements: (await readShop()).stockMovements,
  });

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openShop(mode));

  test('whatever is done, each place holds what a plain recount says, all of it in lots', async () => {
    const warehouseId = await createContainerLocation('C9');
    const expected = new Map([
      [shopId, startingStock],
      [warehouseId, 0],
    ]);
    let seed = 11;
    const random = (below: number) => {
      seed = (seed * 48_271) % 2_147_483_647;
      return seed % below;
    };
    for (let step = 0; step < 24; step++) {
      const [place, other] = random(2) ? [shopId, warehouseId] : [warehouseId, shopId];
      const there = expected.get(place) ?? 0;
      const quantity = 1 + random(4_000);
      if (step % 3 === 0) {
        await receiveStock({ ...goods, locationId: place, quantity });
        expected.set(place, there + quantity);
      } else if (step % 3 === 1 && quantity !== there) {
        await count(quantity, place);
        expected.set(place, quantity);
      } else if (quantity <= there) {
        const value = await stockValue();
        await carry(quantity, place, other);
        expect(await stockValue()).toBe(value);
        expected.set(place, there - quantity);
        expected.set(other, (expected.get(other) ?? 0) + quantity);
      }
      const { lots, at } = await recount();
      expect([at(shopId), at(warehouseId)]).toEqual([expected.get(shopId), expected.get(warehouseId)]);
      expect(Math.min(...lots)).toBeGreaterThan(0);
    }
  });

  test('two quick taps never take the same pieces twice', async () => {
    const warehouseId = await createContainerLocation('C9');
    const moves = await Promise.allSettled([
      carry(6_000, shopId, warehouseId),
      carry(6_000, shopId, warehouseId),
    ]);
    expect(moves.map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
    const counts = await Promise.allSettled([count(4_100), count(4_100)]);
    expect(counts.map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
    const { at } = await recount();
    expect([at(shopId), at(warehouseId)]).toEqual([4_100, 6_000]);
  });

  test('missing pieces leave the oldest lots, also of goods without a cost; more of those are refused', async () => {
    await posDatabase.productVariants.update(shopVariant.id, { defaultUnitCost: 0 });
    await count(3_000);
    const corrections = (await readShop()).stockMovements.filter(
      ({ movementType }) => movementType === 'adjustment',
    );
    expect(
      corrections
        .map(({ lotId, quantityDelta, countedOnHand }) => [lotId, quantityDelta, countedOnHand])
        .sort(),
    ).toEqual([
      [testId(61), -5_000, 3_000],
      [testId(62), -2_000, 3_000],
    ]);
    await expect(count(3_001)).rejects.toThrow('Пополнение остатка нельзя оформить с себестоимостью 0.');
  });

  test('a count is refused when something was sold since it was begun', async () => {
    await sell(2);
    await expect(count(9_999, null, 10_000)).rejects.toThrow('Остаток изменился во время пересчёта.');
    expect((await recount()).at(shopId)).toBe(9_998);
    await count(9_999, null, 9_998);
    expect((await recount()).at(shopId)).toBe(9_999);
  });

  test('pieces without a lot can be sold once they are counted', async () => {
    await posDatabase.stockMovements.add(
      sampleMovement({ id: testId(79), lotId: null, locationId: shopId, quantityDelta: 9 }),
    );
    await expect(sell(10_009)).rejects.toThrow('парти');
    await count(10_009);
    await sell(10_009);
    expect((await recount()).lots).toEqual([]);
    await expect(count(0)).rejects.toThrow('Корректировка не нужна');
    const inUzbek = (refusal: unknown) => localizedValidationMessage(refusal, 'uz-Latn', 'fallback');
    expect(await count(0).catch(inUzbek)).toContain('Tuzatish shart emas');
  });

  test('two phones carried the same pieces away: a count of nothing empties every lot', async () => {
    await posDatabase.stockMovements.update(testId(71), { quantityDelta: -5_000 });
    const warehouseId = await createContainerLocation('C9');
    await expect(carry(1, shopId, warehouseId)).rejects.toThrow('Недостаточно остатка');
    await count(0);
    expect((await recount()).lots).toEqual([]);
  });

  test('goods come into a new warehouse together with it, or its name stays free', async () => {
    const receipt = { ...goods, containerLabel: 'C9' };
    await expect(receiveIntoNewContainer({ ...receipt, quantity: 0 })).rejects.toThrow('больше нуля');
    const warehouseId = await receiveIntoNewContainer({ ...receipt, quantity: 7 });
    expect((await recount()).at(warehouseId)).toBe(7);
    await expect(receiveIntoNewContainer({ ...receipt, quantity: 7 })).rejects.toThrow('уже существует');
    expect((await loadLocalStockLocations()).map(({ label }) => label).sort()).toEqual(['C9', 'Магазин']);
  });

  const missingId = testId(99);
  test.each([
    ['half a piece', () => receiveStock({ ...goods, locationId: null, quantity: 0.5 }), 'для прихода'],
    ['a receipt nowhere', () => receiveStock({ ...goods, locationId: missingId, quantity: 1 }), 'не найдена'],
    [
      'a receipt of unknown goods',
      () => receiveStock({ note: null, variantId: missingId, locationId: null, quantity: 1 }),
      'Позиция товара не найдена.',
    ],
    ['a count below 0', () => count(-1), 'целым числом от 0'],
    ['a count nowhere', () => count(1, missingId), 'Локация не найдена.'],
    ['a move to nowhere', () => carry(1, shopId, missingId), 'Одна из выбранных локаций недоступна.'],
    [
      'a move of unknown goods',
      () =>
        transferStock({
          lines: [{ variantId: missingId, quantity: 1 }],
          fromLocationId: shopId,
          toLocationId: missingId,
          note: null,
        }),
      'Позиция товара не найдена.',
    ],
  ])('%s is refused and changes nothing', async (_name, write, message) => {
    await expect(write()).rejects.toThrow(message);
    expect((await readShop()).stockMovements).toHaveLength(2);
  });

  test('a hidden warehouse takes nothing', async () => {
    const warehouseId = await createContainerLocation('C9');
    await updateLocation(warehouseId, { isActive: false });
    await expect(carry(1, shopId, warehouseId)).rejects.toThrow('недоступна');
    await expect(receiveStock({ ...goods, locationId: warehouseId, quantity: 1 })).rejects.toThrow(
      'Локация не найдена.',
    );
  });

  test('goods that are off the list are not received', async () => {
    await posDatabase.productVariants.update(shopVariant.id, { isActive: false });
    await expect(receiveStock({ ...goods, locationId: null, quantity: 1 })).rejects.toThrow('неактивной');
  });
});

test('the demo stores the place of the shop with its first goods', async () => {
  await openShop('demo');
  await posDatabase.stockLocations.clear();
  await receiveStock({ ...goods, locationId: null, quantity: 5 });
  expect(await posDatabase.stockLocations.get(shopId)).toMatchObject({ label: 'Магазин' });
  expect((await recount()).at(shopId)).toBe(10_005);
});

test('a seller moves goods by lists only', async () => {
  await openShop('seller');
  await expect(carry(1, shopId, testId(98))).rejects.toThrow('Недостаточно прав для переноса товара.');
  expect(await posDatabase.syncMutations.count()).toBe(0);
});

test('an owner of two stores first says in which one he is', async () => {
  await openShop('owner');
  await posDatabase.stores.put(testStore({ id: testId(8), sortOrder: 20 }));
  await expect(receiveStock({ ...goods, locationId: null, quantity: 1 })).rejects.toThrow(
    'Локация не найдена.',
  );
  await expect(count(1)).rejects.toThrow('Локация не найдена.');
  const warehouseId = await createContainerLocation('C9');
  await expect(carry(1, shopId, warehouseId)).rejects.toThrow('Подтвердите текущий магазин');
});

test('a count holds only for the store and the stock that it was made from', async () => {
  await openShop('owner');
  await count(9_000);
  const [storeContext = null] = await posDatabase.localCurrentStoreContexts.toArray();
  const made = { storeContext, variantId: shopVariant.id, locationId: shopId, observedOnHand: 9_000 };
  await checkAdjustPrecondition(made).run();
  await expect(checkAdjustPrecondition({ ...made, observedOnHand: 8_999 }).run()).rejects.toThrow(
    'Остаток изменился',
  );
  await posDatabase.stores.update(storeContext?.storeId ?? '', { status: 'inactive' });
  await expect(checkAdjustPrecondition(made).run()).rejects.toThrow('Магазин или склад изменился');
});

test('stock that a snapshot changes while a count is on its way stops the count', async () => {
  await openShop('owner');
  vi.spyOn(crypto, 'randomUUID').mockImplementationOnce(() => {
    void posDatabase.stockMovements.add(
      sampleMovement({ id: testId(79), locationId: shopId, quantityDelta: -1 }),
    );
    return '00000000-0000-4000-8000-000000000080';
  });
  await expect(count(9_000)).rejects.toThrow('Остаток изменился во время пересчёта.');
  expect(await posDatabase.syncMutations.count()).toBe(0);
});

test('the server hears of a new warehouse before its goods, and of the variant that they were priced by', async () => {
  await openShop('owner');
  await receiveIntoNewContainer({ ...goods, containerLabel: 'C9', quantity: 7 });
  const mutations = await posDatabase.syncMutations.orderBy('createdAt').toArray();
  expect(mutations.map(({ command }) => [command.type, command.baseUpdatedAt])).toEqual([
    ['location.createContainer', null],
    ['inventory.receive', shopVariant.updatedAt],
  ]);
});
