import { afterEach, expect, test, vi } from 'vitest';
import { closeShop, fillDraft, openShop, shopVariant } from '../../accounting/accounting-fixtures';
import {
  findSaleDraft,
  removeSaleDraftLine,
  updateSaleDraftDetails,
} from '../../accounting/drafts/draft-store';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import { openCorrectionDraft } from '../../accounting/voids/corrections';
import { sampleProduct } from '../../domain/commands/sample-records';
import { posDatabase } from '../../store/database';
import { computeCurrentStoreContext } from '../../store/store-context';
import { testId, testNow } from '../../store/test-device';
import { loadSaleDraftPageData } from './sale-page-records';

afterEach(closeShop);

test('a cart shows goods that were merged on another phone as the main product', async () => {
  await openShop('demo');
  const draftId = await fillDraft({ quantity: 3 });
  const main = { ...shopVariant, id: testId(65), productId: testId(64) };
  await posDatabase.products.add(sampleProduct({ id: main.productId, modelName: 'Куртка 2' }));
  await posDatabase.productVariants.bulkPut([main, { ...shopVariant, mergedIntoVariantId: main.id }]);

  const { draft, catalogData } = await loadSaleDraftPageData(draftId, null);
  expect(draft?.lines).toMatchObject([{ variantId: main.id, itemLabel: 'Куртка 2', quantity: 3 }]);
  expect(catalogData.variants.map(({ id }) => id)).toEqual([main.id]);
});

test('a correction without goods still knows its sale, which waits for the server', async () => {
  await openShop('owner');
  const draftId = await fillDraft({ customerId: null });
  const { saleId } = await finalizeSale({ draftId, paymentAmountNow: 100, paymentMethod: 'cash' });
  const correctionId = await openCorrectionDraft(saleId);
  const correction = await findSaleDraft(correctionId);
  for (const { id } of correction?.lines ?? []) await removeSaleDraftLine(correctionId, id);

  const emptied = await loadSaleDraftPageData(correctionId, await computeCurrentStoreContext());
  expect(emptied.draft?.lines).toEqual([]);
  expect(emptied.correctionSourceData?.sale.id).toBe(saleId);
});

test.each([
  ['was hours ahead and is put right', 3 * 3_600_000, 0],
  ['has forgotten the year', 0, 60_000 - testNow],
])('the cart that was worked on last opens although the clock %s', async (_, beforeMs, afterMs) => {
  await openShop('demo');
  const [first, last] = [await fillDraft(), await fillDraft()];
  vi.setSystemTime(testNow + beforeMs);
  await updateSaleDraftDetails({ draftId: first, note: 'Заберёт вечером' });
  vi.setSystemTime(testNow + afterMs);
  await updateSaleDraftDetails({ draftId: last, note: 'Ждёт у кассы' });
  expect((await loadSaleDraftPageData(null, null)).latestDraftId).toBe(last);
});
