import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { randomSource } from '../../../tests/random';
import {
  closeShop,
  fillDraft,
  openShop,
  readShop,
  shopVariant,
  startingStock,
} from '../../accounting/accounting-fixtures';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import { sampleLot, sampleMovement } from '../../domain/commands/sample-records';
import { defaultStoreLocationId as shopId } from '../../domain/records/locations';
import type { TransferDraft } from '../../domain/records/transfer-drafts';
import { posDatabase } from '../../store/database';
import { onHandStockValueAtCost } from '../../store/figures/stock-value-in-test';
import { loadLocalStockLots } from '../../store/large-tables-in-test';
import { loadStockOverview } from '../../store/other-stores';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { onHandAtLocation, stockBalanceByLot } from '../../store/stock-balances';
import { loadLocalStockLocations, loadStockAvailabilityProjections } from '../../store/table-readers';
import { testBusinessId, testId, testStore, testStoreId } from '../../store/test-device';
import { adjustStock } from '../stock/adjust-stock';
import { deleteLocation } from '../stock/delete-location';
import { createContainerLocation, updateLocation } from '../stock/location-mutators';
import { receiveStock } from '../stock/receive-stock';
import { stockByVariantAndPlace } from '../stock-figures';
import { withOtherStores } from '../stock-overview';
import { deleteTransferDraft } from './delete-transfer-draft';
import type { TransferDraftLineInput } from './draft-records';
import { executeTransferDraft } from './execute-transfer-draft';
import { saveTransferDraft } from './save-transfer-draft';
import { loadTransferDraft } from './stored-drafts';

afterEach(closeShop);

const warehouseId = testId(91);
const otherShopId = testId(92);
const line = (quantity: number, route: Partial<TransferDraftLineInput> = {}): TransferDraftLineInput => ({
  variantId: shopVariant.id,
  fromLocationId: shopId,
  toLocationId: warehouseId,
  quantity,
  ...route,
});
const carryOver = (draft: TransferDraft, shownUpdatedAt = draft.updatedAt) =>
  executeTransferDraft({
    ...draft,
    lines: draft.lines.map((planned) => ({ ...planned, status: 'picked' as const })),
    shownUpdatedAt,
  });

async function piecesAt(locationId: string): Promise<number> {
  return onHandAtLocation((await readShop()).stockMovements, shopVariant.id, locationId);
}

async function stockValue(): Promise<number> {
  const { stockMovements } = await readShop();
  return onHandStockValueAtCost({ stockLots: await loadLocalStockLots(), variants: [], stockMovements });
}

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openShop(mode));

  test('a list is carried over once, the oldest lots first, at their cost', async () => {
    const toLocationId = await createContainerLocation('C9');
    const value = await stockValue();
    const draft = await saveTransferDraft({
      title: ' ',
      lines: [line(3_000, { toLocationId }), line(3_000, { toLocationId })],
    });
    expect(draft.title).toBe('Список переноса');
    const taps = await Promise.allSettled([carryOver(draft), carryOver(draft)]);
    expect(taps.map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
    expect([await piecesAt(shopId), await piecesAt(toLocationId)]).toEqual([startingStock - 6_000, 6_000]);
    expect(await stockValue()).toBe(value);
    const moved = (await readShop()).stockMovements.filter(({ locationId }) => locationId === toLocationId);
    expect(moved.map(({ lotId, quantityDelta }) => [lotId, quantityDelta]).sort()).toEqual([
      [testId(61), 5_000],
      [testId(62), 1_000],
    ]);
    expect(await loadTransferDraft(draft.id)).toMatchObject({ status: 'completed', completedAt: Date.now() });
    await expect(saveTransferDraft(draft)).rejects.toThrow('Закрытый список переноса нельзя редактировать.');
    await expect(deleteTransferDraft(draft.id)).rejects.toThrow('нельзя удалить');
  });

  test('whatever comes, goes, is counted or carried, each lot is where a plain recount says', async () => {
    const toLocationId = await createContainerLocation('C9');
    const places = [shopId, toLocationId] as const;
    const expected = new Map<string, number>([
      [shopId, startingStock],
      [toLocationId, 0],
    ]);
    const random = randomSource(7);
    const note = null;
    const { id: variantId } = shopVariant;
    for (let step = 0; step < 30; step++) {
      const [from, to] = random.chance(0.5) ? places : places.toReversed();
      if (!from || !to) continue;
      const there = expected.get(from) ?? 0;
      const quantity = 1 + random.upTo(3_000);
      const trade = async (saleType: 'wholesale' | 'return', refund: object = {}) => {
        const draftId = await fillDraft({ saleType, quantity });
        await finalizeSale({ draftId, paymentAmountNow: 0, paymentMethod: null, ...refund });
      };
      if (step % 5 === 0) {
        await receiveStock({ variantId, locationId: from, quantity, note });
        expected.set(from, there + quantity);
      } else if (step % 5 === 1 && quantity !== there) {
        const count = { variantId, locationId: from, countedOnHand: quantity, note };
        await adjustStock({ ...count, reason: 'count-correction' });
        expected.set(from, quantity);
      } else if (step % 5 === 2 && quantity <= there) {
        const value = await stockValue();
        const route = { fromLocationId: from, toLocationId: to };
        await carryOver(await saveTransferDraft({ lines: [line(quantity, route)] }));
        expect(await stockValue()).toBe(value);
        expected.set(from, there - quantity);
        expected.set(to, (expected.get(to) ?? 0) + quantity);
      } else if (step % 5 === 3 && quantity <= (expected.get(shopId) ?? 0)) {
        await trade('wholesale');
        expected.set(shopId, (expected.get(shopId) ?? 0) - quantity);
      } else if (step % 5 === 4) {
        await trade('return', { returnResolution: 'cash', refundMethod: 'cash' });
        expected.set(shopId, (expected.get(shopId) ?? 0) + quantity);
      }
      const { stockMovements } = await readShop();
      const lots = stockBalanceByLot(stockMovements);
      for (const locationId of places) {
        const inLots = [...stockBalanceByLot(stockMovements, { locationIds: [locationId] }).values()];
        expect(Math.min(0, ...inLots)).toBe(0);
        expect(inLots.reduce((sum, pieces) => sum + pieces, 0)).toBe(expected.get(locationId));
      }
      const onHand = [...expected.values()].reduce((sum, pieces) => sum + pieces, 0);
      expect([...lots.values()].reduce((sum, pieces) => sum + pieces, 0)).toBe(onHand);
    }
  });

  test.each([
    ['deleted', deleteLocation],
    ['hidden', (id: string) => updateLocation(id, { isActive: false })],
  ])('nothing goes into a warehouse that was %s', async (_, takeAway) => {
    const toLocationId = await createContainerLocation('C9');
    const draft = await saveTransferDraft({ lines: [line(5, { toLocationId })] });
    await takeAway(toLocationId);
    await expect(carryOver(draft)).rejects.toThrow('Одна из выбранных локаций недоступна.');
    expect(await piecesAt(shopId)).toBe(startingStock);
    expect(await loadTransferDraft(draft.id)).toEqual(draft);
  });

  test('what another phone adds stays, and is not carried over unseen', async () => {
    const toLocationId = await createContainerLocation('C9');
    const shown = await saveTransferDraft({ lines: [line(5, { toLocationId })] });
    await saveTransferDraft({ ...shown, opened: shown, lines: [...shown.lines, line(3, { toLocationId })] });
    await expect(carryOver(shown)).rejects.toThrow('Список переноса изменился.');
    const saved = await saveTransferDraft({ ...shown, opened: shown, note: 'к обеду' });
    expect(saved.note).toBe('к обеду');
    expect(saved.lines.map(({ quantity }) => quantity)).toEqual([5, 3]);
    await carryOver(saved);
    expect(await piecesAt(toLocationId)).toBe(8);
  });

  test('more than the source has is not moved at all', async () => {
    const toLocationId = await createContainerLocation('C9');
    const lines = [line(1, { toLocationId }), line(startingStock, { toLocationId })];
    const draft = await saveTransferDraft({ lines });
    await expect(carryOver(draft)).rejects.toThrow('Недостаточно остатка в выбранной локации.');
    expect(await piecesAt(toLocationId)).toBe(0);
    await deleteTransferDraft(draft.id);
    await deleteTransferDraft(draft.id);
    await expect(carryOver(draft)).rejects.toThrow('Список переноса не найден.');
  });
});

test('more lots than are carried over at once are refused with a reason, and go in parts', async () => {
  await openShop('owner');
  const lots = Array.from({ length: 599 }, (_, index) => sampleLot({ id: testId(1_000 + index) }));
  await posDatabase.stockLots.bulkAdd(lots);
  await posDatabase.stockMovements.bulkAdd(
    lots.map(({ id }, index) =>
      sampleMovement({ id: testId(2_000 + index), lotId: id, locationId: shopId, quantityDelta: 1 }),
    ),
  );
  const toLocationId = await createContainerLocation('C9');
  const draft = await saveTransferDraft({ lines: [line(startingStock + 599, { toLocationId })] });
  await expect(carryOver(draft)).rejects.toThrow('слишком много партий');
  const part = await saveTransferDraft({ ...draft, lines: [line(startingStock + 598, { toLocationId })] });
  await carryOver(part);
  expect(await piecesAt(shopId)).toBe(1);
});

test('a seller without a connection sells what he has just carried over', async () => {
  await openShop('seller');
  await posDatabase.stockMovements.toCollection().modify({ locationId: warehouseId });
  const sell = async () =>
    finalizeSale({ draftId: await fillDraft({ quantity: 3 }), paymentAmountNow: 0, paymentMethod: null });
  await expect(sell()).rejects.toThrow('В магазине не хватает остатка');
  const route = { fromLocationId: warehouseId, toLocationId: shopId };
  const draft = await saveTransferDraft({ lines: [line(10, route)] });
  await carryOver(draft);
  await sell();

  const commands = (await posDatabase.syncMutations.toArray()).map(({ command }) => command);
  const executed = commands.find(({ type }) => type === 'transferDraft.execute');
  expect(executed?.payload).toMatchObject({ stockMovements: [], draft: { completedByRole: 'seller' } });
  const next = await saveTransferDraft({ lines: [line(1, route)] });
  await expect(carryOver(next)).rejects.toThrow('ещё синхронизируется');
});

test.each([
  { had: 0, fromLocationId: otherShopId, toLocationId: shopId, here: 2, there: 9 },
  { had: 5, fromLocationId: otherShopId, toLocationId: shopId, here: 7, there: 9 },
  { had: 5, fromLocationId: shopId, toLocationId: otherShopId, here: 3, there: 13 },
])('a seller who had $had pieces carries 2: $here here, $there in the other store', async (move) => {
  await openShop('seller');
  await posDatabase.stockMovements.clear();
  const otherStore = testStore({ id: testId(93), primaryStockLocationId: otherShopId });
  await posDatabase.stockOverviewStores.add(otherStore);
  const counted = (storeId: string, locationId: string, quantityOnHand: number) => ({
    id: testId(94),
    businessId: testBusinessId,
    storeId,
    locationId,
    variantId: shopVariant.id,
    quantityOnHand,
    opaqueLotKey: null,
    updatedAt: 1,
  });
  await posDatabase.stockOverviewLevels.add(counted(otherStore.id, otherShopId, 11));
  if (move.had > 0) {
    await posDatabase.stockAvailabilityProjections.add(counted(testStoreId, shopId, move.had));
  }
  await carryOver(await saveTransferDraft({ lines: [line(2, move)] }));

  const pendingChanges = await loadOverlayPendingChanges();
  const own = {
    currentStoreContext: { storeId: testStoreId, source: 'seller-assignment' as const },
    stores: [],
    locations: await loadLocalStockLocations(pendingChanges),
    movements: (await readShop()).stockMovements,
    stockAvailabilityProjections: await loadStockAvailabilityProjections(pendingChanges),
  };
  const ofAllStores = withOtherStores(own, await loadStockOverview(undefined, pendingChanges));
  const shown = [own, ofAllStores ?? own].map((sources) =>
    Object.fromEntries(stockByVariantAndPlace(sources).get(shopVariant.id) ?? []),
  );
  expect(shown).toEqual([{ [shopId]: move.here }, { [shopId]: move.here, [otherShopId]: move.there }]);
});

test('a seller carries a list over again that the server has refused', async () => {
  await openShop('seller');
  const { id } = await saveTransferDraft({ lines: [line(5)] }).then(async (draft) => {
    await carryOver(draft);
    return draft;
  });
  await posDatabase.syncMutations
    .filter(({ command }) => command.type === 'transferDraft.execute')
    .modify({ status: 'rejected', lastErrorCode: 'not-enough-stock' });
  const openAgain = await loadTransferDraft(id);
  if (openAgain) await carryOver(openAgain);
  const waiting = await posDatabase.syncMutations.where('status').anyOf('queued', 'rejected').toArray();
  expect(waiting.filter(({ command }) => command.type === 'transferDraft.execute')).toMatchObject([
    { status: 'queued' },
  ]);
});

test('a seller brings the pieces for a sale that the server has refused for want of them', async () => {
  await openShop('seller');
  await finalizeSale({ draftId: await fillDraft({ quantity: 3 }), paymentAmountNow: 0, paymentMethod: null });
  const refuse = (authoritativeRefreshAt: number | null) =>
    posDatabase.syncMutations
      .filter(({ command }) => command.type === 'sale.finalize')
      .modify({ status: 'rejected', lastErrorCode: 'insufficient-stock', authoritativeRefreshAt });
  await refuse(null);
  const draft = await saveTransferDraft({
    lines: [line(10, { fromLocationId: warehouseId, toLocationId: shopId })],
  });
  await expect(carryOver(draft)).rejects.toThrow('сервер не принял прошлую операцию');
  await refuse(Date.now());
  await carryOver(draft);
});

test('a list that was carried over is open again when the server has refused its last save', async () => {
  await openShop('owner');
  const toLocationId = await createContainerLocation('C9');
  const draft = await saveTransferDraft({ lines: [line(5, { toLocationId })] });
  await posDatabase.transferDrafts.put(draft);
  await carryOver(draft);
  expect((await loadTransferDraft(draft.id))?.status).toBe('completed');
  await posDatabase.syncMutations
    .filter(({ command }) => command.type === 'transferDraft.upsert')
    .modify({ status: 'conflict', lastErrorCode: 'stale' });
  expect(await loadTransferDraft(draft.id)).toEqual(draft);
});

test('lines that are added without a connection wait as one command', async () => {
  await openShop('owner');
  let draft = await saveTransferDraft({ lines: [line(1)] });
  for (let quantity = 2; quantity <= 30; quantity++) {
    draft = await saveTransferDraft({ ...draft, opened: draft, lines: [...draft.lines, line(quantity)] });
  }
  const waiting = await posDatabase.syncMutations.where('status').equals('queued').toArray();
  expect(waiting.map(({ command }) => command)).toMatchObject([{ baseUpdatedAt: null, payload: { draft } }]);
  expect(draft.lines).toHaveLength(30);
});
