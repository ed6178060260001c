import { StrictMode } from 'react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { closeShop, openShop, shopVariant } from '../../accounting/accounting-fixtures';
import { sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import type { Product } from '../../domain/records/products';
import { receiveStock } from '../../inventory/stock/receive-stock';
import { withCrossTabLock } from '../../platform/locks';
import { type SyncContextValue, syncContext } from '../../session/SyncProvider';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { loadRecordsWhere } from '../../store/table-readers';
import { testBusinessId, testId, testSession } from '../../store/test-device';
import { writeTurnLockName } from '../../sync/queue/lock-names';
import type { DeviceMode } from '../../sync/test-modes';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { ProductAttributesPage } from './ProductAttributesPage';

let view: RenderedView | undefined;
afterEach(() => {
  view?.unmount();
  closeShop();
  localStorage.clear();
});

const { productId } = shopVariant;
const chip = (name: string) => page.getByRole('button', { name, exact: true });
const question = (text: string) => page.getByText(text, { exact: true }).last();
const summary = page.getByRole('heading', { name: 'Проверьте, всё верно?' });

function openChat(
  mode: DeviceMode,
  address = '/products/attributes',
  session = testSession({ role: mode === 'seller' ? 'seller' : 'owner' }),
) {
  const router = createMemoryRouter(
    [
      { path: '/products/attributes', Component: ProductAttributesPage, ErrorBoundary: () => 'Не открылось' },
      { path: '*', element: null },
    ],
    { initialEntries: [address] },
  );
  const sync = {
    remoteEnabled: mode !== 'demo',
    session: mode === 'demo' ? null : session,
  } as SyncContextValue;
  view = renderInTest(
    <StrictMode>
      <syncContext.Provider value={sync}>
        <RouterProvider router={router} />
      </syncContext.Provider>
    </StrictMode>,
  );
  return router;
}

/** Nobody answers sooner, and such taps do nothing. */
async function answer(name: string) {
  await expect.element(chip(name)).toBeVisible();
  await new Promise((resolve) => setTimeout(resolve, 320));
  await chip(name).click();
}

async function storedProduct(): Promise<Product | undefined> {
  const [product] = await loadRecordsWhere('products', 'id', [productId], await loadOverlayPendingChanges());
  return product;
}

async function send(text: string) {
  await page.getByLabelText('Сообщение боту').fill(text);
  await chip('Отправить').click();
}

test.each(['demo', 'owner'] as const)(
  'a product is tagged with a few taps, and the save taken back: %s',
  async (mode) => {
    await openShop(mode);
    openChat(mode);
    await answer('Лето');
    expect(page.getByText(/^Отвечайте кнопками/).elements()).toHaveLength(1);
    while (summary.elements().length === 0) await answer('Не знаю');
    await answer('Сохранить');
    await expect.element(page.getByText(/ за \d+:\d\d$/)).toBeVisible();
    expect(await storedProduct()).toMatchObject({ seasons: ['summer'], tagsConfirmedAt: expect.any(Number) });
    await chip('Отменить последнее').click();
    await expect.element(summary).toBeVisible();
    expect((await storedProduct())?.tagsConfirmedAt).toBeNull();
  },
);

test('the second half of a double tap answers no second question, and two quick ticks both count', async () => {
  await openShop('demo');
  await posDatabase.products.update(productId, {
    seasons: ['winter'],
    garmentType: 'shirt',
    sizeRuns: ['S–XL'],
  });
  openChat('demo');
  await expect.element(question('Из какой ткани?')).toBeVisible();
  await new Promise((resolve) => setTimeout(resolve, 320));
  await chip('Не знаю').dblClick();
  await expect.element(question('Какие детали есть? Можно несколько.')).toBeVisible();
  await new Promise((resolve) => setTimeout(resolve, 320));
  const [first, second] = ['На резинке', 'С поясом'].map((name) => chip(name).element() as HTMLElement);
  first?.click();
  second?.click();
  await expect.element(chip('Готово · 2')).toBeVisible();
  // What is ticked counts for whoever types instead of tapping the button.
  await send('дальше');
  await expect.element(page.getByText('На резинке, с поясом').first()).toBeVisible();
});

test('what is typed while the last save is taken back is not lost', async () => {
  await openShop('owner');
  const variant = sampleVariant({ id: testId(902), productId: testId(901) });
  await posDatabase.products.add(sampleProduct({ id: variant.productId }));
  await posDatabase.productVariants.add(variant);
  await receiveStock({ variantId: variant.id, locationId: null, quantity: 1, note: null });
  openChat('owner');
  await answer('Лето');
  await send('сохрани');
  await expect.element(page.getByText(/^Сохранил/)).toBeVisible();
  const message = page.getByLabelText('Сообщение боту');
  await withCrossTabLock(writeTurnLockName, async () => {
    await send('отмена');
    await message.fill('ткань флис');
    await userEvent.keyboard('{Enter}');
    await expect.element(message).toHaveValue('ткань флис');
  });
  await expect.element(summary).toBeVisible();
  await chip('Отправить').click();
  await expect.element(page.getByText(/^Понял/)).toBeVisible();
});

test('a taught word stays with its business', async () => {
  await openShop('owner');
  openChat('owner');
  await expect.element(question('Какой сезон?')).toBeVisible();
  await send('пике');
  await answer('Ткань');
  await answer('Новое: «пике»');
  await expect.element(page.getByText('Запомнил новое: ткань «пике».')).toBeVisible();
  const dictionaryOf = (business: string) => localStorage.getItem(`quillet:tag-chat-dictionary:${business}`);
  expect(dictionaryOf(testBusinessId)).toContain('пике');
  view?.unmount();
  openChat('owner', undefined, testSession({ businessId: productId }));
  await expect.element(question('Какой сезон?')).toBeVisible();
  await send('да');
  expect(dictionaryOf(productId) ?? '').not.toContain('пике');
});

test('nobody comes to save before he has seen which of his words were not understood', async () => {
  await openShop('demo');
  await posDatabase.products.update(productId, { garmentType: 'shirt', sizeRuns: ['S–XL'] });
  openChat('demo');
  await expect.element(question('Какой сезон?')).toBeVisible();
  await send('зима');
  await send('хлопок, карманы, капюшон');
  await expect.element(summary).toBeVisible();
  const top = (element: Element | undefined) => element?.getBoundingClientRect();
  const productEnd = top(
    page.getByText(sampleProduct().modelName).elements()[0]?.closest('.sticky') ?? undefined,
  );
  const note = top(
    page
      .getByText(/капюшон/)
      .elements()
      .at(-2),
  );
  expect(note?.top).toBeGreaterThanOrEqual(productEnd?.bottom ?? 0);
});

test('one product alone leads back to where it was opened', async () => {
  await openShop('demo');
  const router = openChat('demo', `/products/attributes?product=${productId}`);
  await answer('Всесезон');
  await send('сохрани');
  await expect.poll(() => router.state.location.pathname).toBe(`/products/${productId}`);
  expect(await storedProduct()).toMatchObject({ seasons: ['all-season'] });
});

test('an archived product opens by its link, and its tags help with new goods', async () => {
  await openShop('demo');
  const archived = { id: testId(901), modelName: '3114 Классик', tagsConfirmedAt: 1 };
  await posDatabase.products.add(
    sampleProduct({
      ...archived,
      seasons: ['winter'],
      garmentType: 'pants',
      tags: ['cut:Мешок', 'fabric:пике'],
    }),
  );
  await posDatabase.productVariants.add(
    sampleVariant({ id: testId(902), productId: archived.id, sizeRangeText: '60-66', isActive: false }),
  );
  await posDatabase.products.update(productId, { modelName: '3114 Люкс', garmentType: 'pants' });
  const router = openChat('demo', `/products/attributes?product=${archived.id}`);
  await expect.element(summary).toBeVisible();
  await expect.element(page.getByRole('heading', { name: archived.modelName })).toBeVisible();

  await router.navigate('/products/attributes');
  await answer('Лето');
  await expect.element(page.getByText(/Подсказка: мешок, как у 3114 Классик/i)).toBeVisible();
  await answer('Не знаю');
  await answer('Пике');
  await answer('Не знаю');
  await answer('60–66');
  await expect.element(summary).toBeVisible();
});

test('a save that fails once he has left is told where he is now', async () => {
  await openShop('owner');
  const router = openChat('owner');
  await answer('Лето');
  await withCrossTabLock(writeTurnLockName, async () => {
    await send('сохрани');
    await router.navigate('/products');
    await expect.poll(() => page.getByLabelText('Сообщение боту').elements()).toHaveLength(0);
    await posDatabase.products.delete(productId);
  });
  await expect
    .element(page.getByText('Не удалось сохранить. Проверьте связь и попробуйте ещё раз.'))
    .toBeVisible();
});

test('a correction that was understood but not saved is told when he leaves, and one tap saves it', async () => {
  await openShop('demo');
  await posDatabase.products.update(productId, { seasons: ['winter'], tagsConfirmedAt: 1 });
  const router = openChat('demo', `/products/attributes?product=${productId}`);
  await expect.element(summary).toBeVisible();
  await send('ткань флис');
  await expect.element(page.getByText(/^Понял/)).toBeVisible();
  await router.navigate('/products');
  await expect.element(page.getByText('Теги не сохранены')).toBeVisible();
  // What another owner has answered meanwhile stays.
  await posDatabase.products.update(productId, { seasons: ['demi'], garmentType: 'shirt' });
  await chip('Сохранить').click();
  await expect.element(page.getByText('Теги сохранены')).toBeVisible();
  expect(await storedProduct()).toMatchObject({
    seasons: ['demi'],
    garmentType: 'shirt',
    tags: ['fabric:флис'],
  });
});

test('a save that was taken back is told as not saved when he leaves, and one tap saves it again', async () => {
  await openShop('demo');
  const router = openChat('demo');
  await answer('Лето');
  await send('сохрани');
  await chip('Отменить последнее').click();
  await expect.element(summary).toBeVisible();
  await router.navigate('/products');
  await expect.element(page.getByText('Теги не сохранены')).toBeVisible();
  await chip('Сохранить').click();
  await expect.element(page.getByText('Теги сохранены')).toBeVisible();
  expect(await storedProduct()).toMatchObject({ seasons: ['summer'], tagsConfirmedAt: expect.any(Number) });
});

test('a seller is sent to the products', async () => {
  await openShop('seller');
  const router = openChat('seller');
  await expect.poll(() => router.state.location.pathname).toBe('/products');
});

test('a catalogue that can not be read ends in an error, not in waiting', async () => {
  await openShop('demo');
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  await posDatabase.products.update(productId, { modelName: 7 as unknown as string });
  openChat('demo');
  await expect.element(page.getByText('Не открылось')).toBeVisible();
});
