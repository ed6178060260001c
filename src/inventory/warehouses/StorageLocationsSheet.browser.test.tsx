import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { closeShop, openShop, shopVariant } from '../../accounting/accounting-fixtures';
import type { StockLocation } from '../../domain/records/locations';
import { withCrossTabLock } from '../../platform/locks';
import { posDatabase } from '../../store/database';
import { loadLocalStockLocations } from '../../store/table-readers';
import { writeTurnLockName } from '../../sync/queue/lock-names';
import { storeUiLocale } from '../../ui/locale-choice';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { createMapLevel } from '../map/map-level';
import { saveWarehouseMapLevel } from '../map/save-map-level';
import { createContainerLocation, updateLocation } from '../stock/location-mutators';
import { receiveStock } from '../stock/receive-stock';
import { loadStorage } from './load-storage';
import { StorageLocationsSheet } from './StorageLocationsSheet';
import { orderStorageLocations } from './storage-rows';

let view: RenderedView | undefined;
afterEach(() => {
  view?.unmount();
  closeShop();
  localStorage.clear();
});

const openSheet = (canManage: boolean, onClose = () => {}) => {
  view = renderInTest(<StorageLocationsSheet canManage={canManage} onClose={onClose} />);
};
const nameField = (label: string) => page.getByRole('textbox', { name: `Название склада ${label}` });
const textOf = (field: Element) => (field as HTMLTextAreaElement).value;
const labelIn = ({ label }: StockLocation) => label;
const labelOf = async (id: string) => (await posDatabase.stockLocations.get(id))?.label;

test('a name follows the warehouse until another one is typed', async () => {
  await openShop('demo');
  const id = await createContainerLocation('C1');
  await createContainerLocation('C2');
  openSheet(true);
  await expect.element(nameField('C1')).toHaveValue('C1');
  await updateLocation(id, { label: 'C1 Север' });
  await expect.element(nameField('C1 Север')).toHaveValue('C1 Север');
  await nameField('C1 Север').click();
  await nameField('C2').click();
  expect(await labelOf(id)).toBe('C1 Север');

  await nameField('C1 Север').fill('c2');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('alert')).toHaveTextContent('Контейнер с таким именем уже существует.');
  await expect.element(nameField('C1 Север')).toHaveValue('C1 Север');
  await nameField('C1 Север').fill('C3');
  await userEvent.keyboard('{Enter}');
  await expect.element(nameField('C3')).toHaveValue('C3');
  expect(await labelOf(id)).toBe('C3');

  await nameField('C3').fill('C4');
  await page.getByRole('group', { name: 'C3' }).getByRole('button', { name: 'Активен' }).click();
  await expect.poll(() => posDatabase.stockLocations.get(id)).toMatchObject({ label: 'C4', isActive: false });

  // What the phone's back button sends.
  await nameField('C4').fill('C5');
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => labelOf(id)).toBe('C5');
});

/** As on a phone that is busy; answers with what lets them go on. */
function holdSaves(): () => void {
  let finish = () => {};
  const finished = new Promise<void>((resolve) => {
    finish = resolve;
  });
  void withCrossTabLock(writeTurnLockName, () => finished);
  return finish;
}

test('a name that is typed while the one before it is being saved stays, and is saved as well', async () => {
  await openShop('owner');
  const id = await createContainerLocation('C1');
  openSheet(true);
  const savedLabel = async () => (await loadLocalStockLocations()).find((place) => place.id === id)?.label;
  const name = page.getByRole('textbox', { name: /^Название склада/ });
  let finish = holdSaves();
  await name.fill('C1 Север');
  await userEvent.keyboard('{Enter}');
  await name.fill('C1 Север, верх');
  finish();
  await expect.poll(savedLabel).toBe('C1 Север');
  await expect.element(nameField('C1 Север')).toHaveValue('C1 Север, верх');

  finish = holdSaves();
  await userEvent.keyboard('{Enter}');
  await name.fill('C1 Юг');
  await userEvent.keyboard('{Enter}');
  finish();
  await expect.element(nameField('C1 Юг')).toHaveValue('C1 Юг');
  expect(await savedLabel()).toBe('C1 Юг');
});

test('each move of a warehouse shows at once and counts', async () => {
  await openShop('owner');
  for (const label of ['C1', 'C2', 'C3']) await createContainerLocation(label);
  openSheet(true);
  const up = page.getByRole('group', { name: 'C3' }).getByRole('button', { name: 'Выше' });
  const order = () =>
    page
      .getByRole('textbox', { name: /^Название склада/ })
      .elements()
      .map(textOf);
  const finish = holdSaves();
  await up.click();
  await up.click();
  expect(order()).toEqual(['C3', 'C1', 'C2']);
  finish();
  await expect
    .poll(async () => orderStorageLocations(await loadLocalStockLocations()).warehouses.map(labelIn))
    .toEqual(['C3', 'C1', 'C2']);
  expect(order()).toEqual(['C3', 'C1', 'C2']);
});

test('a name that is taken is refused in the language of the phone', async () => {
  await openShop('demo');
  await createContainerLocation('C1');
  storeUiLocale('uz-Latn');
  openSheet(true);
  await page.getByRole('textbox', { name: 'Yangi ombor nomi' }).fill('c1');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('alert')).toHaveTextContent('Bunday nomli ombor allaqachon bor.');
});

test('what is placed on the map has no stock summed up again', async () => {
  await openShop('owner');
  const locationId = await createContainerLocation('C1');
  const storage = await loadStorage(null, true);
  await saveWarehouseMapLevel(createMapLevel({ locationId }));
  expect(await loadStorage(null, true)).toBe(storage);
  await receiveStock({ variantId: shopVariant.id, locationId, quantity: 3, note: null });
  const { stock } = await loadStorage(null, true);
  expect(stock.byVariantAndPlace.get(shopVariant.id)?.get(locationId)).toBe(3);
});

test('“back” closes the open shelf before it leaves the map', async () => {
  await openShop('demo');
  await saveWarehouseMapLevel(createMapLevel({ locationId: await createContainerLocation('C1') }));
  const onClose = vi.fn();
  openSheet(true, onClose);
  await page.getByRole('tab', { name: 'Карта склада' }).click();
  await page.getByRole('button', { name: 'Р2 М2' }).click();
  const shelf = page.getByRole('heading', { name: 'Ряд 2 · место 2' });
  await expect.element(shelf).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(shelf).not.toBeInTheDocument();
  expect(onClose).not.toHaveBeenCalled();
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => onClose.mock.calls.length).toBe(1);
});

test('others than the owner only look at what is in use', async () => {
  await openShop('demo');
  await createContainerLocation('C1');
  await updateLocation(await createContainerLocation('C2'), { isActive: false });
  openSheet(false);
  await expect.element(page.getByText('только просмотр')).toBeVisible();
  await expect.element(page.getByText('C2')).not.toBeInTheDocument();
  expect(page.getByRole('textbox').elements()).toEqual([]);
});
