import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sampleVariant } from '../domain/commands/sample-records';
import { buildSettings } from '../platform/build-settings';
import { setPhoneDemoEnabled } from '../platform/run-mode';
import { posDatabase } from '../store/database';
import { clearDevice, signInOnDevice, testId, testNow, testSession } from '../store/test-device';
import { loadEditableVariant, setVariantPiecesPerPack, setVariantUnitCost } from './variant-settings';

const variant = sampleVariant({ defaultUnitCost: 0 });

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: testNow });
  setPhoneDemoEnabled(true);
  await clearDevice();
  await posDatabase.productVariants.add(variant);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  setPhoneDemoEnabled(false);
});

async function connectToServer(role: 'owner' | 'seller') {
  vi.spyOn(buildSettings, 'apiBaseUrl', 'get').mockReturnValue('https://server.test');
  setPhoneDemoEnabled(false);
  await signInOnDevice(testSession({ role }));
  await posDatabase.productVariants.add(variant);
}

test('the demo stores the cost at once', async () => {
  await setVariantUnitCost(variant.id, 70_000);
  expect(await posDatabase.productVariants.get(variant.id)).toEqual({
    ...variant,
    defaultUnitCost: 70_000,
    updatedAt: testNow,
  });
});

test('with a server the cost waits in the queue and shows already', async () => {
  await connectToServer('owner');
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

test.each(['demo', 'server'])('the cost and the pack size set at once are both kept (%s)', async (mode) => {
  if (mode === 'server') await connectToServer('owner');
  await Promise.all([setVariantUnitCost(variant.id, 70_000), setVariantPiecesPerPack(variant.id, 12)]);
  expect(await loadEditableVariant(variant.id)).toMatchObject({ defaultUnitCost: 70_000, piecesPerPack: 12 });
});

test('a seller may not set it', async () => {
  await connectToServer('seller');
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
  const merged = { ...variant, id: testId(98), mergedIntoVariantId: variant.id };
  await posDatabase.productVariants.add(merged);
  await expect(setVariantUnitCost(id, cost)).rejects.toThrow(message);
  expect(await posDatabase.productVariants.bulkGet([variant.id, merged.id])).toEqual([variant, merged]);
});
