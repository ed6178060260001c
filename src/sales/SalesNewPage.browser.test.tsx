import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import {
  addVariantToSaleDraft,
  createSaleDraft,
  loadOpenSaleDrafts,
  setSaleDraftDay,
  updateSaleDraftDetails,
} from '../accounting/drafts/draft-store';
import { finalizeSale } from '../accounting/finalize/finalize-sale';
import { openCorrectionDraft } from '../accounting/voids/corrections';
import { voidSale } from '../accounting/voids/void-mutators';
import { createCustomer } from '../customers/editing/create-customer';
import { sampleMovement, sampleProduct, sampleVariant } from '../domain/commands/sample-records';
import { addDaysToDayKey, toDayKey } from '../domain/format/days';
import { appSettingsSchema } from '../domain/records/app-settings';
import { buildStoreLocation, defaultStoreLocationId } from '../domain/records/locations';
import { setPhoneDemoEnabled } from '../platform/run-mode';
import { posDatabase } from '../store/database';
import { clearDevice, signInOnDevice, testNow, testSession } from '../store/test-device';
import { uiLocaleStorageKey } from '../ui/locale-choice';
import { type RenderedView, renderInTest } from '../ui/render-in-test';
import { readDraftMemory, rememberOfDraft } from './drafts/draft-memory';
import { SalesNewPage } from './SalesNewPage';
import { keepLineEdit, readUnstoredLineEdits } from './view-model/unstored-line-edits';

const variant = sampleVariant({ piecesPerPack: null, defaultWholesalePrice: 200_000 });
vi.useFakeTimers({ toFake: ['Date'], now: testNow, shouldAdvanceTime: true });
const today = toDayKey(testNow);
const appSettings = appSettingsSchema.parse({
  id: 'app',
  seedVersion: 1,
  roleProfiles: [],
  createdAt: 1,
  updatedAt: 1,
});
const button = (name: string | RegExp) => page.getByRole('button', { name });

let view: RenderedView | undefined;
let draftId: string;
let refusesWrites = false;
const refuse = () => {
  if (refusesWrites) throw new Error('no space left');
};

beforeEach(async () => {
  setPhoneDemoEnabled(true);
  await clearDevice();
  await posDatabase.stockLocations.add(buildStoreLocation());
  await posDatabase.products.add(sampleProduct());
  await posDatabase.productVariants.add(variant);
  await posDatabase.stockMovements.add(
    sampleMovement({ storeId: null, locationId: defaultStoreLocationId, quantityDelta: 70 }),
  );
  draftId = await createSaleDraft();
  await addVariantToSaleDraft({ draftId, variantId: variant.id, quantity: 2 });
  posDatabase.saleDrafts.hook('updating', refuse);
});
afterEach(() => {
  view?.unmount();
  refusesWrites = false;
  posDatabase.saleDrafts.hook('updating').unsubscribe(refuse);
  localStorage.clear();
});

function showPage() {
  const router = createMemoryRouter(
    [
      { path: '/sales/new', Component: SalesNewPage },
      { path: '/', element: 'Сегодня' },
    ],
    { initialEntries: ['/sales/new'] },
  );
  view = renderInTest(<RouterProvider router={router} />);
  return router;
}

async function openPage() {
  const router = showPage();
  await expect.element(button(/^(Увеличить количество|Miqdorni oshirish)/)).toBeVisible();
  return router;
}
const storedDraft = async () => {
  const draft = await posDatabase.saleDrafts.get(draftId);
  if (!draft) throw new Error('The draft is gone.');
  return draft;
};

test('a date of tomorrow is not taken, typed as it may be', async () => {
  await openPage();
  await button(/^Изменить дату операции/).click();
  await page.getByLabelText('Выбранная дата').fill(addDaysToDayKey(today, 1));
  await button('Применить').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Не удалось изменить дату.');
  expect((await storedDraft()).dayKey).toBe(today);
});

test('a draft of yesterday moves to today unless its day was chosen by hand', async () => {
  const yesterday = addDaysToDayKey(today, -1);
  await setSaleDraftDay(draftId, yesterday);
  await posDatabase.saleDrafts.update(draftId, { createdAt: Date.now() - 86_400_000 });
  await openPage();
  await expect.poll(async () => (await storedDraft()).dayKey).toBe(today);

  await button(/^Изменить дату операции/).click();
  await page.getByText('Вчера').click();
  await button('Применить').click();
  await expect.poll(async () => (await storedDraft()).dayKey).toBe(yesterday);
  view?.unmount();
  await openPage();
  await expect.element(button(/^Изменить дату операции/)).toBeVisible();
  expect((await storedDraft()).dayKey).toBe(yesterday);
});

test('a quantity that can not be stored is taken back and keeps the checkout closed', async () => {
  await openPage();
  refusesWrites = true;
  await button(/^Добавить 10 шт/).click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Не удалось изменить количество товара');
  await expect.element(page.getByText('Итого · 2 шт.')).toBeVisible();
  await button('Оформить продажу').click();
  await expect.element(button('Оставить текущее количество')).toHaveFocus();
  expect(page.getByRole('dialog').elements()).toEqual([]);

  refusesWrites = false;
  await button('Оставить текущее количество').click();
  await button(/^Увеличить количество/).click();
  await button('Оформить продажу').click();
  await expect.element(page.getByRole('dialog')).toHaveTextContent('600 000');
});

test('a removed line takes its failed quantity along and lets the rest be sold', async () => {
  await openPage();
  await addVariantToSaleDraft({ draftId, variantId: variant.id, forceNewLine: true });
  await expect.element(page.getByText('Итого · 3 шт.')).toBeVisible();
  refusesWrites = true;
  await button(/^Добавить 10 шт/)
    .first()
    .click();
  await expect.element(button('Оставить текущее количество')).toBeVisible();
  refusesWrites = false;
  await button(/^Удалить/)
    .first()
    .click();
  await page.getByRole('dialog').getByRole('button', { name: 'Удалить' }).click();
  await expect.element(page.getByText('Итого · 1 шт.')).toBeVisible();
  await button('Оформить продажу').click();
  await expect.element(page.getByRole('dialog')).toHaveTextContent('200 000');
});

/** What the checkout says when it opens, before anything can change in it. */
function textOfNextDialog(): Promise<string | null> {
  return new Promise((resolve) => {
    const observer = new MutationObserver(() => {
      const dialog = document.querySelector('[role="dialog"]');
      if (!dialog) return;
      observer.disconnect();
      resolve(dialog.textContent);
    });
    observer.observe(document.body, { childList: true, subtree: true });
  });
}

test('the checkout opens with the customer who was chosen last, or what is chosen there would not count for him', async () => {
  await openPage();
  for (const name of ['Азиз', 'Бахром', 'Вали']) {
    const customerId = await createCustomer({ name, phone: null, shopName: null });
    const finalizeButton = button('Оформить продажу').element() as HTMLElement;
    await updateSaleDraftDetails({ draftId, customerId });
    finalizeButton.click();
    expect(await textOfNextDialog()).toContain(name);
    await userEvent.keyboard('{Escape}');
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  }
});

test('who taps «Опт» and at once the checkout finds it open for a wholesale', async () => {
  await updateSaleDraftDetails({ draftId, saleType: 'retail' });
  await openPage();
  const finalizeButton = button('Оформить продажу').element() as HTMLElement;
  (page.getByText('Опт', { exact: true }).element() as HTMLElement).click();
  finalizeButton.click();
  expect(await textOfNextDialog()).toContain('Долг');
});

test('a kind of sale that was tapped by mistake does not come back to the screen', async () => {
  await openPage();
  const radio = (name: string) => page.getByRole('radio', { name }).element() as HTMLInputElement;
  const retail = radio('Розница');
  const taps = vi.fn();
  posDatabase.saleDrafts.hook('updating', taps);
  retail.click();
  radio('Опт').click();
  const seen = [];
  // Some frames after the second tap is stored, the screen has read both.
  for (let framesLeft = 20; framesLeft > 0; framesLeft -= taps.mock.calls.length < 2 ? 0 : 1) {
    await new Promise(requestAnimationFrame);
    seen.push(retail.checked);
  }
  posDatabase.saleDrafts.hook('updating').unsubscribe(taps);
  expect(seen).not.toContain(true);
});

/** Without a wait: what is tapped next comes before anything is stored. */
const tap = (name: string | RegExp, times = 1) => {
  const tapped = page.getByRole('button', { name, exact: true }).first().element() as HTMLElement;
  for (let count = 0; count < times; count += 1) tapped.click();
  return tapped;
};

async function openBesideAnother() {
  const otherDraftId = await createSaleDraft('retail');
  await posDatabase.saleDrafts.update(otherDraftId, { updatedAt: 1 });
  const customerId = await createCustomer({ name: 'Азиз', phone: null, shopName: null });
  await updateSaleDraftDetails({ draftId, customerId });
  await openPage();
}

test('«+» and «Возврат», tapped before the drafts are loaded, leave the sale of the customer before as it is', async () => {
  showPage();
  tap('Создать новый черновик');
  (page.getByRole('radio', { name: 'Возврат' }).element() as HTMLElement).click();
  const kinds = async () => (await loadOpenSaleDrafts()).map(({ saleType }) => saleType).sort();
  await expect.poll(kinds).toEqual(['return', 'wholesale']);
  expect((await storedDraft()).saleType).toBe('wholesale');
});

test('a customer who was just taken off does not come back with the return', async () => {
  await openBesideAnother();
  tap(/^Убрать клиента/);
  (page.getByRole('radio', { name: 'Возврат' }).element() as HTMLElement).click();
  await expect.poll(async () => (await storedDraft()).saleType).toBe('return');
  expect((await storedDraft()).customerId).toBeNull();
});

test.each([/^Убрать клиента/, /^Убрать черновик Розница/])(
  'a picker that is opened right after «%s» stays open',
  async (removal) => {
    await openBesideAnother();
    const removed = tap(removal);
    tap(/^Сменить клиента/);
    await expect.poll(() => removed.isConnected).toBe(false);
    expect(page.getByRole('dialog').elements()).toHaveLength(1);
  },
);

test('the sums follow a tapped price before it is stored', async () => {
  await openPage();
  tap(/^Увеличить цену/);
  await Promise.resolve();
  expect(readUnstoredLineEdits()).toMatchObject([{ unitPrice: 205_000 }]);
  expect(document.body.textContent?.match(/410\s000/g)).toHaveLength(2);
});

test('a removed line comes back with all that was tapped before', async () => {
  await openPage();
  tap(/^Увеличить цену/, 10);
  tap(/^Увеличить количество/, 10);
  tap(/^Удалить/);
  await new Promise(requestAnimationFrame);
  tap('Удалить');
  await expect.poll(readUnstoredLineEdits, { interval: 5 }).toEqual([]);
  await button('Отменить').click();
  await expect
    .poll(async () => (await storedDraft()).lines)
    .toMatchObject([{ quantity: 12, finalUnitPrice: 250_000 }]);
});

test('more of the same goods is added to all that was tapped before', async () => {
  await posDatabase.productVariants.update(variant.id, { piecesPerPack: 1 });
  await openPage();
  tap(/^Увеличить количество/, 60);
  tap('Добавить товар');
  const dialog = page.getByRole('dialog');
  const choose = async (name: RegExp) => {
    const choice = dialog.getByRole('button', { name }).first();
    await expect.element(choice).toBeInTheDocument();
    (choice.element() as HTMLElement).click();
  };
  await choose(/^Добавить товар «/);
  await choose(/^Увеличить/);
  await expect.element(dialog).not.toBeInTheDocument();
  await expect.element(page.getByText('Итого · 63 шт.')).toBeVisible();
  expect((await storedDraft()).lines).toMatchObject([{ quantity: 63 }]);
});

test('who takes a removed line back while another draft closes can go on', async () => {
  await openBesideAnother();
  await button(/^Удалить/).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Удалить' }).click();
  await expect.element(button('Отменить')).toBeVisible();
  const undo = button('Отменить').element() as HTMLElement;
  tap(/^Убрать черновик Розница/);
  undo.click();
  await expect.element(button('Оформить продажу')).toBeEnabled();
});

test('a checkout closes when its draft is finalized in another window', async () => {
  const otherDraftId = await createSaleDraft('retail');
  await posDatabase.saleDrafts.update(otherDraftId, { updatedAt: 1 });
  await openPage();
  await button('Оформить продажу').click();
  await expect.element(page.getByRole('dialog')).toHaveTextContent('400 000');
  await posDatabase.saleDrafts.update(draftId, { status: 'finalized' });
  await expect.element(page.getByText('Нет товаров')).toBeVisible();
  expect(page.getByRole('dialog').elements()).toEqual([]);
});

test('after a sale the empty cart that stands open is taken for the next customer', async () => {
  const emptyDraftId = await createSaleDraft();
  await posDatabase.saleDrafts.update(emptyDraftId, { updatedAt: 1 });
  await openPage();
  await button('Оформить продажу').click();
  await button('Оплатить').click();
  await expect.element(page.getByText('Нет товаров')).toBeVisible();
  expect((await loadOpenSaleDrafts()).map(({ id }) => id)).toEqual([emptyDraftId]);
});

test('what was chosen for a cart goes with it, sold or closed, and leaves the room to carts that wait', async () => {
  const closedDraftId = await createSaleDraft('retail');
  await posDatabase.saleDrafts.update(closedDraftId, { updatedAt: 1 });
  rememberOfDraft(closedDraftId, { setAsideCustomerId: 'customer' });
  await openPage();
  tap(/^Убрать черновик Розница/);
  await expect.poll(() => readDraftMemory(closedDraftId)).toEqual({});

  await button('Оформить продажу').click();
  await page.getByText('Карта', { exact: true }).click();
  expect(readDraftMemory(draftId).checkout?.entries.paymentMethod).toBe('card');
  await button('Оплатить').click();
  await expect.element(page.getByText('Нет товаров')).toBeVisible();
  expect(readDraftMemory(draftId)).toEqual({});
});

test('an open correction says when its sale has been voided meanwhile', async () => {
  await updateSaleDraftDetails({ draftId, saleType: 'retail' });
  const { saleId } = await finalizeSale({ draftId, paymentAmountNow: 400_000, paymentMethod: 'cash' });
  await openCorrectionDraft(saleId);
  await openPage();
  await expect.element(page.getByRole('note')).toHaveTextContent('Исходная продажа пока действует.');
  await voidSale({ saleId, reason: 'entry-error' });
  await expect.element(page.getByRole('note')).toHaveTextContent('Исходная продажа уже аннулирована.');
});

test('who sells the same again reads why it is refused, also in Uzbek', async () => {
  const customerId = await createCustomer({ name: 'Азиз', phone: null, shopName: null });
  await updateSaleDraftDetails({ draftId, customerId });
  await finalizeSale({ draftId, paymentAmountNow: 0, paymentMethod: null });
  const again = await createSaleDraft();
  await addVariantToSaleDraft({ draftId: again, variantId: variant.id, quantity: 2 });
  await updateSaleDraftDetails({ draftId: again, customerId });
  localStorage.setItem(uiLocaleStorageKey, 'uz-Latn');
  await openPage();
  await button('Savdoni rasmiylashtirish').click();
  await button('Toʻlash').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('xuddi shunday savdo bugun');
});

test('a seller without a store reads why he can not sell, also in Uzbek', async () => {
  await signInOnDevice(testSession({ role: 'seller' }));
  await posDatabase.stores.clear();
  localStorage.setItem(uiLocaleStorageKey, 'uz-Latn');
  showPage();
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent(/^Doʻkon biriktirilmagan\. .* doʻkon egasidan soʻrang/);
});

test('nothing is sold for a price that is not stored', async () => {
  await openPage();
  refusesWrites = true;
  await button(/^Уменьшить цену/).click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Не удалось сохранить цену товара');
  await expect.element(button('Сначала сохраните цену товара')).toBeDisabled();
  await button('Оставить текущую цену').click();
  await expect.element(button('Оформить продажу')).toBeEnabled();
  expect((await storedDraft()).total).toBe(400_000);
});

test('a note that can not be stored holds the seller on the draft and on the screen', async () => {
  const otherDraftId = await createSaleDraft('retail');
  await posDatabase.saleDrafts.update(otherDraftId, { updatedAt: 1 });
  const router = await openPage();
  await button('Добавить заметку').click();
  await userEvent.keyboard('Заберёт завтра');
  refusesWrites = true;
  await button(/^Розница/).click();
  const field = page.getByRole('textbox', { name: 'Заметка к операции' });
  await expect.element(page.getByRole('alert')).toHaveTextContent('Не удалось сохранить заметку.');
  await expect.element(field).toHaveValue('Заберёт завтра');

  await router.navigate('/');
  await expect.poll(() => router.state.location.pathname).toBe('/sales/new');
  refusesWrites = false;
  await router.navigate('/');
  await expect.poll(() => router.state.location.pathname).toBe('/');
  expect((await storedDraft()).note).toBe('Заберёт завтра');
});

test('what was tapped right before the page died is stored by the next one', async () => {
  const [line] = (await storedDraft()).lines;
  keepLineEdit(draftId, line?.id ?? '', { quantity: 7 });
  keepLineEdit(draftId, line?.id ?? '', { unitPrice: 190_000 });
  const shownSums = new Set<string>();
  const watch = new MutationObserver(() => {
    for (const [sum] of document.body.textContent.matchAll(/1\s\d{3}\s000/g)) shownSums.add(sum);
  });
  watch.observe(document.body, { subtree: true, childList: true, characterData: true });
  await openPage();
  await expect.element(page.getByText('Итого · 7 шт.')).toBeVisible();
  watch.disconnect();
  expect((await storedDraft()).total).toBe(1_330_000);
  // An older figure on screen would be the one that the next tap counts from.
  expect([...shownSums]).toEqual([expect.stringMatching(/1\s330\s000/)]);
  expect(localStorage.getItem('quillet:sale-draft-unstored-line-edits:v1')).toBeNull();
});

test.each([
  { typed: '12 000 сум', total: 24_000, due: '24 000' },
  { typed: '', total: 0, due: '0' },
  { typed: '12,000', total: 400_000, error: 'Укажите цену целым числом' },
])('a typed price: «$typed»', async ({ typed, total, due, error }) => {
  await posDatabase.appSettings.put({ ...appSettings, featureFlags: { 'sales.directPriceInput': true } });
  await openPage();
  const field = page.getByRole('textbox', { name: /^Цена за/ });
  await field.fill(typed);
  await button('Оформить продажу').click();
  if (error) {
    await expect.element(page.getByRole('alert')).toHaveTextContent(error);
    await expect.element(button('Сначала сохраните цену товара')).toBeDisabled();
  } else {
    await expect.element(page.getByRole('dialog')).toHaveTextContent(`К оплате ${due} сум`);
  }
  expect((await storedDraft()).total).toBe(total);
});
