import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { closeShop, openShop, shopVariant } from '../../accounting/accounting-fixtures';
import { posDatabase } from '../../store/database';
import { storeUiLocale } from '../../ui/locale-choice';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { createMapLevel } from '../map/map-level';
import { saveWarehouseMapLevel } from '../map/save-map-level';
import { createContainerLocation, updateLocation } from '../stock/location-mutators';
import { receiveStock } from '../stock/receive-stock';
import { loadStorage } from './load-storage';
import { StorageLocationsSheet } from './StorageLocationsSheet';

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
