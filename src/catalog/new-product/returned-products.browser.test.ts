import { afterEach, beforeEach, expect, test } from 'vitest';
import {
  buildDefaultContainers,
  buildStoreLocation,
  defaultContainerLocations,
  defaultStoreLocationId,
} from '../../domain/records/locations';
import { posDatabase } from '../../store/database';
import { testStore } from '../../store/test-device';
import { closeDevice, openDevice } from '../../sync/test-modes';
import { saveTypedProduct } from './save-typed-product';
import { blankNewProductForm, type NewProductForm, newColorEntry, productToCreate } from './single-product';
import { returnedProductForm } from './use-unsaved-products';

const warehouseId = defaultContainerLocations[0].id;
const places = {
  storeLocationId: defaultStoreLocationId,
  activeLocations: [defaultStoreLocationId, warehouseId].map((id) => ({ id, label: id })),
};

beforeEach(async () => {
  await openDevice('owner');
  await posDatabase.stores.put(testStore({ primaryStockLocationId: defaultStoreLocationId }));
  await posDatabase.stockLocations.bulkPut([buildStoreLocation(), ...buildDefaultContainers()]);
});
afterEach(closeDevice);

const colors = (quantities: Record<string, string>) =>
  Object.entries(quantities).map(([name, quantity]) => ({ ...newColorEntry(name), quantity }));
const typed = {
  modelName: '2620 Оксфорд',
  category: 'Рубашка',
  sizeRangeText: '48-52',
  piecesPerPack: '12',
  defaultUnitCost: '118000',
  defaultWholesalePrice: '175000',
  notes: 'Мокрая стирка',
};

async function save(form: NewProductForm) {
  await posDatabase.syncMutations.clear();
  await saveTypedProduct(productToCreate(form, places));
  const command = (await posDatabase.syncMutations.toArray())[0]?.command;
  if (command?.type !== 'product.save' && command?.type !== 'product.save-with-initial-stock') {
    throw new Error('The product waits for the server.');
  }
  return command;
}

const goodsIdsOf = ({ payload: { product, variants } }: Awaited<ReturnType<typeof save>>) =>
  [product, ...variants].map(({ id }) => id);

test.each<[string, Partial<NewProductForm>]>([
  ['a name alone', { modelName: '2620' }],
  [
    'pieces in total and colours that only describe it',
    { initialQuantity: '48', colors: colors({ Белый: '' }) },
  ],
  ['pieces in the warehouse', { ...typed, initialQuantity: '7', locationId: warehouseId }],
  [
    'pieces of some of its colours',
    { ...typed, colorStockMode: 'by-color', colors: colors({ Белый: '48', 'Тёмно синий': '', Ёлка: '36' }) },
  ],
  ['colours without pieces', { ...typed, colorStockMode: 'by-color', colors: colors({ Белый: '' }) }],
])('a new product with %s comes back as it was typed', async (_, fields) => {
  const form = { ...blankNewProductForm(), modelName: '2620', defaultUnitCost: '90000', ...fields };
  const made = await save(form);
  const anyIds = form.colors.map((color) => ({ ...color, id: expect.any(String) }));
  const returned = returnedProductForm(made).form as { single: NewProductForm };
  expect(returned).toMatchObject({ mode: 'single', single: { ...form, colors: anyIds } });

  // What was sold of it meanwhile finds it, by whatever name it goes now.
  const corrected = await save({ ...returned.single, modelName: '2621' });
  expect(goodsIdsOf(corrected)).toEqual(goodsIdsOf(made));
});
