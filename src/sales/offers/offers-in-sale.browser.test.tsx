/*
 * Runs the new sale page in a real browser against a stocked local database and checks the offers
 * shown beside the cart. Each test starts with openCart, which fills the shop through stockShop,
 * creates a draft with one line, mounts the page and waits for the offers. It hands back a
 * function that reads the stored lines, so the tests compare what was tapped on screen with what
 * was saved. The mounted view is shared through a module variable and taken down after each test.
 */
import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { addVariantToSaleDraft, createSaleDraft } from '../../accounting/drafts/draft-store';
import { sampleMovement, sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import { buildStoreLocation, defaultStoreLocationId } from '../../domain/records/locations';
import { setPhoneDemoEnabled } from '../../platform/run-mode';
import { posDatabase } from '../../store/database';
import { clearDevice, testId } from '../../store/test-device';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { SalesNewPage } from '../SalesNewPage';

let view: RenderedView;

// Relies on openCart having set the view, so a test that doesn't call it would fail here. The demo
// flag is switched on by stockShop and has to be put back for whatever runs next.
afterEach(() => {
  view.unmount();
  setPhoneDemoEnabled(false);
});

/** Three alike; the last one comes in two colours. */
async function stockShop() {
  setPhoneDemoEnabled(true);
  await clearDevice();
  await posDatabase.stockLocations.add(buildStoreLocation());
  // Object.entries turns the keys into strings, hence the Number(number) calls below.
  const colors = { 1: ['Синий'], 2: ['Белый'], 3: ['Белый', 'Чёрный'] };
  for (const [number, ownColors] of Object.entries(colors)) {
    const productId = testId(Number(number));
    // The same tags go on all three products: this is what makes them alike enough to be offered
    // for one another.
    const tags = { seasons: ['all-season' as const], tags: ['cut:трубы'], tagsConfirmedAt: 1 };
    await posDatabase.products.add(
      sampleProduct({ id: productId, modelName: `Товар ${number}`, colors: [], ...tags }),
    );
    for (const [index, color] of ownColors.entries()) {
      // Product number times ten plus the colour's index: product 1 has variant 10, product 2 has
      // 20, product 3 has 30 and 31. The movements add 500 to that (510, 520, 530, 531), so no two
      // numbers meet.
      const variantId = testId(Number(number) * 10 + index);
      await posDatabase.productVariants.add(
        sampleVariant({ id: variantId, productId, color, variantKey: color, piecesPerPack: 6 }),
      );
      const place = { storeId: null, locationId: defaultStoreLocationId, quantityDelta: 70 };
      await posDatabase.stockMovements.add(
        sampleMovement({ ...place, id: testId(500 + Number(number) * 10 + index), variantId }),
      );
    }
  }
}

async function openCart() {
  await stockShop();
  const draftId = await createSaleDraft();
  // Puts one piece of product 1 in the cart directly, past the page. The single piece also tells
  // this line from an offered one, which comes in as a pack of six.
  await addVariantToSaleDraft({ draftId, variantId: testId(10), colorNote: 'Синий', quantity: 1 });
  const router = createMemoryRouter([{ path: '/', Component: SalesNewPage }]);
  view = renderInTest(<RouterProvider router={router} />);
  await expect.element(page.getByRole('region', { name: 'Товар 1' })).toBeVisible();
  // Taken once the cart line is visible and before the wait for the offers' heading, so that the
  // page can be compared with and without them. Up to 20 pixels of growth are let through.
  const heightBefore = document.documentElement.scrollHeight;
  await expect.element(page.getByRole('heading', { name: 'Похожее на то, что в продаже' })).toBeVisible();
  // Else they would come behind the total, where nobody sees them.
  expect(document.documentElement.scrollHeight).toBeLessThan(heightBefore + 20);
  // Reads the draft afresh at each call, which is what lets expect.poll wait for a change.
  return async () => (await posDatabase.saleDrafts.get(draftId))?.lines;
}

test('what goes with the cart is added with one tap, or its colour is asked for first', async () => {
  const lines = await openCart();
  await page.getByRole('button', { name: 'Добавить Товар 2 в продажу' }).click();
  // The empty object accepts whatever the first line holds, but the array must still have exactly
  // two entries. Six is one full pack of variant 20.
  await expect.poll(lines).toMatchObject([{}, { variantId: testId(20), colorNote: 'Белый', quantity: 6 }]);
  await expect
    .element(page.getByRole('button', { name: 'Добавить Товар 2 в продажу' }))
    .not.toBeInTheDocument();

  // Product 3 has two colours, so the tap can't add it outright: it opens the picker already
  // searching for its name.
  await page.getByRole('button', { name: 'Выбрать цвет: Товар 3' }).click();
  await expect.element(page.getByRole('dialog').getByRole('searchbox')).toHaveValue('Товар 3');
});

test('a second tap before the new line is on screen adds nothing more', async () => {
  const lines = await openCart();
  // The bare element is clicked, not the locator, so that the taps land at once without any
  // waiting in between.
  const add = page.getByRole('button', { name: 'Добавить Товар 2 в продажу' }).element() as HTMLButtonElement;
  // Stands for an impatient thumb: it tries again and again, and clicks whenever the button is not
  // disabled, until the offer has left the page.
  const tapAgain = vi.fn(() => add.disabled || add.click());
  add.click();
  const tapping = setInterval(tapAgain);
  // Polled every 5 ms, so the tapping stops soon after the button is gone.
  await expect.poll(() => add.isConnected, { interval: 5 }).toBe(false);
  clearInterval(tapping);
  // Without this the test could pass although no second tap was ever tried.
  expect(tapAgain).toHaveBeenCalled();
  // Still two lines and still six pieces: a second add would have shown up as twelve, or as a
  // third line.
  expect(await lines()).toMatchObject([{ quantity: 1 }, { quantity: 6 }]);
});

test('the picker that is opened right after an offer was added stays open', async () => {
  const lines = await openCart();
  const add = page.getByRole('button', { name: 'Добавить Товар 2 в продажу' }).element() as HTMLElement;
  const openPicker = page
    .getByRole('button', { name: 'Добавить товар', exact: true })
    .element() as HTMLElement;
  // Both clicks happen in the same turn, with no await between them, so the picker is asked for
  // while the add is still running. Its completion must not close the dialog.
  add.click();
  openPicker.click();
  await expect.poll(() => add.isConnected).toBe(false);
  expect(await lines()).toHaveLength(2);
  expect(page.getByRole('dialog').elements()).toHaveLength(1);
});
