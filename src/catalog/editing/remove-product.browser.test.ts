import type { Table } from 'dexie';
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { sampleFinalizedDraft, sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { testId } from '../../store/test-device';
import { closeDevice, openDevice } from '../../sync/test-modes';
import { archiveProduct, deleteProduct } from './remove-product';
import { loadProductWithVariants } from './stored-product';

const product = sampleProduct();
const variant = sampleVariant();
const lines = [{ variantId: variant.id }];
const id = testId(80);

afterEach(closeDevice);

const load = async () => loadProductWithVariants(product.id, await loadOverlayPendingChanges());

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(async () => {
    await openDevice(mode);
    await posDatabase.products.add(product);
    await posDatabase.productVariants.add(variant);
  });

  test('a product that nothing names is gone with its variants', async () => {
    await deleteProduct(product.id);
    expect(await load()).toEqual({ product: null, variants: [] });
    await expect(deleteProduct(product.id)).rejects.toThrow('Товар не найден.');
  });

  const {
    saleDrafts,
    transferDrafts,
    purchaseLines,
    purchaseReceipts,
    saleLines,
    warehouseMapLevels,
    products,
  } = posDatabase;
  test.each<[string, Table, object, string]>([
    [
      'an open cart',
      saleDrafts,
      { ...sampleFinalizedDraft(), status: 'draft', lines },
      'в черновике продажи',
    ],
    [
      'even a deleted transfer list',
      transferDrafts,
      { status: 'draft', deletedAt: 5, lines },
      'в списке переноса',
    ],
    ['a sale', saleLines, { variantId: variant.id }, 'история продаж'],
    [
      'a purchase that names only the product',
      purchaseLines,
      { linkedProductId: product.id },
      'история закупок',
    ],
    ['a receipt', purchaseReceipts, { variantId: variant.id }, 'история закупок'],
    ['a shelf', warehouseMapLevels, { cells: [{ variantIds: [variant.id] }] }, 'на карте склада'],
    ['a merged product', products, { mergedIntoProductId: product.id }, 'ссылается объединённая позиция'],
  ])('%s keeps it', async (_, table, row, message) => {
    await table.put({ ...row, id });
    await expect(deleteProduct(product.id)).rejects.toThrow(message);
    expect((await load()).product).toEqual(product);
  });
});

test('the demo puts a product into the archive with all its variants, once', async () => {
  await openDevice('demo');
  await posDatabase.products.add(product);
  await posDatabase.productVariants.bulkAdd([variant, { ...variant, id }]);
  await archiveProduct(product.id);
  expect((await load()).variants).toMatchObject([{ isActive: false }, { isActive: false }]);
  await expect(archiveProduct(product.id)).rejects.toThrow('Товар уже находится в архиве.');
  await expect(archiveProduct(id)).rejects.toThrow('Товар не найден.');
});

test('the common book knows no archive of products', async () => {
  await openDevice('owner');
  await expect(archiveProduct(product.id)).rejects.toThrow(
    'Архивирование товара в общей базе пока недоступно.',
  );
});
