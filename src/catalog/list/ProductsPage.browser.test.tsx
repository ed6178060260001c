import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { closeShop, fillDraft, openShop, shopVariant } from '../../accounting/accounting-fixtures';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import { sampleId, sampleMovement, sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import { defaultStoreLocationId } from '../../domain/records/locations';
import { type SyncContextValue, syncContext } from '../../session/SyncProvider';
import { posDatabase } from '../../store/database';
import { testBusinessId, testId, testSession, testStoreId } from '../../store/test-device';
import type { DeviceMode } from '../../sync/test-modes';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { ProductsPage } from './ProductsPage';

let view: RenderedView | undefined;
afterEach(() => {
  view?.unmount();
  closeShop();
  localStorage.clear();
  sessionStorage.clear();
});

const button = (name: string | RegExp) => page.getByRole('button', { name });
const cards = () => page.getByRole('link');

function openPage(mode: DeviceMode, address = '/products') {
  const router = createMemoryRouter(
    [
      { path: '/products', Component: ProductsPage },
      { path: '/products/:productId', element: 'Один товар' },
    ],
    { initialEntries: [address] },
  );
  const session = mode === 'demo' ? null : testSession({ role: mode });
  const sync = { remoteEnabled: mode !== 'demo', session, currentStoreContext: null } as SyncContextValue;
  view = renderInTest(
    <syncContext.Provider value={sync}>
      <RouterProvider router={router} />
    </syncContext.Provider>,
  );
  return router;
}

test('what a seller has sold without a connection is off his stock at once, and he sees no cost', async () => {
  await openShop('seller');
  await posDatabase.stockAvailabilityProjections.put({
    id: testId(81),
    businessId: testBusinessId,
    storeId: testStoreId,
    locationId: defaultStoreLocationId,
    variantId: shopVariant.id,
    quantityOnHand: 50,
    opaqueLotKey: null,
    updatedAt: 1,
  });
  openPage('seller');
  await expect.element(cards()).toHaveTextContent('50 шт.');
  const draftId = await fillDraft({ quantity: 3 });
  await finalizeSale({ draftId, paymentAmountNow: 300, paymentMethod: 'cash', additionalDebtAmount: 0 });
  await expect.element(cards()).toHaveTextContent('47 шт.');
  expect(document.body.textContent).not.toContain('Себ.');
  expect(button('Добавить товар').query()).toBeNull();
});

test('sold-out goods go into the archive, and come back when that was a mistake', async () => {
  await openShop('demo');
  await posDatabase.productVariants.add(
    sampleVariant({ id: sampleId(91), productId: sampleId(92), variantKey: 'серый', color: 'Серый' }),
  );
  await posDatabase.products.add(
    sampleProduct({ id: sampleId(92), modelName: 'Пальто', searchText: 'пальто' }),
  );
  openPage('demo');
  await button(/^Проблемные остатки\. Нет в наличии — 1\./).click();
  await button('Архив: Пальто Серый').click();
  await expect.poll(async () => (await posDatabase.productVariants.get(sampleId(91)))?.isActive).toBe(false);
  await expect.element(page.getByText('Сейчас нет позиций с нулевым остатком.')).toBeVisible();
  await button('Вернуть').click();
  await expect.element(button('Архив: Пальто Серый')).toBeVisible();

  // Some have come in since the list was drawn.
  await posDatabase.stockMovements.add(
    sampleMovement({ id: sampleId(93), variantId: sampleId(91), locationId: defaultStoreLocationId }),
  );
  await expect.element(button('Архив: Пальто Серый')).not.toBeInTheDocument();
});

test('the way back from a product leads to the same search and the same row', async () => {
  await openShop('demo');
  await posDatabase.products.bulkAdd(
    Array.from({ length: 60 }, (_, index) =>
      sampleProduct({
        id: sampleId(200 + index),
        modelName: `Пальто ${String(index).padStart(2, '0')}`,
        searchText: 'пальто',
        // Rows of unequal height, as nobody can foresee.
        category:
          index % 3 ? null : 'Верхняя одежда для холодной осени, зимы и ранней весны, на всякую погоду',
      }),
    ),
  );
  const router = openPage('demo', '/products?sort=name');
  await page.getByRole('searchbox').fill('пальто');
  await expect.element(page.getByText('60 товаров')).toBeVisible();
  const isScrolledTo = (top: number) => expect.poll(() => Math.round(window.scrollY)).toBe(top);
  for (let top = 0; top <= 2_000; top += 400) {
    window.scrollTo(0, top);
    await isScrolledTo(top);
    await new Promise(requestAnimationFrame);
  }
  const placeOf = (name: string) => () =>
    page.getByText(name, { exact: true }).element().getBoundingClientRect().top;
  const name = [...document.querySelectorAll('li .text-heading')].map((title) => title.textContent)[4] ?? '';
  const place = placeOf(name)();
  await page.getByText(name, { exact: true }).click();
  await expect.element(page.getByText('Один товар')).toBeVisible();
  expect(router.state.location.search).toBe('?sort=name');

  await router.navigate(-1);
  await expect.element(page.getByRole('searchbox')).toHaveValue('пальто');
  await isScrolledTo(2_000);
  await expect.poll(placeOf(name)).toBe(place);
});
