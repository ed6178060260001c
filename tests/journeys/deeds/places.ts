import { createMapLevel } from '../../../src/inventory/map/map-level';
import { deleteWarehouseMapLevel, saveWarehouseMapLevel } from '../../../src/inventory/map/save-map-level';
import { adjustStock } from '../../../src/inventory/stock/adjust-stock';
import { deleteLocation } from '../../../src/inventory/stock/delete-location';
import {
  createContainerLocation,
  swapLocations,
  updateLocation,
} from '../../../src/inventory/stock/location-mutators';
import { receiveIntoNewContainer, receiveStock } from '../../../src/inventory/stock/receive-stock';
import { transferStockItem } from '../../../src/inventory/stock/transfer-stock';
import { deleteTransferDraft } from '../../../src/inventory/transfer-lists/delete-transfer-draft';
import { executeTransferDraft } from '../../../src/inventory/transfer-lists/execute-transfer-draft';
import { saveTransferDraft } from '../../../src/inventory/transfer-lists/save-transfer-draft';
import { loadTransferLists } from '../../../src/inventory/transfer-lists/stored-drafts';
import {
  loadLocalStockLocations,
  loadLocalStores,
  loadLocalWarehouseMapLevels,
} from '../../../src/store/table-readers';
import type { Random } from '../../random';
import { confirmStore } from './confirm-store';
import { anyVariant, type DeedTable } from './deed';

export const placeDeeds: DeedTable = {
  planList: [2, planTransfer],
  carryOver: [
    3,
    async (random, note) => {
      const draft = await planTransfer(random, note);
      const lines = draft.lines.map((planned) => ({ ...planned, status: 'picked' as const }));
      await executeTransferDraft({ ...draft, lines, shownUpdatedAt: draft.updatedAt });
    },
  ],
  dropList: [
    1,
    async (random) => deleteTransferDraft(random.pick((await loadTransferLists()).drafts)?.id ?? ''),
  ],
  carryAtOnce: [
    3,
    async (random, note) => {
      const goods = { variantId: await anyVariant(random), quantity: 1 + random.upTo(5) };
      await transferStockItem({ ...goods, ...(await anyRoute(random)), note });
      return note;
    },
  ],
  receiveGoods: [
    2,
    async (random, note) => {
      const goods = { variantId: await anyVariant(random), quantity: 1 + random.upTo(20) };
      await receiveStock({ ...goods, locationId: await anyPlace(random), note });
      return note;
    },
  ],
  openWarehouse: [
    1,
    async (random, note) => {
      if (random.chance(0.5)) await createContainerLocation(note);
      else {
        const goods = { variantId: await anyVariant(random), quantity: 1 + random.upTo(20) };
        await receiveIntoNewContainer({ ...goods, containerLabel: note, note });
      }
      return note;
    },
  ],
  changeWarehouse: [
    1,
    async (random, note) => {
      const [first, second] = [await anyWarehouse(random), await anyWarehouse(random)];
      if (random.chance(0.3)) await swapLocations([first, second]);
      else
        await updateLocation(first, random.chance(0.5) ? { label: note } : { isActive: random.chance(0.7) });
    },
  ],
  closeWarehouse: [
    1,
    async (random, note) => {
      const isOwnMistake = random.chance(0.7);
      await deleteLocation(isOwnMistake ? await createContainerLocation(note) : await anyWarehouse(random));
    },
  ],
  count: [
    3,
    async (random, note) => {
      const countedOnHand = random.pick([1_990, 2_000, 2_010, random.upTo(30)]) ?? 0;
      const place = { variantId: await anyVariant(random), locationId: await anyPlace(random) };
      await adjustStock({ ...place, countedOnHand, reason: 'count-correction', note });
      return note;
    },
  ],
  drawMap: [
    3,
    async (random, note) => {
      const known = random.chance(0.7) ? random.pick(await loadLocalWarehouseMapLevels()) : undefined;
      const level = known ?? createMapLevel({ locationId: await anyWarehouse(random), label: note });
      const [row, column] = [random.upTo(level.rows), random.upTo(level.columns)];
      const others = level.cells.filter((cell) => cell.row !== row || cell.column !== column);
      const cell = { row, column, kind: 'storage' as const, variantIds: [await anyVariant(random)] };
      await saveWarehouseMapLevel({ ...level, cells: [...others, cell], updatedAt: Date.now() });
    },
  ],
  dropMap: [
    1,
    async (random) => deleteWarehouseMapLevel(random.pick(await loadLocalWarehouseMapLevels())?.id ?? ''),
  ],
};

async function planTransfer(random: Random, note: string) {
  const open = (await loadTransferLists()).drafts.filter(({ status }) => status === 'draft');
  const known = random.chance(0.5) ? random.pick(open) : undefined;
  const line = {
    variantId: await anyVariant(random),
    quantity: 1 + random.upTo(5),
    ...(await anyRoute(random)),
  };
  return saveTransferDraft({
    ...(known ? { id: known.id, opened: known } : { title: note }),
    lines: [...(known?.lines ?? []), line],
  });
}

export async function anyPlace(random: Random): Promise<string> {
  await confirmStore();
  return random.pick((await loadLocalStockLocations()).filter(({ isActive }) => isActive))?.id ?? '';
}

async function anyWarehouse(random: Random): Promise<string> {
  const warehouses = (await loadLocalStockLocations()).filter(({ kind }) => kind === 'warehouse-container');
  return random.pick(warehouses)?.id ?? '';
}

/** Between the own store and a warehouse, either way. */
async function anyRoute(random: Random) {
  const storeId = await confirmStore();
  const store = (await loadLocalStores()).find(({ id }) => id === storeId);
  const ends = [store?.primaryStockLocationId ?? '', await anyWarehouse(random)];
  const [fromLocationId = '', toLocationId = ''] = random.chance(0.5) ? ends : ends.reverse();
  return { fromLocationId, toLocationId };
}
