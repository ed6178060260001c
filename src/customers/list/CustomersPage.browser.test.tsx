import { createMemoryRouter, Link, RouterProvider, useLocation } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { closeShop, fillDraft, openShop, secondCustomerId } from '../../accounting/accounting-fixtures';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import { type SyncContextValue, syncContext } from '../../session/SyncProvider';
import { posDatabase } from '../../store/database';
import { testSession } from '../../store/test-device';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { isReturnedForm, returnToForm } from '../../ui/use-unsaved-form';
import { buildCustomerRecord } from '../editing/create-customer';
import { newCustomerFormName, returnedCustomerForm } from '../editing/new-customer-form';
import { CustomersPage } from './CustomersPage';

let view: RenderedView;

function CustomerStandIn() {
  const { pathname, state } = useLocation();
  return (
    <Link to="/customers" state={state}>
      {`Назад из ${pathname}`}
    </Link>
  );
}

function openList(role: 'owner' | 'seller' = 'owner') {
  const router = createMemoryRouter(
    [
      { path: 'customers', Component: CustomersPage },
      { path: 'customers/:customerId', Component: CustomerStandIn },
    ],
    { initialEntries: ['/customers'] },
  );
  const isRemote = role === 'seller';
  const sync = {
    remoteEnabled: isRemote,
    session: isRemote ? testSession({ role }) : null,
  } as SyncContextValue;
  view = renderInTest(
    <syncContext.Provider value={sync}>
      <RouterProvider router={router} />
    </syncContext.Provider>,
  );
}

const card = (name: string) => page.getByRole('link', { name: new RegExp(`^Открыть клиента: ${name}`) });
const search = () => page.getByRole('searchbox', { name: 'Поиск клиентов' });
const choices = (label: string) =>
  [...(page.getByLabelText(label).element() as HTMLSelectElement).options].map(({ text }) => text);

afterEach(() => {
  view.unmount();
  closeShop();
});

test('a customer is found with his debt, and the list waits as it was left', async () => {
  await openShop('demo');
  const draftId = await fillDraft({ customerId: secondCustomerId, quantity: 4 });
  await finalizeSale({ draftId, paymentAmountNow: 0, paymentMethod: null });
  openList();
  await expect.element(page.getByText('Всего клиентов: 2')).toBeVisible();
  await page.getByLabelText('Фильтр:').selectOptions('Есть долг');
  await search().fill('клиент');
  await expect.element(page.getByText('Показано 1 из 2')).toBeVisible();
  await expect.element(card('Клиент 2, Долг 400')).toBeVisible();
  await card('Клиент 2').click();
  await page.getByText(/^Назад из/).click();
  await expect.element(page.getByText('Показано 1 из 2')).toBeVisible();
  await expect.element(search()).toHaveValue('клиент');

  await search().fill('нет такого');
  const reason = 'По запросу «нет такого» с фильтром «Есть долг» клиентов не найдено.';
  await expect.element(page.getByText(reason)).toBeVisible();
  await page.getByRole('button', { name: 'Сбросить поиск и фильтр' }).click();
  await expect.element(page.getByText('Всего клиентов: 2')).toBeVisible();
});

test('whoever taps the name opens the customer, though the phone below it can be tapped too', async () => {
  await openShop('demo');
  await posDatabase.customers.update(secondCustomerId, { phone: '+998 90 123 45 67' });
  openList();
  const phone = page.getByRole('link', { name: /^Позвонить/ });
  await expect.element(phone).toBeVisible();
  const name = page.getByText('Клиент 2').element().getBoundingClientRect();
  const tapped = document.elementFromPoint(name.left + 10, name.bottom - 1);
  expect(tapped?.closest('a')?.getAttribute('href')).toBe(`/customers/${secondCustomerId}`);
});

test('two quick taps enter one customer, after a word about his namesake', async () => {
  await openShop('demo');
  openList();
  await expect.element(page.getByText('Всего клиентов: 2')).toBeVisible();
  await page.getByRole('button', { name: 'Добавить клиента' }).click();
  await page.getByLabelText('Имя').fill('клиент 1');
  await expect.element(page.getByText('Похожий клиент уже есть')).toBeVisible();
  await page.getByRole('button', { name: 'Добавить как нового' }).dblClick();
  await expect.element(page.getByText(/^Назад из \/customers\/.+/)).toBeVisible();
  expect(await posDatabase.customers.count()).toBe(3);
});

test('a new customer who was refused is saved again as the one who has bought meanwhile', async () => {
  await openShop('demo');
  const typed = buildCustomerRecord({ input: { name: 'Азиз ака', phone: '90 123' }, now: 1 });
  returnToForm(returnedCustomerForm(typed));
  openList();
  await page.getByRole('button', { name: 'Добавить клиента' }).click();
  await expect.element(page.getByLabelText('Телефон')).toHaveValue('90 123');
  await page.getByLabelText('Имя').fill('Азиз');
  await page.getByRole('button', { name: 'Сохранить' }).click();
  await expect.element(page.getByText(`Назад из /customers/${typed.id}`)).toBeVisible();
  expect(await posDatabase.customers.get(typed.id)).toMatchObject({ name: 'Азиз', phone: '90 123' });
  expect(isReturnedForm(newCustomerFormName)).toBe(false);
});

test('a seller is offered no figures of the whole business', async () => {
  await openShop('seller');
  openList('seller');
  await expect.element(page.getByText('Всего клиентов: 2')).toBeVisible();
  expect(choices('Сорт:')).toEqual(['По имени', 'С большим долгом']);
  expect(choices('Фильтр:')).toEqual(['Все клиенты', 'Есть долг', 'Без телефона', 'Без долга']);
});
