import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import { appSettingsSchema } from '../../domain/records/app-settings';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { loadLocalAppSettings } from '../../store/table-readers';
import { testNow } from '../../store/test-device';
import { closeDevice, openDevice } from '../../sync/test-modes';
import {
  applyProductTags,
  type ProductTagsInput,
  saveProductTags,
  setTagOptionHidden,
  undoTagChange,
} from './product-tags';
import { loadEditableProduct } from './stored-product';

const product = sampleProduct();
const input: ProductTagsInput = {
  seasons: ['summer', 'winter', 'summer'],
  garmentType: 'jacket',
  sizeRuns: ['S–XL', 's–xl'],
  tags: ['cut:slim', 'CUT:Slim'],
};

afterEach(closeDevice);

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openDevice(mode));

  const load = async () => (await loadEditableProduct(product.id, await loadOverlayPendingChanges())).product;

  test('tags are stored in their order and once each, with the time of their confirmation', async () => {
    await posDatabase.products.add(product);
    await saveProductTags(product.id, input);
    const expected = { seasons: ['winter', 'summer'], sizeRuns: ['S–XL'], tags: ['cut:slim'] };
    expect(await load()).toMatchObject({ ...expected, tagsConfirmedAt: testNow });

    const variant = sampleVariant();
    await posDatabase.productVariants.add(variant);
    await saveProductTags(product.id, input);
    if (mode === 'demo') return;
    const commands = (await posDatabase.syncMutations.orderBy('createdAt').toArray()).map(
      (row) => row.command,
    );
    expect(commands).toMatchObject([
      { type: 'product.upsert' },
      { type: 'product.save', payload: { variants: [variant] } },
    ]);
  });

  test('a save changes only what was answered in it, and taken back leaves what was answered since', async () => {
    await posDatabase.products.add(product);
    const opened = { seasons: [], garmentType: 'jacket', sizeRuns: ['42–56'], tags: [] } as const;
    const elsewhere = {
      ...opened,
      seasons: ['demi'],
      garmentType: 'puffer',
      tags: ['fabric:плащёвка'],
    } as const;
    await saveProductTags(product.id, { ...elsewhere, opened });
    const typed = { ...opened, seasons: ['winter'], tags: ['cut:slim'] } as const;
    const saved = await saveProductTags(product.id, { ...typed, opened });
    const both: ProductTagsInput = {
      ...elsewhere,
      seasons: ['winter', 'demi'],
      tags: ['cut:slim', 'fabric:плащёвка'],
    };
    expect(await load()).toMatchObject(both);

    await saveProductTags(product.id, { ...both, sizeRuns: ['S–XL'], opened: both });
    await undoTagChange(product.id, saved);
    expect(await load()).toMatchObject({ ...elsewhere, sizeRuns: ['S–XL'], tagsConfirmedAt: testNow });
  });

  test('an option is hidden for the whole business', async () => {
    const change = { group: 'cut', value: 'slim', hidden: true } as const;
    await expect(setTagOptionHidden(change)).rejects.toThrow('Настройки ещё не загружены.');
    const settings = { id: 'app', seedVersion: 1, roleProfiles: [], createdAt: 1, updatedAt: 1 };
    await posDatabase.appSettings.put(appSettingsSchema.parse({ ...settings, ofNewerApp: true }));
    await setTagOptionHidden(change);
    expect(await loadLocalAppSettings()).toMatchObject({
      hiddenTagOptions: { cut: ['slim'] },
      ofNewerApp: true,
    });
  });
});

test.each([
  [{ sizeRuns: ['1', '2', '3', '4'] }, 'Слишком много размерных рядов: максимум 3.'],
  [{ sizeRuns: ['4'.repeat(81)] }, 'Максимальная длина поля «Размерный ряд» — 80 символов.'],
  [{ tags: Array.from({ length: 65 }, (_, index) => `${index}`) }, 'Слишком много тегов: максимум 64.'],
  [{ tags: ['а'.repeat(81)] }, 'Максимальная длина поля «Тег» — 80 символов.'],
])('too much is refused: %#', (changes, message) => {
  expect(() => applyProductTags(product, { ...input, ...changes }, testNow)).toThrow(message);
});
