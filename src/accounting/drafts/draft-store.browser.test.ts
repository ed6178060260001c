import { afterEach, expect, test, vi } from 'vitest';
import { sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import { toDayKey } from '../../domain/format/days';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import { waitMs } from '../../platform/idle';
import { persistentStore } from '../../platform/key-value-store';
import { posDatabase } from '../../store/database';
import { testId, testNow, testStore } from '../../store/test-device';
import { buildSyncCommand, type CommandRequest, submitSyncCommand } from '../../sync/queue/sync-command';
import { closeShop, fillDraft, openShop, shopVariant } from '../accounting-fixtures';
import {
  addVariantToSaleDraft,
  appendSaleDraftLine,
  createSaleDraft,
  removeSaleDraft,
  removeSaleDraftLine,
  setSaleDraftDay,
  setSaleDraftLineQuantity,
  updateSaleDraftDetails,
} from './draft-store';
import { readManualDayKey, writeManualDayKey } from './manual-days';

afterEach(closeShop);

const draftOf = async (id: string): Promise<SaleDraft | undefined> => posDatabase.saleDrafts.get(id);
const queue = async (request: CommandRequest) =>
  submitSyncCommand({ command: await buildSyncCommand(request) });

test('what the picker shows can be sold before the server has heard of it', async () => {
  await openShop('owner');
  const variant = { ...shopVariant, defaultWholesalePrice: 260_000, updatedAt: testNow };
  await queue({ type: 'sku.upsert', payload: { variant } });
  const product = sampleProduct({ id: testId(81), modelName: 'Пальто' });
  const coat = sampleVariant({ id: testId(82), productId: product.id, defaultWholesalePrice: 400_000 });
  await queue({
    type: 'product.save',
    payload: { product, variants: [coat], baseVariantUpdatedAts: {} },
  });

  const draftId = await createSaleDraft();
  await addVariantToSaleDraft({ draftId, variantId: variant.id });
  await addVariantToSaleDraft({ draftId, variantId: coat.id });
  expect(
    (await draftOf(draftId))?.lines.map(({ itemLabel, baseUnitPrice }) => [itemLabel, baseUnitPrice]),
  ).toEqual([
    ['Куртка', 260_000],
    ['Пальто', 400_000],
  ]);
});

test('a moment after the last of several taps, one write brings them all to the disk', async () => {
  await openShop('demo');
  const draftId = await createSaleDraft();
  const transaction = vi.spyOn(IDBDatabase.prototype, 'transaction');
  const writesToDisk = () =>
    transaction.mock.calls.filter(([, , options]) => options?.durability === 'strict').length;
  for (let tap = 1; tap <= 5; tap += 1) await addVariantToSaleDraft({ draftId, variantId: shopVariant.id });
  const earlier = writesToDisk();
  await expect.poll(writesToDisk).toBe(earlier + 1);
  await waitMs(1_500);
  expect(writesToDisk()).toBe(earlier + 1);
});

test('goods that are not sold any more, or are gone, stay out of the draft', async () => {
  await openShop('demo');
  const draftId = await createSaleDraft();
  const add = () => expect(addVariantToSaleDraft({ draftId, variantId: shopVariant.id })).rejects;
  await posDatabase.products.clear();
  await add().toThrow('Товар для выбранного варианта не найден.');
  await posDatabase.productVariants.update(shopVariant.id, { isActive: false });
  await add().toThrow('Нельзя добавить в черновик неактивный вариант.');
  await posDatabase.productVariants.clear();
  await add().toThrow('Вариант товара не найден.');
  expect((await draftOf(draftId))?.lines).toEqual([]);
});

test('quick taps add up, and a removed line comes back once', async () => {
  await openShop('demo');
  const draftId = await fillDraft();
  const add = () => addVariantToSaleDraft({ draftId, variantId: shopVariant.id });
  await Promise.all([add(), add(), add()]);
  const [line] = (await draftOf(draftId))?.lines ?? [];
  if (!line) throw new Error('The draft has a line.');
  expect(line).toMatchObject({ quantity: 4, lineTotal: 400 });

  await removeSaleDraftLine(draftId, line.id);
  expect(await draftOf(draftId)).toMatchObject({ lines: [], total: 0 });
  await appendSaleDraftLine(draftId, line);
  await appendSaleDraftLine(draftId, { ...line, quantity: 9 });
  expect(await draftOf(draftId)).toMatchObject({ lines: [line], total: 400, debtRemaining: 400 });
});

test('a retail sale forgets its customer, and what is not named stays', async () => {
  await openShop('demo');
  const draftId = await fillDraft();
  await updateSaleDraftDetails({ draftId, note: '  до  обеда ' });
  await updateSaleDraftDetails({ draftId, saleType: 'retail' });
  await updateSaleDraftDetails({ draftId, saleType: 'wholesale' });
  expect(await draftOf(draftId)).toMatchObject({ customerId: null, note: 'до обеда', total: 100 });
  await expect(setSaleDraftDay(draftId, '2026-02-30')).rejects.toThrow();
});

test('an edit takes a draft that lay open overnight along to today, unless its day was chosen', async () => {
  await openShop('demo');
  const [forgotten, dated] = [await fillDraft(), await fillDraft()];
  const dayOf = async (id: string) => (await draftOf(id))?.dayKey;
  const firstDay = await dayOf(dated);
  writeManualDayKey(dated, firstDay ?? '');
  for (const day of [1, 2]) {
    vi.setSystemTime(testNow + day * 86_400_000);
    for (const id of [forgotten, dated]) {
      await setSaleDraftLineQuantity(id, (await draftOf(id))?.lines[0]?.id ?? '', day);
    }
    expect([await dayOf(forgotten), await dayOf(dated)]).toEqual([toDayKey(Date.now()), firstDay]);
  }
});

test('the last open draft of a store stays; those of other stores don’t count', async () => {
  await openShop('owner');
  const otherStore = testStore({ id: testId(91), sortOrder: 20 });
  const [draftId, otherId] = [await createSaleDraft(), await createSaleDraft()];
  await posDatabase.saleDrafts.update(otherId, { storeId: otherStore.id });
  await expect(removeSaleDraft(draftId)).rejects.toThrow('Нельзя убрать последний черновик.');
  await expect(removeSaleDraft(otherId)).rejects.toThrow('Этот черновик относится к другому магазину.');
  // From before there were stores: the owner's first store shows it.
  await posDatabase.saleDrafts.update(otherId, { storeId: null });
  await removeSaleDraft(otherId);
  await posDatabase.saleDrafts.update(draftId, { correctionSourceSaleId: testId(92) });
  await removeSaleDraft(draftId);
  expect(await posDatabase.saleDrafts.count()).toBe(0);
});

test('the device remembers the days that were chosen last', () => {
  const key = 'quillet:sale-draft-manual-day-keys:v1';
  persistentStore.write(key, '["2026-12-20"]');
  for (let number = 0; number < 50; number += 1) writeManualDayKey(testId(number), '2026-12-20');
  writeManualDayKey(testId(0), '2026-12-21');
  writeManualDayKey(testId(50), '2026-12-21');
  writeManualDayKey(testId(2), null);
  expect([0, 1, 2, 3].map((number) => readManualDayKey(testId(number)))).toEqual([
    '2026-12-21',
    null,
    null,
    '2026-12-20',
  ]);
  persistentStore.write(key, '{"a": 5');
  expect(readManualDayKey('a')).toBeNull();
  persistentStore.remove(key);
});
