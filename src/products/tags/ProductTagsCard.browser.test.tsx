import { MemoryRouter } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { sampleProduct } from '../../domain/commands/sample-records';
import type { Product } from '../../domain/records/products';
import { withCrossTabLock } from '../../platform/locks';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { loadRecordsWhere } from '../../store/table-readers';
import { writeTurnLockName } from '../../sync/queue/lock-names';
import { closeDevice, openDevice } from '../../sync/test-modes';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { ProductTagsCard } from './ProductTagsCard';

const tagged = sampleProduct({
  seasons: ['summer'],
  garmentType: 'shirt',
  sizeRuns: ['S–XL'],
  tags: ['details:с карманами', 'details:на молнии', 'sizeGroup:ботал', 'новинка'],
  tagsConfirmedAt: 1_500,
});

let view: RenderedView | undefined;
afterEach(() => {
  view?.unmount();
  closeDevice();
});

/** The card goes on showing this product, as a page does that has not read it anew yet. */
async function openCard(product: Product, canEdit = true) {
  await posDatabase.products.put(product);
  view = renderInTest(
    <MemoryRouter initialEntries={['/products/p1']}>
      <ProductTagsCard product={product} canEdit={canEdit} />
    </MemoryRouter>,
  );
}

async function storedProduct() {
  const [product] = await loadRecordsWhere('products', 'id', [tagged.id], await loadOverlayPendingChanges());
  return product;
}

const remove = (value: string) => page.getByRole('button', { name: `Убрать тег «${value}»` }).click();
const isTold = (text: string) => expect.element(page.getByText(text)).toBeVisible();
const undo = page.getByRole('button', { name: 'Вернуть' });

test.each(['demo', 'owner'] as const)(
  'two tags go one after the other, and one comes back: %s',
  async (mode) => {
    await openDevice(mode);
    await openCard(tagged);
    await remove('с карманами');
    await isTold('Тег «с карманами» убран');
    await remove('S–XL');
    await isTold('Тег «S–XL» убран');
    expect(await storedProduct()).toMatchObject({
      sizeRuns: [],
      tags: ['details:на молнии', 'новинка'],
      tagsConfirmedAt: 1_500,
    });
    await undo.click();
    await expect
      .poll(storedProduct)
      .toMatchObject({ sizeRuns: ['S–XL'], tags: ['details:на молнии', 'sizeGroup:ботал', 'новинка'] });
  },
);

test('of tags that are tapped in quick succession all go, and none twice', async () => {
  await openDevice('owner');
  await openCard(tagged);
  await withCrossTabLock(writeTurnLockName, async () => {
    for (const value of ['с карманами', 'с карманами', 'S–XL']) {
      const tag = page.getByRole('button', { name: `Убрать тег «${value}»` }).element();
      if (tag instanceof HTMLElement) tag.click();
    }
  });
  await isTold('Тег «S–XL» убран');
  expect(await storedProduct()).toMatchObject({ sizeRuns: [], tags: ['details:на молнии', 'новинка'] });
  expect(await posDatabase.syncMutations.count()).toBe(2);
});

test('without its last season a product is no longer tagged, until the season is back', async () => {
  await openDevice('demo');
  await openCard(tagged);
  await remove('лето');
  await isTold('Без сезона товар не попадёт в рекомендации. Бот снова спросит сезон.');
  expect(await storedProduct()).toMatchObject({ seasons: [], tagsConfirmedAt: null });
  await undo.click();
  await expect.poll(storedProduct).toMatchObject({ seasons: ['summer'], tagsConfirmedAt: 1_500 });
});

test('who may not change the product reads its tags, or sees no card at all', async () => {
  await openDevice('seller');
  await openCard(tagged, false);
  await expect.element(page.getByText('S–XL · ботал')).toBeVisible();
  expect(page.getByRole('button').elements()).toHaveLength(0);
  expect(page.getByRole('link').elements()).toHaveLength(0);
  view?.unmount();
  await openCard(sampleProduct(), false);
  expect(page.getByText('Теги').elements()).toHaveLength(0);
});
