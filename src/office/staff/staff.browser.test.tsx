import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { StaffUser } from '../../domain/records/staff';
import { SessionInTest } from '../../session/session-in-test';
import { signInOnDevice, testId, testNow, testStoreId } from '../../store/test-device';
import { answerRequests, type SentRequest } from '../../sync/test-network';
import { storeUiLocale } from '../../ui/locale-choice';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { StaffAdministrationSection } from './StaffAdministrationSection';

const person = (number: number, fields: Partial<StaffUser> = {}): StaffUser => ({
  membershipId: testId(number),
  userId: testId(number + 100),
  username: `user${number}`,
  displayName: `Продавец ${number}`,
  email: `user${number}@example.com`,
  role: 'seller',
  isActive: true,
  activeStoreAssignment: { id: testId(number + 200), storeId: testStoreId, updatedAt: 1 },
  createdAt: testNow,
  updatedAt: testNow,
  ...fields,
});

const store = {
  id: testStoreId,
  name: 'Бозор',
  color: null,
  status: 'active',
  primaryStockLocationId: testId(6),
  activeSellerCount: 1,
  createdAt: 1,
  updatedAt: 1,
};

let users: StaffUser[];
let view: RenderedView | undefined;

const directory = () => Response.json({ users, stores: [store], auditEvents: [] });

beforeEach(async () => {
  await signInOnDevice();
  users = [person(2), person(10), person(1, { role: 'owner', displayName: 'Управляющий' })];
});
afterEach(() => {
  view?.unmount();
  storeUiLocale('ru');
  vi.restoreAllMocks();
});

function showStaff() {
  view = renderInTest(
    <SessionInTest>
      <StaffAdministrationSection />
    </SessionInTest>,
  );
}

async function openStaff(answer: (request: SentRequest) => Response | Promise<Response>) {
  const sent = answerRequests((request) => (request.method === 'GET' ? directory() : answer(request)));
  showStaff();
  await expect.element(page.getByRole('button', { name: /Управляющий/ })).toBeVisible();
  return sent;
}

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });

async function typeSeller() {
  await button('Добавить').click();
  await page.getByLabelText('Имя сотрудника').fill(' Малика ');
  await page.getByLabelText('Email продавца').fill('Malika@example.com');
  await page.getByLabelText('Пароль', { exact: true }).fill('12345678');
}

test('the owner stands first, the sellers by name, numbers by their value', async () => {
  await openStaff(directory);
  const names = page
    .getByRole('list', { name: 'Сотрудники бизнеса' })
    .getByRole('button')
    .all()
    .map((row) => row.element().textContent?.slice(1, 13));
  expect(names).toEqual(['Управляющийu', expect.stringMatching(/^Продавец 2/), 'Продавец 10u']);
  await expect.element(page.getByText('Текущий бизнес · 2 активных продавца')).toBeVisible();
});

test('a seller who was created although the answer got lost is shown with his password', async () => {
  const sent = await openStaff(({ body }) => {
    users = [...users, person(3, { ...(body as Partial<StaffUser>), email: 'malika@example.com' })];
    throw new TypeError('Failed to fetch');
  });
  await typeSeller();
  await button('Добавить продавца').click();
  await expect.element(page.getByText('Продавец Малика создан')).toBeVisible();
  await expect.element(page.getByText('12345678')).toBeVisible();
  expect(sent.filter(({ method }) => method === 'POST')).toHaveLength(1);
  await button('Готово').click();
  await expect.element(button(/Малика/)).toBeVisible();
});

test('a seller whose creation the browser sent twice is not refused because of himself', async () => {
  await openStaff(({ body }) => {
    users = [...users, person(3, { ...(body as Partial<StaffUser>) })];
    return Response.json({ message: 'Этот email уже занят.' }, { status: 409 });
  });
  await typeSeller();
  await button('Добавить продавца').click();
  await expect.element(page.getByText('Продавец Малика создан')).toBeVisible();
});

test('when the list can’t be read either, the next press looks there before it creates anybody', async () => {
  let isOffline = false;
  const sent = answerRequests(({ method, body }) => {
    if (method === 'POST') {
      users = [...users, person(3, { ...(body as Partial<StaffUser>) })];
      isOffline = true;
    }
    if (isOffline) throw new TypeError('Failed to fetch');
    return directory();
  });
  showStaff();
  await expect.element(page.getByRole('button', { name: /Управляющий/ })).toBeVisible();
  await typeSeller();
  await button('Добавить продавца').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Возможно, это уже сделано');
  isOffline = false;
  await button('Добавить продавца').click();
  await expect.element(page.getByText('Продавец Малика создан')).toBeVisible();
  expect(sent.filter(({ method }) => method === 'POST')).toHaveLength(1);
});

test('a password that the server never took is not shown for a seller who was there before', async () => {
  let isOffline = false;
  answerRequests(({ method, body }) => {
    if (isOffline) throw new TypeError('Failed to fetch');
    if (method !== 'POST') return directory();
    if (users.some(({ displayName }) => displayName === 'Малика')) {
      return Response.json({ message: 'Этот email уже занят.' }, { status: 409 });
    }
    users = [...users, person(3, { ...(body as Partial<StaffUser>) })];
    isOffline = true;
    throw new TypeError('Failed to fetch');
  });
  showStaff();
  await expect.element(page.getByRole('button', { name: /Управляющий/ })).toBeVisible();
  await typeSeller();
  await button('Добавить продавца').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Возможно, это уже сделано');
  await userEvent.keyboard('{Escape}');
  isOffline = false;
  await typeSeller();
  await page.getByLabelText('Пароль', { exact: true }).fill('другой пароль');
  await button('Добавить продавца').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Этот email уже занят.');
  await userEvent.keyboard('{Escape}');
  await expect.element(button(/Малика/)).toBeVisible();
});

test('without a connection the form says so, and finds the stores when it opens again', async () => {
  let isOffline = true;
  answerRequests(() => {
    if (isOffline) throw new TypeError('Failed to fetch');
    return directory();
  });
  showStaff();
  await button('Добавить').click();
  const sheet = page.getByRole('dialog');
  await expect.element(sheet.getByText('Не удалось загрузить сотрудников бизнеса.')).toBeVisible();
  expect(sheet.getByText('Сначала настройте активный магазин.').elements()).toHaveLength(0);
  isOffline = false;
  await userEvent.keyboard('{Escape}');
  await button('Добавить').click();
  await expect.element(sheet.getByLabelText('Магазин продавца')).toHaveTextContent('Бозор');
});

test('an address that somebody else has is refused in the words of the server', async () => {
  await openStaff(() => Response.json({ message: 'Этот email уже занят.' }, { status: 409 }));
  users = [...users, person(3, { email: 'malika@example.com' })];
  await typeSeller();
  await button('Добавить продавца').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Этот email уже занят.');
  await expect.element(page.getByLabelText('Имя сотрудника')).toHaveValue(' Малика ');
});

test('in Uzbek too it is said that somebody else has the address', async () => {
  storeUiLocale('uz-Latn');
  await openStaff(() => Response.json({ message: 'Этот email уже занят.' }, { status: 409 }));
  await button('Qoʻshish').click();
  await page.getByLabelText('Xodim ismi').fill('Malika');
  await page.getByLabelText('Sotuvchi emaili').fill('user2@example.com');
  await page.getByLabelText('Parol', { exact: true }).fill('12345678');
  await button('Sotuvchi qoʻshish').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Bu email band. Boshqasini kiriting.');
});

test('a new password stays until the owner is done with it', async () => {
  const sent = await openStaff(() => new Response(null, { status: 204 }));
  await button(/Продавец 2/).click();
  await button(/Сбросить пароль/).click();
  const password = page.getByLabelText('Новый временный пароль');
  await expect.element(password).toHaveValue(expect.stringMatching(/^Seller-[0-9a-f]{12}$/));
  const typed = (password.element() as HTMLInputElement).value;
  await button('Сохранить новый пароль').click();
  await expect.element(page.getByText(typed)).toBeVisible();
  expect(sent.find(({ method }) => method === 'POST')?.body).toEqual({ password: typed });
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByText(typed)).toBeVisible();
  await button('Готово').click();
  await expect.element(button(/Отключить доступ/)).toBeVisible();
});

test('a space that the keyboard has added to a password is named, and kept', async () => {
  const sent = await openStaff(() => new Response(null, { status: 204 }));
  await button(/Продавец 2/).click();
  await button(/Сбросить пароль/).click();
  await page.getByLabelText('Новый временный пароль').fill('malika26 ');
  const note = page.getByText('Пробел в конце');
  await expect.element(note).toBeVisible();
  await button('Сохранить новый пароль').click();
  await expect.element(page.getByText('Новый пароль сохранён')).toBeVisible();
  await expect.element(note).toBeVisible();
  expect(sent.find(({ method }) => method === 'POST')?.body).toEqual({ password: 'malika26 ' });
  // Copied by hand, it is taken as it is drawn.
  getSelection()?.selectAllChildren(page.getByText('malika26').element());
  expect(String(getSelection())).toBe('malika26 ');
});

test('a slow older answer does not bring back the old list', async () => {
  const waiting: (() => void)[] = [];
  answerRequests(async () => {
    const answer = directory();
    await new Promise<void>((resolve) => waiting.push(resolve));
    return answer;
  });
  showStaff();
  await expect.poll(() => waiting.length).toBe(1);
  waiting[0]?.();
  await expect.element(button(/Продавец 2/)).toBeVisible();
  await button('Обновить список').click();
  await expect.poll(() => waiting.length).toBe(2);
  users = [];
  await button(/Продавец 2/).click();
  await button(/Отключить доступ/).click();
  await expect.poll(() => waiting.length).toBe(3);
  waiting[2]?.();
  await expect.poll(() => waiting.length).toBe(4);
  waiting[3]?.();
  await expect.element(page.getByText(/Пока есть только владелец/)).toBeVisible();
  waiting[1]?.();
  await new Promise((resolve) => setTimeout(resolve, 100));
  await expect.element(page.getByText(/Пока есть только владелец/)).toBeVisible();
});
