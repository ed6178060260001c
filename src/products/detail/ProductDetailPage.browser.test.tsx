import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { productInputOf } from '../../catalog/editing/product-input';
import { updateProduct } from '../../catalog/editing/save-product';
import { sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import {
  buildStoreLocation,
  defaultContainerLocations,
  defaultStoreLocationId,
} from '../../domain/records/locations';
import { transferStockItem } from '../../inventory/stock/transfer-stock';
import { setVariantActive } from '../../inventory/variant-settings';
import type { SyncContextValue } from '../../session/SyncProvider';
import { SessionInTest } from '../../session/session-in-test';
import { posDatabase } from '../../store/database';
import { seedDemoData } from '../../store/demo/seed-demo-data';
import { computeCurrentStoreContext, saveSelectedStoreContext } from '../../store/store-context';
import { testDeviceId, testId, testSession, testStore, testStoreId } from '../../store/test-device';
import { closeDevice, openDevice } from '../../sync/test-modes';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { ToastProvider } from '../../ui/toasts';
import { ProductDetailPage } from './ProductDetailPage';

const demoSession = { remoteEnabled: false, session: null };

let view: RenderedView;
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const field = (name: string) => page.getByLabelText(name, { exact: true });

async function storedProduct(modelName: string) {
  const product = await posDatabase.products.filter((row) => row.modelName === modelName).first();
  if (!product) throw new Error(`The demo has no ${modelName}.`);
  const variants = await posDatabase.productVariants.where('productId').equals(product.id).toArray();
  return { product, variants, input: productInputOf(product, variants) };
}

async function openProduct(modelName: string, session: Partial<SyncContextValue> = demoSession) {
  const { product } = await storedProduct(modelName);
  const router = createMemoryRouter(
    [
      { path: 'products/:productId', Component: ProductDetailPage },
      { path: '*', element: null },
    ],
    { initialEntries: ['/customers', `/products/${product.id}?status=active`] },
  );
  view = renderInTest(
    <SessionInTest session={session}>
      <ToastProvider>
        <RouterProvider router={router} />
      </ToastProvider>
    </SessionInTest>,
  );
  await expect.element(page.getByRole('heading', { name: modelName, level: 1 })).toBeVisible();
  return router;
}

async function chooseDuplicate(modelName: string) {
  await page.getByRole('button', { name: /^Управление товаром/ }).click();
  await page.getByRole('button', { name: /^Выбрать дубликат для объединения/ }).click();
  await field('Поиск дубликата по каталогу').fill(modelName);
  await page.getByRole('button', { name: new RegExp(modelName) }).click();
}

async function openStockSheet(name: string) {
  await button('Дополнительные действия с товаром').click();
  await button(name).click();
}

beforeEach(async () => {
  await openDevice('demo');
  await seedDemoData();
});

afterEach(() => {
  view.unmount();
  closeDevice();
});

test('whoever corrects the note takes back no price that came in meanwhile', async () => {
  await openProduct('2512 Классик');
  await button('Изменить товар').click();
  const { product, input } = await storedProduct('2512 Классик');
  await updateProduct(product.id, { ...input, defaultWholesalePrice: 270_000 });
  await field('Заметка').fill('Маломерит');
  await field('Цвет').fill('Белый');
  await button('Сохранить').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  const saved = (await storedProduct('2512 Классик')).input;
  // The colour was typed, but not added with its button.
  expect(saved).toMatchObject({ defaultWholesalePrice: 270_000, notes: 'Маломерит' });
  expect(saved.colors).toEqual(['Песочный', 'Чёрный', 'Белый']);
});

test('where old books count each size, an edit gives them no common one', async () => {
  const { variants } = await storedProduct('2512 Классик');
  await posDatabase.productVariants.bulkPut(
    variants.map((variant, index) => ({ ...variant, color: null, sizeRangeText: String(48 + 2 * index) })),
  );
  await openProduct('2512 Классик');
  await button('Изменить товар').click();
  await expect.element(field('Общий размер / диапазон')).not.toBeInTheDocument();
  await field('Цена опт').fill('270000');
  await button('Сохранить').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  const saved = (await storedProduct('2512 Классик')).variants;
  expect(saved.map((variant) => [variant.sizeRangeText, variant.defaultWholesalePrice]).sort()).toEqual([
    ['48', 270_000],
    ['50', 270_000],
  ]);
});

test('a duplicate of another colour is refused as soon as it is chosen', async () => {
  await openProduct('Kids Soft');
  await chooseDuplicate('2345 Лён');
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent(/«Kids Soft» — Розовый.*Оставьте две карточки/);
});

test('whoever has left a product before it is merged is not led into the one that remains', async () => {
  const router = await openProduct('City Basic');
  const { id } = (await storedProduct('City Basic')).product;
  const address = router.state.location.pathname;
  await chooseDuplicate('Kids Soft');
  await expect.element(button('Объединить товары')).toBeEnabled();
  (button('Объединить товары').element() as HTMLButtonElement).click();
  view.unmount();
  await expect
    .poll(() => posDatabase.products.get(id))
    .toMatchObject({ mergedIntoProductId: expect.any(String) });
  expect(router.state.location.pathname).toBe(address);
});

test('after a merge the screen is ready for the next duplicate', async () => {
  const router = await openProduct('Kids Soft');
  const address = router.state.location.pathname;
  await chooseDuplicate('City Basic');
  await button('Объединить товары').dblClick();
  await expect.element(page.getByText('Товары объединены')).toBeVisible();
  await expect.element(page.getByRole('button', { name: /^Выбрать дубликат для объединения/ })).toBeVisible();
  await expect.element(button('Объединить товары')).toBeDisabled();
  expect(router.state.location.pathname).toBe(address);
});

test('a count is made against the stock that was on the screen', async () => {
  await openProduct('Kids Soft');
  const { variants } = await storedProduct('Kids Soft');
  const carryAway = () =>
    transferStockItem({
      variantId: variants[0]?.id ?? '',
      fromLocationId: defaultStoreLocationId,
      toLocationId: defaultContainerLocations[0].id,
      quantity: 1,
      note: null,
    });
  await openStockSheet('Корректировка');
  await expect.element(field('Фактический остаток')).toHaveValue('4');
  await carryAway();
  await expect.element(field('Фактический остаток')).toHaveValue('3');
  await field('Фактический остаток').fill('5');
  await carryAway();
  await button('Сохранить корректировку').click();
  await expect.element(page.getByText(/^Остаток изменился во время пересчёта/)).toBeVisible();
  await expect.element(field('Фактический остаток')).toHaveValue('2');
});

test('two quick taps receive goods once, into a warehouse that comes with them', async () => {
  await openProduct('Kids Soft');
  await button('Пополнить остаток').click();
  await field('Количество').fill('12');
  await field('Контейнер (опционально)').fill('Поддон 1');
  await button('Сохранить приход').dblClick();
  await expect.element(page.getByText('Всего 16 шт.')).toBeVisible();
  await expect.element(page.getByTitle('Поддон 1')).toBeVisible();
});

test('a hidden variant comes back beside others in use', async () => {
  const { variants } = await storedProduct('2512 Классик');
  const hidden = variants.find(({ color }) => color === 'Песочный');
  await setVariantActive(hidden?.id ?? '', false);
  await openProduct('2512 Классик');
  await page.getByRole('button', { name: /^Вернуть в каталог: Песочный/ }).click();
  await expect.element(page.getByText('2 / 2 активн.')).toBeVisible();
});

test('who has gone back to the list is not led into the product again', async () => {
  const router = await openProduct('City Basic');
  await button('Назад к товарам').click();
  expect(router.state.location).toMatchObject({ pathname: '/products', search: '?status=active' });
  await router.navigate(-1);
  expect(router.state.location.pathname).toBe('/customers');
});

test('a product in the archive leaves no way back to its page', async () => {
  const router = await openProduct('City Basic');
  await page.getByRole('button', { name: /^Управление товаром/ }).click();
  await page.getByRole('button', { name: /^(Удалить|Архивировать)$/ }).click();
  await page.getByRole('button', { name: /^Да, / }).click();
  await expect
    .poll(() => router.state.location)
    .toMatchObject({ pathname: '/products', search: '?status=active' });
  await router.navigate(-1);
  expect(router.state.location.pathname).toBe('/customers');
});

test('the first receipt of an owner of two stores confirms the one that was chosen for him', async () => {
  await openDevice('owner');
  const shops = [21, 22].map((number) =>
    buildStoreLocation(1, { id: testId(number), key: `shop-${number}` }),
  );
  const product = sampleProduct({ modelName: 'Лён' });
  await posDatabase.stockLocations.bulkPut(shops);
  await posDatabase.stores.bulkPut([
    testStore({ name: 'Чорсу', primaryStockLocationId: testId(21), sortOrder: 0 }),
    testStore({ id: testId(23), name: 'Ипподром', primaryStockLocationId: testId(22), sortOrder: 1 }),
  ]);
  await posDatabase.products.put(product);
  await posDatabase.productVariants.put(sampleVariant({ productId: product.id, defaultUnitCost: 60 }));
  await openProduct('Лён', {
    selectCurrentStore: (storeId) => saveSelectedStoreContext(testSession(), testDeviceId, storeId),
  });
  await button('Сделать приход').click();
  await expect.element(page.getByText(/^Магазин «Чорсу» показан по умолчанию/)).toBeVisible();
  await button('Подтвердить и сохранить').click();
  await expect.element(page.getByText('Всего 1 шт.')).toBeVisible();
  expect(await computeCurrentStoreContext()).toMatchObject({
    storeId: testStoreId,
    source: 'owner-selected',
  });
});
