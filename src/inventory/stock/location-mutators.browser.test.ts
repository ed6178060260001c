import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { sampleMovement } from '../../domain/commands/sample-records';
import { buildStoreLocation } from '../../domain/records/locations';
import { posDatabase } from '../../store/database';
import { loadLocalStockLocations, loadLocalWarehouseMapLevels } from '../../store/table-readers';
import { testId } from '../../store/test-device';
import { closeDevice, openDevice } from '../../sync/test-modes';
import { deleteLocation } from './delete-location';
import { createContainerLocation, swapLocations, updateLocation } from './location-mutators';

afterEach(closeDevice);

const stored = async (id: string) => (await loadLocalStockLocations()).find((location) => location.id === id);

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openDevice(mode));

  test('a rename and a move under way together are both kept', async () => {
    const id = await createContainerLocation('C1');
    await Promise.all([updateLocation(id, { label: 'C1 Север' }), updateLocation(id, { sortOrder: 20 })]);
    expect(await stored(id)).toMatchObject({
      label: 'C1 Север',
      key: 'container-c1-север',
      sortOrder: 20,
      isActive: true,
    });
  });

  test('quick taps on several rows never give two warehouses the same place', async () => {
    const ids = [];
    for (const label of ['C1', 'C2', 'C3']) ids.push(await createContainerLocation(label));
    const [first = '', second = '', third = ''] = ids;
    await Promise.all([swapLocations([second, first]), swapLocations([third, second])]);
    const places = await Promise.all(ids.map(async (id) => (await stored(id))?.sortOrder));
    expect(places).toEqual([20, 30, 10]);
  });

  test('a name is given once, however it is written, also while its warehouse is hidden', async () => {
    const taken = 'Контейнер с таким именем уже существует.';
    const blueId = await createContainerLocation('c4  blue');
    await updateLocation(blueId, { isActive: false });
    await expect(createContainerLocation(' C4 Blue ')).rejects.toThrow(taken);
    const redId = await createContainerLocation('C4 Red');
    await expect(updateLocation(redId, { label: 'C4 BLUE' })).rejects.toThrow(taken);
    await updateLocation(blueId, { label: 'C4 Blue' });
    expect(await stored(blueId)).toMatchObject({ label: 'C4 Blue', sortOrder: 10, isActive: false });
    expect(await stored(redId)).toMatchObject({ label: 'C4 Red', sortOrder: 20 });
  });

  test('a warehouse keeps a name', async () => {
    const id = await createContainerLocation('C1');
    await expect(updateLocation(id, { label: '  ' })).rejects.toThrow('не может быть пустым');
    await expect(updateLocation(testId(99), { label: 'C2' })).rejects.toThrow('Локация не найдена.');
    expect(await loadLocalStockLocations()).toHaveLength(1);
  });

  test('a warehouse goes with its empty map, but never with goods on it', async () => {
    const id = await createContainerLocation('C1');
    const level = {
      id: testId(50),
      locationId: id,
      label: '1',
      rows: 1,
      columns: 1,
      cells: [{ row: 0, column: 0, kind: 'storage' as const, variantIds: [testId(51)] }],
      sortOrder: 10,
      createdAt: 1,
      updatedAt: 1,
    };
    await posDatabase.warehouseMapLevels.put(level);
    await expect(deleteLocation(id)).rejects.toThrow('на его карте еще отмечены товары');
    await posDatabase.warehouseMapLevels.put({ ...level, cells: [] });
    await deleteLocation(id);
    expect(await loadLocalStockLocations()).toEqual([]);
    expect(await loadLocalWarehouseMapLevels()).toEqual([]);
    await expect(deleteLocation(id)).rejects.toThrow('Локация не найдена.');
  });

  test('what was ever used stays, and so does the shop', async () => {
    const id = await createContainerLocation('C1');
    await posDatabase.stockMovements.add(sampleMovement({ locationId: id }));
    await expect(deleteLocation(id)).rejects.toThrow('с историей движений');
    const shop = buildStoreLocation();
    await posDatabase.stockLocations.add(shop);
    await expect(deleteLocation(shop.id)).rejects.toThrow('Системную локацию');
    expect(await loadLocalStockLocations()).toHaveLength(2);
  });
});

test('a seller changes no warehouse', async () => {
  await openDevice('seller');
  await expect(createContainerLocation('C1')).rejects.toThrow('Только владелец');
  await expect(updateLocation(testId(99), { isActive: false })).rejects.toThrow('Только владелец');
  await expect(deleteLocation(testId(99))).rejects.toThrow('Только владелец');
  expect(await posDatabase.syncMutations.count()).toBe(0);
});
