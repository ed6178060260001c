import { afterEach, expect, test } from 'vitest';
import { addVariantToSaleDraft, createSaleDraft } from '../accounting/drafts/draft-store';
import { sampleMovement, sampleProduct, sampleVariant } from '../domain/commands/sample-records';
import { posDatabase } from '../store/database';
import { testId, testNow } from '../store/test-device';
import { closeDevice, type DeviceMode, openDevice } from '../sync/test-modes';
import {
  archiveSoldOutVariant,
  loadEditableVariant,
  setVariantActive,
  setVariantPiecesPerPack,
  setVariantUnitCost,
} from './variant-settings';

const variant = sampleVariant({ defaultUnitCost: 0 });

async function openWithVariant(mode: DeviceMode): Promise<void> {
  await openDevice(mode);
  await posDatabase.productVariants.add(variant);
}
afterEach(closeDevice);

test('the demo stores the cost at once', async () => {
  await openWithVariant('demo');
  await setVariantUnitCost(variant.id, 70_000);
  expect(await posDatabase.productVariants.get(variant.id)).toEqual({
    ...variant,
    defaultUnitCost: 70_000,
    updatedAt: testNow,
  });
});

test('with a server the cost waits in the queue and shows already', async () => {
  await openWithVariant('owner');
  await setVariantUnitCost(variant.id, 70_000);
  const [mutation] = await posDatabase.syncMutations.toArray();
  expect(mutation?.command).toMatchObject({
    type: 'sku.upsert',
    baseUpdatedAt: variant.updatedAt,
    payload: { variant: { id: variant.id, defaultUnitCost: 70_000 } },
  });
  expect(await posDatabase.productVariants.get(variant.id)).toEqual(variant);
  expect(await loadEditableVariant(variant.id)).toMatchObject({ defaultUnitCost: 70_000 });
});

test.each(['demo', 'owner'] as const)(
  'the cost and the pack size set at once are both kept (%s)',
  async (mode) => {
    await openWithVariant(mode);
    await Promise.all([setVariantUnitCost(variant.id, 70_000), setVariantPiecesPerPack(variant.id, 12)]);
    expect(await loadEditableVariant(variant.id)).toMatchObject({
      defaultUnitCost: 70_000,
      piecesPerPack: 12,
    });
  },
);

test.each(['demo', 'owner'] as const)(
  'what is sold out goes into the archive and comes back (%s)',
  async (mode) => {
    await openWithVariant(mode);
    await posDatabase.products.add(sampleProduct());
    const draftId = await createSaleDraft();
    await archiveSoldOutVariant(variant.id);
    await expect(addVariantToSaleDraft({ draftId, variantId: variant.id })).rejects.toThrow('неактивный');
    await setVariantActive(variant.id, true);
    await addVariantToSaleDraft({ draftId, variantId: variant.id });

    for (const [index, quantityDelta] of [1, -2].entries()) {
      await posDatabase.stockMovements.add(sampleMovement({ id: testId(81 + index), quantityDelta }));
      await expect(archiveSoldOutVariant(variant.id)).rejects.toThrow('уже не равен нулю');
    }
    expect(await loadEditableVariant(variant.id)).toMatchObject({ isActive: true });
  },
);

test('a seller may not set it', async () => {
  await openWithVariant('seller');
  await expect(setVariantUnitCost(variant.id, 70_000)).rejects.toThrow();
  expect(await posDatabase.syncMutations.count()).toBe(0);
});

test.each([
  { name: 'a missing variant', id: testId(99), cost: 1, message: 'Позиция товара не найдена.' },
  {
    name: 'a merged one',
    id: testId(98),
    cost: 1,
    message: 'Объединённую позицию нельзя изменять напрямую.',
  },
  { name: 'half a sum', id: variant.id, cost: 0.5, message: 'defaultUnitCost' },
])('$name is refused', async ({ id, cost, message }) => {
  await openWithVariant('demo');
  const merged = { ...variant, id: testId(98), mergedIntoVariantId: variant.id };
  await posDatabase.productVariants.add(merged);
  await expect(setVariantUnitCost(id, cost)).rejects.toThrow(message);
  expect(await posDatabase.productVariants.bulkGet([variant.id, merged.id])).toEqual([variant, merged]);
});
