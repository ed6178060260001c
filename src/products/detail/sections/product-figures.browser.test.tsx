import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import {
  sampleId,
  sampleMovement,
  sampleProduct,
  sampleSale,
  sampleSaleLine,
  sampleVariant,
} from '../../../domain/commands/sample-records';
import { addDaysToDayKey } from '../../../domain/format/days';
import { buildStoreLocation } from '../../../domain/records/locations';
import { closePageInTest, openPageInTest } from '../../../session/page-in-test';
import { posDatabase } from '../../../store/database';
import { clearDevice, signInOnDevice, testSession, testStoreId } from '../../../store/test-device';
import { ProductDetailPage } from '../ProductDetailPage';

const product = sampleProduct({ modelName: '2512 Классик' });
const variant = sampleVariant({ productId: product.id });
const duplicate = sampleProduct({ id: sampleId(31), mergedIntoProductId: product.id });
const merged = sampleVariant({ id: sampleId(32), productId: duplicate.id, mergedIntoVariantId: variant.id });
const shop = buildStoreLocation(1, { id: sampleId(6) });

function openProduct(productId = product.id, role?: 'seller') {
  const route = { path: '/products/:productId', Component: ProductDetailPage };
  openPageInTest(route, `/products/${productId}`, role);
}

let lastId = 1_000;
function move(quantityDelta: number, fields: Parameters<typeof sampleMovement>[0] = {}) {
  lastId += 1;
  const id = sampleId(lastId);
  return posDatabase.stockMovements.put(
    sampleMovement({ id, storeId: testStoreId, locationId: shop.id, quantityDelta, ...fields }),
  );
}

beforeEach(async () => {
  await signInOnDevice(testSession());
  await posDatabase.products.bulkPut([product, duplicate]);
  await posDatabase.productVariants.bulkPut([variant, merged]);
  await posDatabase.stockLocations.put(shop);
});

afterEach(async () => {
  closePageInTest();
  await clearDevice();
});

test('a piece that two phones have sold leaves the shop one short, and the screen says so', async () => {
  await move(1);
  await move(-1, { movementType: 'sale' });
  await move(-1, { movementType: 'sale' });
  openProduct();
  await expect.element(page.getByText('Всего −1 шт.')).toBeVisible();
  await expect.element(page.getByText('Нет в остатке')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Сделать приход' })).toBeEnabled();
  await page.getByRole('button', { name: 'Дополнительные действия с товаром' }).click();
  await page.getByRole('button', { name: 'Корректировка' }).click();
  await expect.element(page.getByLabelText('Фактический остаток')).toHaveValue('');
});

test('stock that no phone can add up ends in a message, and the product opens once it is put right', async () => {
  await move(Number.MAX_SAFE_INTEGER);
  await move(1);
  openProduct();
  const message = page.getByRole('alert');
  await expect.element(message).toHaveTextContent('Не удалось открыть товар');
  await page.getByRole('button', { name: 'Повторить' }).click();
  await expect.element(message).toHaveTextContent('Не удалось открыть товар');
  await posDatabase.stockMovements.clear();
  await expect.element(page.getByRole('heading', { name: '2512 Классик' })).toBeVisible();
});

test('movements that cannot be read end in the same message, not in the page for crashed screens', async () => {
  const { getAll } = IDBIndex.prototype;
  const broken = vi.spyOn(IDBIndex.prototype, 'getAll').mockImplementation(function (
    this: IDBIndex,
    ...request
  ) {
    if (this.objectStore.name === 'purchaseReceipts') throw new Error('Диск не читается.');
    return getAll.apply(this, request);
  });
  openProduct();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Не удалось открыть товар');
  broken.mockRestore();
  await page.getByRole('button', { name: 'Повторить' }).click();
  await expect.element(page.getByRole('region', { name: 'Движения' })).toBeVisible();
});

test('under the id of a merged product stands the one that remains, with the stock and the money of both', async () => {
  await move(10);
  await move(4, { variantId: merged.id });
  // The discount of the whole sale is shared with other goods.
  await posDatabase.sales.put(sampleSale({ total: 1_500 }));
  await posDatabase.saleLines.bulkPut([
    sampleSaleLine({ id: sampleId(41), variantId: merged.id, lineTotal: 1_000, costTotal: 300 }),
    sampleSaleLine({ id: sampleId(42), variantId: sampleId(99), lineTotal: 1_000, costTotal: 1 }),
  ]);
  openProduct(duplicate.id);
  await expect.element(page.getByRole('heading', { name: '2512 Классик' })).toBeVisible();
  await expect.element(page.getByText('Всего 14 шт.')).toBeVisible();
  await expect.element(page.getByText('Прибыль 450 сум')).toBeVisible();
  const movements = page.getByRole('region', { name: 'Движения' });
  await expect.element(movements).toHaveTextContent('+14 шт.');
});

test('a seller sees neither costs nor earnings', async () => {
  await posDatabase.authSession.put(testSession({ role: 'seller' }));
  openProduct(product.id, 'seller');
  await page.getByRole('button', { name: 'Характеристики' }).click();
  await expect.element(page.getByText('Розничная')).toBeVisible();
  expect(page.getByText(/Себестоимость|Маржа|Прибыль/).elements()).toHaveLength(0);
});

test('a year of movements is there at a tap, and only what is in sight is drawn', async () => {
  const days = Array.from({ length: 300 }, (_, day) => addDaysToDayKey('2026-01-01', day));
  for (const [day, dayKey] of days.entries()) await move(1, { dayKey, createdAt: day });
  openProduct();
  await expect.element(page.getByText('12 событий')).toBeVisible();
  await page.getByRole('button', { name: 'Показать все' }).click();
  await expect.element(page.getByText('300 событий')).toBeVisible();
  const drawn = () => page.getByText('+1 шт.').elements().length;
  expect(drawn()).toBeLessThan(60);
  await page.getByRole('button', { name: 'Скрыть' }).click();
  await expect.poll(drawn).toBe(12);
});
