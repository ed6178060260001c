import { afterEach, expect, test, vi } from 'vitest';
import { posDatabase } from '../../store/database';
import { loadLocalWarehouseMapLevels } from '../../store/table-readers';
import { testId, testNow } from '../../store/test-device';
import { closeDevice, openDevice } from '../../sync/test-modes';
import { addProductToMapCell } from './map-cell-contents';
import { insertMapRow } from './map-layout';
import { createMapLevel } from './map-level';
import { deleteWarehouseMapLevel, saveWarehouseMapLevel } from './save-map-level';

const level = createMapLevel({ locationId: testId(6), now: testNow });
const furnished = addProductToMapCell(level, 0, 0, testId(7), testNow + 1);

afterEach(closeDevice);

test.each(['demo', 'owner'] as const)(
  'a level is there once it is saved, and gone once deleted (%s)',
  async (mode) => {
    await openDevice(mode);
    await saveWarehouseMapLevel(level);
    await saveWarehouseMapLevel(furnished);
    expect(await loadLocalWarehouseMapLevels()).toEqual([furnished]);
    await deleteWarehouseMapLevel(level.id);
    expect(await loadLocalWarehouseMapLevels()).toEqual([]);
    expect(await posDatabase.syncMutations.count()).toBe(mode === 'demo' ? 0 : 3);
  },
);

test('a tap keeps what another phone has put on the level before the screen could show it', async () => {
  await openDevice('owner');
  const others = addProductToMapCell(level, 1, 1, testId(8), testNow + 5);
  await posDatabase.warehouseMapLevels.add(others);
  await saveWarehouseMapLevel(furnished, level);
  const [{ cells = [] } = {}] = await loadLocalWarehouseMapLevels();
  expect(cells.flatMap(({ variantIds }) => variantIds)).toEqual([testId(7), testId(8)]);

  await expect(saveWarehouseMapLevel(insertMapRow(level), level)).rejects.toThrow(
    'Карту только что изменили на другом устройстве.',
  );
});

test('a tap on a level that was deleted meanwhile does not bring it back', async () => {
  await openDevice('owner');
  await saveWarehouseMapLevel(level);
  await deleteWarehouseMapLevel(level.id);
  await expect(saveWarehouseMapLevel(furnished, level)).rejects.toThrow('Карту только что изменили');
  expect(await loadLocalWarehouseMapLevels()).toEqual([]);
});

test('the server learns which version was changed, and gets several unsent saves as one', async () => {
  await openDevice('owner');
  await posDatabase.warehouseMapLevels.add({ ...level, updatedAt: 5 });
  await saveWarehouseMapLevel(level);
  await saveWarehouseMapLevel(furnished);
  vi.setSystemTime(testNow + 2);
  await deleteWarehouseMapLevel(level.id);
  vi.setSystemTime(testNow + 3);
  await saveWarehouseMapLevel({ ...level, id: testId(8) });

  const mutations = await posDatabase.syncMutations.orderBy('createdAt').toArray();
  const queued = mutations.filter(({ status }) => status === 'queued');
  expect(queued.map(({ command }) => command)).toMatchObject([
    { type: 'warehouseMap.saveLevel', baseUpdatedAt: 5, payload: { level: furnished } },
    {
      type: 'warehouseMap.deleteLevel',
      baseUpdatedAt: furnished.updatedAt,
      payload: { levelId: level.id, deletedAt: testNow + 2 },
    },
    { type: 'warehouseMap.saveLevel', baseUpdatedAt: null },
  ]);
});

test('a seller may neither save nor delete a level', async () => {
  await openDevice('seller');
  await posDatabase.warehouseMapLevels.add(level);
  const refusal = 'Только владелец может создавать складские контейнеры.';
  await expect(saveWarehouseMapLevel(furnished)).rejects.toThrow(refusal);
  await expect(deleteWarehouseMapLevel(level.id)).rejects.toThrow(refusal);
  expect(await loadLocalWarehouseMapLevels()).toEqual([level]);
  expect(await posDatabase.syncMutations.count()).toBe(0);
});
