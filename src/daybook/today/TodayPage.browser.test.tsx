/*
 * Drives the whole page in a browser against the local database, through the roles and Russian
 * labels a user meets. A test opens a shop in a device mode, writes its sales or expenses through
 * the real mutators, then renders the page and acts on it; the shop has to be open before anything
 * is sold or shown. The rendered view is shared with the hooks, which unmount it and close the
 * shop after the test. Expectations look at the screen and, where a write matters, at the stored
 * records too.
 */
import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import {
  closeShop,
  fillDraft,
  openShop,
  readShop,
  secondCustomerId,
} from '../../accounting/accounting-fixtures';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import { voidSale } from '../../accounting/voids/void-mutators';
import { type SyncContextValue, syncContext } from '../../session/SyncProvider';
import { posDatabase } from '../../store/database';
import { loadLocalActiveExpenses } from '../../store/table-readers';
import { testSession } from '../../store/test-device';
import { registerSyncRun } from '../../sync/queue/queue';
import type { DeviceMode } from '../../sync/test-modes';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { createExpense } from '../expenses/expense-mutators';
import { TodayPage } from './TodayPage';

/**
 * Lives outside the tests so that afterEach can unmount it even when a test fails half-way.
 * openPage overwrites it, so a test that opens the page twice has to unmount the first view
 * itself.
 */
let view: RenderedView | undefined;
beforeEach(() => {
  // The choice to show profit is stored here; one left over from an earlier test would start the
  // next with the figures uncovered.
  localStorage.clear();
  // A run that outlasts its test finds nobody signed in, and empties the device of the next one.
  registerSyncRun(async () => undefined);
});
// The real clock comes back first, so that the cleanup doesn't run under a Date set a day ahead.
// The page goes before the shop whose data it reads.
afterEach(() => {
  vi.useRealTimers();
  view?.unmount();
  closeShop();
  localStorage.clear();
});

/**
 * A sale card's button takes its name from its contents, with the customer in front; hence the
 * patterns that begin with /^Клиент 1/.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name });
const summary = () => page.getByRole('region', { name: 'Сегодня' });
const sales = () => page.getByRole('region', { name: 'Продажи' });

/**
 * Demo means no session and no remote; the other modes sign in a test session with that role. The
 * cast lets three fields stand for the whole context, so code that reads a further one gets
 * undefined here. The cart is a stub showing one word, enough to see that navigation arrived, and
 * the router is returned so that tests can read its location.
 */
function openPage(mode: DeviceMode) {
  const router = createMemoryRouter([
    { path: '/', Component: TodayPage },
    { path: '/sales/new', element: 'Корзина' },
  ]);
  const session = mode === 'demo' ? null : testSession({ role: mode });
  const sync = { remoteEnabled: mode !== 'demo', session, currentStoreContext: null } as SyncContextValue;
  view = renderInTest(
    <syncContext.Provider value={sync}>
      <RouterProvider router={router} />
    </syncContext.Provider>,
  );
  return router;
}

/**
 * Pays 100 per piece in cash: sell(2) pays 200. The extra fields are spread last and can replace
 * the quantity in the draft, but the payment still follows the argument.
 */
async function sell(quantity: number, fields: Parameters<typeof fillDraft>[0] = {}): Promise<string> {
  const draftId = await fillDraft({ quantity, ...fields });
  const { saleId } = await finalizeSale({
    draftId,
    paymentAmountNow: quantity * 100,
    paymentMethod: 'cash',
  });
  return saleId;
}

/** Asks for the void of the day's only sale. */
async function openVoidSheet(mode: DeviceMode): Promise<string> {
  await openShop(mode);
  const saleId = await sell(2);
  openPage(mode);
  // A card renders its actions only while it is open, so it has to be tapped before the void
  // button can be found. After the reason is picked, the sheet is one tap short of voiding.
  await button(/^Клиент 1/).click();
  await button('Аннулировать').click();
  await page.getByText('Ошибка при записи').click();
  return saleId;
}

test.each([
  ['demo', 'Продажа аннулирована. Товар вернулся на остаток.'],
  ['seller', 'Продажа аннулирована. Отправится на сервер при синхронизации.'],
] as const)('two quick taps void a sale once (%s)', async (mode, outcome) => {
  await openVoidSheet(mode);
  const confirm = page.getByRole('dialog').getByRole('button', { name: 'Аннулировать' });
  await expect.element(confirm).toBeEnabled();
  // Native clicks land back to back, with no wait for a render in between. A locator's click waits
  // for an actionable button, so the second tap might come too late to test anything.
  const element = confirm.element() as HTMLButtonElement;
  element.click();
  element.click();

  await expect.element(page.getByText(outcome)).toBeVisible();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await expect.element(summary()).toHaveTextContent('0 продаж · 1 аннул.');
  // The notice lies over the list for some seconds.
  (button('Аннулированные (1)').element() as HTMLButtonElement).click();
  // The pattern asks for the customer and the reason in one button, so it matches the card only
  // once the void is recorded on it.
  const card = button(/^Клиент 1.*Ошибка при записи/);
  await expect.element(card).toBeVisible();
  (card.element() as HTMLButtonElement).click();
  await expect.element(page.getByText('Открыть клиента')).toBeVisible();
  expect(button('Аннулировать').query()).toBeNull();
  // One sale and one void are expected to leave two records; the second tap must not add another.
  expect((await readShop()).sales).toHaveLength(2);
});

test('a sale that is voided elsewhere while its sheet is open says so there', async () => {
  const saleId = await openVoidSheet('demo');
  // Calls the mutator directly, behind the back of the open sheet. Nobody presses confirm
  // afterwards: the sheet has to notice by itself.
  await voidSale({ saleId, reason: 'duplicate-sale' });
  await expect.element(page.getByRole('dialog')).toHaveTextContent('уже аннулирована');
});

test('a phone that wakes up in the morning shows the new day', async () => {
  await openShop('demo');
  await sell(2);
  openPage('demo');
  await expect.element(summary()).toHaveTextContent('1 продажа');
  // Moves the date on by 86,400,000 ms, which is 24 hours. Only Date is faked: with timers faked
  // as well, the retrying expectations and the page's own waits would stand still. The focus event
  // then stands for the phone being picked up.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 86_400_000 });
  window.dispatchEvent(new Event('focus'));
  await expect.element(summary()).toHaveTextContent('Операций пока нет');
});

test('midnight leaves a void that is being entered as it is', async () => {
  const saleId = await openVoidSheet('demo');
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 86_400_000 });
  window.dispatchEvent(new Event('focus'));
  // The new day no longer lists the sale, yet the open sheet must keep it and still be able to
  // void it. The text is only looked for in the document, since the sheet lies over the page.
  await expect.element(page.getByText('Операций пока нет')).toBeInTheDocument();
  await page.getByRole('dialog').getByRole('button', { name: 'Аннулировать' }).click();
  await expect.poll(async () => (await posDatabase.sales.get(saleId))?.status).toBe('voided');
});

test('a sale to be corrected opens in the cart', async () => {
  await openShop('demo');
  const saleId = await sell(2);
  const router = openPage('demo');
  await button(/^Клиент 1/).click();
  await button('Исправить').click();
  await expect.element(page.getByText('Корзина')).toBeVisible();
  const draftId = new URLSearchParams(router.state.location.search).get('draft') ?? '';
  // The draft's link to its source sale is what makes this cart a correction and not just another
  // sale.
  expect(await posDatabase.saleDrafts.get(draftId)).toMatchObject({ correctionSourceSaleId: saleId });
});

test('whoever has left the page before the cart is ready is not led into it', async () => {
  await openShop('demo');
  const correctionSourceSaleId = await sell(2);
  const router = openPage('demo');
  await button(/^Клиент 1/).click();
  await expect.element(button('Исправить')).toBeVisible();
  // A native click returns at once, so the unmount follows while the draft is still being
  // prepared.
  (button('Исправить').element() as HTMLButtonElement).click();
  view?.unmount();
  const carts = () => posDatabase.saleDrafts.filter((draft) => draft.status === 'draft').toArray();
  // Waits until the draft is written, and expects exactly one. Before that point the path would be
  // '/' anyway, and checking it would prove nothing.
  await expect.poll(carts).toMatchObject([{ correctionSourceSaleId }]);
  expect(router.state.location.pathname).toBe('/');
});

test('a sale that can’t be corrected any more says so and stays', async () => {
  await openShop('demo');
  const saleId = await sell(2);
  openPage('demo');
  await button(/^Клиент 1/).click();
  // The lines go after the card is open, so the button is still there to press while the cart can
  // no longer be rebuilt from the sale.
  await posDatabase.saleLines.where({ saleId }).delete();
  await button('Исправить').click();
  await expect.element(page.getByText('Не удалось открыть исправление продажи.')).toBeVisible();
  await expect.element(summary()).toBeVisible();
});

test('an expense is deleted from the list, and the focus goes on to the figures', async () => {
  await openShop('owner');
  await createExpense({ categoryId: null, categoryLabel: 'Чай', amount: 30, note: null });
  openPage('owner');
  await button('Удалить расход Чай').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Удалить' }).click();
  await expect.element(page.getByRole('region', { name: 'Расходы' })).not.toBeInTheDocument();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // The button that opened the sheet is gone along with its row, so the focus needs another place
  // to land.
  await expect.element(summary()).toHaveFocus();
  await expect.element(summary()).toHaveTextContent('Операций пока нет');
  expect(await loadLocalActiveExpenses()).toEqual([]);
});

test('profit is hidden until it is asked for, and the phone remembers the answer', async () => {
  await openShop('owner');
  await sell(1);
  openPage('owner');
  await expect.element(summary()).toHaveTextContent('••• ••• ••• сум');
  expect(summary().element().textContent).not.toContain('Себестоимость');
  await button('Показать прибыль').click();
  await expect.element(summary()).toHaveTextContent('Себестоимость учтена: 60 сум');
  expect(localStorage.getItem('quillet:today-profit-visible')).toBe('1');
  // Rendering afresh stands for coming back to the page. The button offers to hide at once, so the
  // choice must have been read from storage.
  view?.unmount();
  openPage('owner');
  await button('Скрыть прибыль').click();
  await expect.element(summary()).toHaveTextContent('••• ••• ••• сум');
  expect(localStorage.getItem('quillet:today-profit-visible')).toBeNull();
});

test('the sixth sale waits behind a button; look-alikes without a customer are pointed out', async () => {
  await openShop('demo');
  // Quantities 1 to 4 keep these sales apart, so the two anonymous ones of 5 pieces are the only
  // look-alikes. That makes six sales: five cards shown, and one counted on the button.
  for (const quantity of [1, 2, 3, 4]) await sell(quantity);
  for (const _ of [1, 2]) await sell(5, { customerId: null });
  openPage('demo');
  await expect.element(page.getByText(/^Есть 2 продажи без клиента с одинаковыми товарами/)).toBeVisible();
  const cards = sales().getByRole('article');
  await expect.poll(() => cards.elements().length).toBe(5);
  await button('Показать все продажи (1)').click();
  await expect.poll(() => cards.elements().length).toBe(6);
  expect(button(/^Показать все/).query()).toBeNull();
});

test('a seller sees what he sold, but neither expenses nor profit', async () => {
  await openShop('seller');
  await sell(1, { customerId: secondCustomerId });
  openPage('seller');
  await expect.element(summary()).toHaveTextContent('Оплата при продаже');
  // Reads the text once, without retrying, so it relies on the wait above for the figures to be
  // there.
  expect(summary().element().textContent).not.toMatch(/Погашение|Расходы|расходов|Прибыль/);
  await button('Как считается').click();
  // Compares the full list in order, so an owner's term slipping in among the seller's four fails
  // the test.
  await expect
    .poll(() =>
      page
        .getByRole('term')
        .elements()
        .map(({ textContent }) => textContent),
    )
    .toEqual(['Продано', 'Оплата при продаже', 'Новый долг', 'Выплаты по возвратам']);
});
