import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { buildStoreLocation, defaultStoreLocationId } from '../../domain/records/locations';
import { posDatabase } from '../../store/database';
import { loadLocalStockLots, loadLocalStockMovements } from '../../store/large-tables-in-test';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { stockBalanceByVariantAndLocation } from '../../store/stock-balances';
import { loadLocalProducts, loadLocalProductVariants } from '../../store/table-readers';
import { testId, testNow, testStore, testStoreId } from '../../store/test-device';
import { closeDevice, type DeviceMode, openDevice } from '../../sync/test-modes';
import { type ProductInput, productInputOf } from './product-input';
import {
  createProduct,
  createProductWithColorVariants,
  createProductWithInitialStock,
  updateProduct,
} from './save-product';
import { loadEditableProduct } from './stored-product';

const productInput: ProductInput = {
  modelName: 'Kids Soft',
  category: null,
  colors: ['Красный', 'Синий'],
  sizeRangeText: null,
  piecesPerPack: null,
  notes: null,
  defaultUnitCost: 75_000,
  defaultWholesalePrice: 110_000,
  defaultRetailPrice: 135_000,
};

afterEach(closeDevice);

async function openStore(mode: DeviceMode): Promise<void> {
  await openDevice(mode);
  if (mode === 'demo') return;
  await posDatabase.stores.put(testStore({ primaryStockLocationId: defaultStoreLocationId }));
  await posDatabase.stockLocations.put(buildStoreLocation());
}

/** In one transaction, because the copies in memory don't notice that a test has emptied the device. */
const readCatalogue = () =>
  posDatabase.transaction('r', posDatabase.tables, async () => ({
    products: await loadLocalProducts(),
    variants: await loadLocalProductVariants(),
    lots: await loadLocalStockLots(),
    movements: await loadLocalStockMovements(),
  }));

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openStore(mode));

  test('a new arrival is in the book with its pieces, by colour', async () => {
    const { productId } = await createProductWithInitialStock({
      productInput,
      stockMode: 'by-color',
      locationId: null,
      quantities: [
        { color: 'Красный', quantity: 5 },
        { color: 'Синий', quantity: 0 },
      ],
    });
    const { products, variants, lots, movements } = await readCatalogue();
    expect(products).toMatchObject([{ id: productId, modelName: 'Kids Soft' }]);
    expect(variants.map(({ color }) => color).sort()).toEqual(['Красный', 'Синий']);
    const red = variants.find(({ color }) => color === 'Красный')?.id ?? '';
    expect(lots).toMatchObject([{ variantId: red, unitCost: 75_000, originRef: productId }]);
    expect(movements).toMatchObject([
      { lotId: lots[0]?.id, storeId: mode === 'demo' ? null : testStoreId, dayKey: '2026-12-22' },
    ]);
    expect(stockBalanceByVariantAndLocation(movements)).toEqual(
      new Map([[red, new Map([[defaultStoreLocationId, 5]])]]),
    );
    expect(await posDatabase.stockLocations.get(defaultStoreLocationId)).toMatchObject({ isActive: true });
  });

  test.each([
    [
      'without a cost',
      { productInput: { ...productInput, defaultUnitCost: 0 } },
      'нужна положительная себестоимость',
    ],
    [
      'with a barcode for a cost',
      { productInput: { ...productInput, defaultUnitCost: 4_607_000_000_000_000 } },
      'Себестоимость слишком большая.',
    ],
    [
      'for half a piece',
      { quantities: [{ color: null, quantity: 0.5 }] },
      'должен быть целым числом больше нуля',
    ],
    [
      'in a place that is not there',
      { locationId: testId(77) },
      'Локация для начального остатка недоступна.',
    ],
  ])('a first stock %s is refused, and the product with it', async (_, changes, message) => {
    const request = {
      productInput,
      stockMode: 'total',
      locationId: null,
      quantities: [{ color: null, quantity: 5 }],
      ...changes,
    } as const;
    await expect(createProductWithInitialStock(request)).rejects.toThrow(message);
    expect(await readCatalogue()).toEqual({ products: [], variants: [], lots: [], movements: [] });
  });

  test('a form that was open meanwhile overwrites only what was typed', async () => {
    const productId = await createProduct(productInput);
    const read = async () => loadEditableProduct(productId, await loadOverlayPendingChanges());
    const { product, variants } = await read();
    const opened = productInputOf(product, variants);
    vi.setSystemTime(testNow + 5);
    await updateProduct(productId, { ...opened, defaultUnitCost: 80_000, opened });
    vi.setSystemTime(testNow + 9);
    await updateProduct(productId, { ...opened, modelName: 'Kids Soft 2', opened });
    expect(await read()).toMatchObject({
      product: { modelName: 'Kids Soft 2', searchText: 'kids soft 2 красный синий' },
      variants: [{ defaultUnitCost: 80_000, updatedAt: testNow + 9 }],
    });
    if (mode === 'demo') return;
    const last = await posDatabase.syncMutations.orderBy('createdAt').last();
    expect(last?.command).toMatchObject({
      type: 'product.save',
      baseUpdatedAt: testNow + 5,
      payload: { baseVariantUpdatedAts: { [variants[0]?.id ?? '']: testNow + 5 } },
    });
  });

  test('a merged product is not edited, and a missing one neither', async () => {
    const { productId } = await createProductWithColorVariants(productInput);
    const [product] = (await readCatalogue()).products;
    if (!product) throw new Error('The product is there.');
    const merged = { ...product, id: testId(78), mergedIntoProductId: productId };
    await posDatabase.products.put(merged);
    await expect(updateProduct(merged.id, productInput)).rejects.toThrow(
      'Объединённый товар нельзя изменять напрямую.',
    );
    await expect(updateProduct(testId(79), productInput)).rejects.toThrow('Товар не найден.');
  });
});

test('an owner of two stores is asked in which one the goods are', async () => {
  await openStore('owner');
  await posDatabase.stores.put(testStore({ id: testId(22), sortOrder: 90 }));
  const request = { productInput, stockMode: 'total', locationId: null } as const;
  await expect(
    createProductWithInitialStock({ ...request, quantities: [{ color: null, quantity: 5 }] }),
  ).rejects.toThrow('Локация для начального остатка недоступна.');
  expect(await posDatabase.syncMutations.count()).toBe(0);
});

test('a seller adds no products', async () => {
  await openStore('seller');
  await expect(createProduct(productInput)).rejects.toThrow();
  expect(await posDatabase.syncMutations.count()).toBe(0);
});
