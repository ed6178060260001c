import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { addDaysToDayKey, toDayKey } from '../../domain/format/days';
import { defaultMoneyConfig, setActiveMoneyConfig } from '../../domain/format/money';
import { generateUuid } from '../../domain/records/ids';
import { withCrossTabLock } from '../../platform/locks';
import { posDatabase } from '../../store/database';
import { loadLocalActiveExpenses } from '../../store/table-readers';
import { keepTypedOnDisk, whenTypedIsOnDisk } from '../../store/typed-on-disk';
import { writeTurnLockName } from '../../sync/queue/lock-names';
import { closeDevice, openDevice } from '../../sync/test-modes';
import { storeUiLocale } from '../../ui/locale-choice';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { returnToForm } from '../../ui/use-unsaved-form';
import { createExpense, createExpenseCategory, deactivateExpenseCategory } from './expense-mutators';
import { QuickExpensePanel } from './QuickExpensePanel';
import { returnedExpenseForm } from './use-expense-entry';

let view: RenderedView;
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const field = (name: string | RegExp) => page.getByRole('textbox', { name });
const amountField = () => field(/^Сумма расхода/);
const isSaved = () => expect.element(page.getByText(/^Расход .* сохранен/)).toBeVisible();
const savedExpenses = () => posDatabase.expenses.toArray();

function open() {
  view = renderInTest(<QuickExpensePanel />);
}

beforeEach(() => openDevice('demo'));
afterEach(() => {
  view.unmount();
  storeUiLocale('ru');
  setActiveMoneyConfig(null);
  closeDevice();
});

test('a new category is chosen at once, and its expense joins the list of the day', async () => {
  open();
  await button('Категории').click();
  await expect.element(page.getByText('Категорий пока нет')).toBeVisible();
  await button('Новая категория').click();
  await field('Название категории расходов').fill('Такси');
  await button('Добавить категорию').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await expect.element(button('Такси')).toHaveAttribute('aria-pressed', 'true');

  await button('+ Уточнить').click();
  await field('Уточнение расхода').fill('  до   рынка ');
  await amountField().fill('0025000');
  await button('Сохранить расход').click();
  await expect.element(page.getByText(/^Расход 25\s000 сум сохранен\.$/)).toBeVisible();
  await expect.element(page.getByRole('heading', { name: 'Расходы за сегодня' })).toBeVisible();
  await expect.element(page.getByText(/^до рынка · \d\d:\d\d$/)).toBeVisible();
  expect(await savedExpenses()).toMatchObject([
    { categoryLabel: 'Такси', amount: 25_000, note: 'до рынка', dayKey: toDayKey(Date.now()) },
  ]);
  await expect.element(amountField()).toHaveValue('');
  await expect.element(button('Такси')).toHaveAttribute('aria-pressed', 'false');

  await button('Удалить расход Такси').click();
  await button('Удалить').click();
  await expect.element(page.getByRole('heading', { name: 'Расходы за сегодня' })).not.toBeInTheDocument();
  expect(await loadLocalActiveExpenses()).toEqual([]);
});

test('what is typed survives a wrong tap on another operation, and goes once it is saved', async () => {
  const yesterday = addDaysToDayKey(toDayKey(Date.now()), -1);
  open();
  await field('Название расхода').fill('Обед');
  await amountField().fill('35000');
  await page.getByLabelText('Дата расхода').fill(yesterday);
  view.unmount();
  open();
  await button('Сохранить расход').click();
  await expect
    .poll(savedExpenses)
    .toMatchObject([{ categoryLabel: 'Обед', amount: 35_000, dayKey: yesterday }]);
  await isSaved();
  view.unmount();
  open();
  await expect.element(amountField()).toHaveValue('');
  await expect.element(page.getByLabelText('Дата расхода')).toHaveValue(toDayKey(Date.now()));
});

test('a panel that is left while it saves does not offer the same expense again', async () => {
  open();
  await field('Название расхода').fill('Обед');
  await amountField().fill('35000');
  (button('Сохранить расход').element() as HTMLButtonElement).click();
  view.unmount();
  await expect.poll(savedExpenses).toHaveLength(1);
  await expect.poll(() => Object.keys(localStorage).filter((key) => key.includes('expense'))).toEqual([]);
  open();
  await expect.element(amountField()).toHaveValue('');
});

test('what is tapped and typed during a save is the next expense, also when the save fails', async () => {
  await openDevice('owner');
  await createExpenseCategory('Такси');
  open();
  await button('Такси').click();
  await amountField().fill('30000');
  const refusing = await withCrossTabLock(writeTurnLockName, async () => {
    await button('Сохранить расход').click();
    await button('Такси').click();
    await amountField().fill('15000');
    return vi.spyOn(posDatabase, 'transaction').mockRejectedValue(new Error('disk'));
  });
  await expect.element(page.getByRole('alert').filter({ hasText: /./ })).toBeVisible();
  await expect.element(amountField()).toHaveValue('30000');
  refusing.mockRestore();

  await button('Сохранить расход').click();
  await isSaved();
  await expect.element(amountField()).toHaveValue('15000');
  view.unmount();
  open();
  await button('Сохранить расход').click();
  await isSaved();
  await expect.element(amountField()).toHaveValue('');
  expect((await loadLocalActiveExpenses()).map(({ amount }) => amount).sort()).toEqual([15_000, 30_000]);
});

test('a form that comes back in the morning because the battery died after its save books nothing twice', async () => {
  const type = async () => {
    await field('Название расхода').fill('Обед');
    await amountField().fill('35000');
  };
  const save = async () => {
    await button('Сохранить расход').click();
    await isSaved();
  };
  open();
  await type();
  // The browser writes the database at once, but this up to a minute later.
  const onDisk = Object.entries(localStorage);
  await save();
  view.unmount();
  for (const [key, text] of onDisk) localStorage.setItem(key, text);
  vi.setSystemTime(Date.now() + 86_400_000);
  open();
  await expect.element(amountField()).toHaveValue('35000');
  await save();
  expect(await savedExpenses()).toHaveLength(1);

  await type();
  await save();
  expect(await savedExpenses()).toHaveLength(2);
});

test('what a dead battery took comes into a form that is open already, and typing goes on from there', async () => {
  await keepTypedOnDisk();
  const onDisk = Object.entries(localStorage);
  open();
  await field('Название расхода').fill('Обед');
  await whenTypedIsOnDisk();
  view.unmount();
  localStorage.clear();
  for (const [key, text] of onDisk) localStorage.setItem(key, text);
  open();
  await expect.element(field('Название расхода')).toHaveValue('');
  await keepTypedOnDisk();
  await amountField().fill('35000');
  await expect.element(field('Название расхода')).toHaveValue('Обед');
});

test('a refused expense stands in the form again, and what was begun there meanwhile comes after it', async () => {
  const taxiId = await createExpenseCategory('Такси');
  const yesterday = addDaysToDayKey(toDayKey(Date.now()), -1);
  const refused = { categoryId: taxiId, categoryLabel: 'Такси', amount: 25_000, dayKey: yesterday };
  const gone = { categoryId: generateUuid(), categoryLabel: 'Чай', amount: 5_000, dayKey: yesterday };
  const ids = [
    await createExpense({ ...refused, note: 'до рынка' }),
    await createExpense({ ...gone, note: null }),
  ];
  const expenses = await posDatabase.expenses.bulkGet(ids);
  await posDatabase.expenses.clear();
  open();
  await field('Название расхода').fill('Обед');
  await amountField().fill('35000');
  for (const expense of expenses) if (expense) returnToForm(returnedExpenseForm(expense));

  for (const [amount, savedCount] of [
    ['5000', 1],
    ['25000', 2],
    ['35000', 3],
  ] as const) {
    await expect.element(amountField()).toHaveValue(amount);
    await button('Сохранить расход').dblClick();
    await expect.poll(savedExpenses).toHaveLength(savedCount);
  }
  await expect.element(amountField()).toHaveValue('');
  expect(await savedExpenses()).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ ...refused, note: 'до рынка' }),
      // Its category is no longer there.
      expect.objectContaining({ ...gone, categoryId: null }),
      expect.objectContaining({ categoryLabel: 'Обед', amount: 35_000 }),
    ]),
  );
});

test('an expense is told in the money of the business', async () => {
  setActiveMoneyConfig({ ...defaultMoneyConfig, currency: 'KGS', label: 'сом' });
  open();
  await field('Название расхода').fill('Чай');
  await amountField().fill('5000');
  await button('Сохранить расход').click();
  await expect.element(page.getByText(/^Расход 5\s000 сом сохранен\.$/)).toBeVisible();
  await expect
    .element(page.getByRole('region', { name: 'Расходы за сегодня' }))
    .toHaveTextContent(/5\s000 сом/);
});

test('chips are learnt from the last season, the list shows the chosen day however long ago', async () => {
  const today = toDayKey(Date.now());
  const longAgo = addDaysToDayKey(today, -200);
  const [rentId, teaId] = [await createExpenseCategory('Аренда'), await createExpenseCategory('Чай')];
  const rent = { categoryId: rentId, categoryLabel: 'Аренда' };
  const tea = { categoryId: teaId, categoryLabel: 'Чай' };
  await createExpense({ ...rent, amount: 900, dayKey: longAgo, note: 'за склад' });
  await createExpense({ ...rent, amount: 900, dayKey: longAgo, note: null });
  await createExpense({ ...tea, amount: 50, dayKey: addDaysToDayKey(today, -89), note: null });
  open();
  const chips = page.getByRole('button', { name: /^(Аренда|Чай)$/ });
  await expect.poll(() => chips.elements().map(({ textContent }) => textContent)).toEqual(['Чай', 'Аренда']);

  await page.getByLabelText('Дата расхода').fill(longAgo);
  await expect.element(page.getByRole('heading', { name: /^Расходы за \d/ })).toBeVisible();
  await expect.element(page.getByText(/^за склад · /)).toBeVisible();
});

test('a deletion that fails is told in its sheet, and the expense stays', async () => {
  await createExpense({ categoryId: null, categoryLabel: 'Чай', amount: 5_000, note: null });
  open();
  await button('Удалить расход Чай').click();
  const refusing = vi.spyOn(posDatabase, 'transaction').mockRejectedValue(new Error('disk'));
  await button('Удалить').click();
  await expect.element(page.getByRole('alert').filter({ hasText: 'Данные не изменены' })).toBeVisible();
  refusing.mockRestore();
  expect(await loadLocalActiveExpenses()).toHaveLength(1);

  await button('Удалить').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  expect(await loadLocalActiveExpenses()).toEqual([]);
});

test('a sum that is no whole number above zero is refused and stays in its field', async () => {
  open();
  await field('Название расхода').fill('Чай');
  await expect.element(button('Сохранить расход')).toBeDisabled();
  for (const [typed, refusal] of [
    ['0', 'Сумма расхода должна быть больше нуля.'],
    ['4780000000005000', 'Сумма расхода слишком большая. Проверьте, нет ли лишних цифр.'],
    ['25 000', 'Укажите сумму расхода цифрами.'],
    ['-5', 'Укажите сумму расхода цифрами.'],
    ['  ', 'Укажите сумму расхода цифрами.'],
  ] as const) {
    await amountField().fill(typed);
    await expect.element(page.getByRole('alert').filter({ hasText: /./ })).not.toBeInTheDocument();
    await button('Сохранить расход').click();
    await expect.element(page.getByText(refusal)).toBeVisible();
    await expect.element(amountField()).toHaveValue(typed);
  }
  expect(await savedExpenses()).toEqual([]);
});

test('an expense goes to the earlier day that is chosen, never to a future one', async () => {
  const today = toDayKey(Date.now());
  const dayField = page.getByLabelText('Дата расхода');
  open();
  await field('Название расхода').fill('Чай');
  await amountField().fill('5000');
  await dayField.fill(addDaysToDayKey(today, 1));
  await expect.element(page.getByText('Будущие даты недоступны.')).toBeVisible();
  await expect.element(button('Сохранить расход')).toBeDisabled();

  const yesterday = addDaysToDayKey(today, -1);
  await dayField.fill(yesterday);
  await dayField.fill('');
  await expect.element(dayField).toHaveValue(yesterday);
  await expect.element(page.getByText(/^Расход будет записан на \d/)).toBeVisible();
  await button('Сохранить расход').click();
  await expect.element(page.getByRole('heading', { name: /^Расходы за \d/ })).toBeVisible();
  await expect.element(page.getByText(/^Расход будет записан на \d/)).toBeVisible();
  expect(await savedExpenses()).toMatchObject([{ dayKey: yesterday }]);

  vi.setSystemTime(Date.now() + 86_400_000);
  window.dispatchEvent(new Event('focus'));
  await expect.element(dayField).toHaveValue(addDaysToDayKey(today, 1));
});

test('a name is taken while its category is active, whatever its spelling', async () => {
  await createExpenseCategory('Аренда Doʻkon');
  const rentId = await createExpenseCategory('Аренда');
  const rent = await posDatabase.expenseCategories.get(rentId);
  open();
  await button('Все 2').click();
  await button('Управлять категорией Аренда').click();
  await field('Название категории расходов').fill(" аренда   DO'KON ");
  await button('Сохранить название').click();
  await expect.element(page.getByText('Такая категория уже есть.')).toBeVisible();
  await field('Название категории расходов').fill('АРЕНДА');
  await button('Сохранить название').click();
  await expect.element(page.getByText('Категория расходов обновлена.')).toBeVisible();
  expect(await posDatabase.expenseCategories.get(rentId)).toEqual({
    ...rent,
    label: 'АРЕНДА',
    updatedAt: expect.any(Number),
  });
});

test('a category deleted elsewhere closes its sheet and takes no part in the next expense', async () => {
  const id = await createExpenseCategory('Такси');
  await createExpense({ categoryId: id, categoryLabel: 'Такси', amount: 1, note: 'до рынка' });
  open();
  await button('Такси').click();
  await button('до рынка').click();
  await button('Все 1').click();
  await button('Управлять категорией Такси').click();
  await expect.element(button('Сохранить название')).toBeVisible();

  const stored = await posDatabase.expenseCategories.get(id);
  await deactivateExpenseCategory(stored!);
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await field('Название расхода').fill('Чай');
  await amountField().fill('5000');
  await button('Сохранить расход').click();
  await expect.element(page.getByText(/^Расход 5\s000 сум сохранен\.$/)).toBeVisible();
  expect((await savedExpenses()).find(({ amount }) => amount === 5_000)).toMatchObject({
    categoryId: null,
    categoryLabel: 'Чай',
    note: null,
  });
});

test.each([
  ['ru', 'Название расхода', /^Сумма/, 'Сохранить расход', 'Только владелец может записывать расходы.'],
  ['uz-Latn', 'Xarajat nomi', /^Xarajat summasi/, 'Xarajatni saqlash', 'Xarajatni saqlab boʻlmadi.'],
] as const)(
  'a save that fails says why in %s and keeps the input',
  async (locale, name, amount, save, text) => {
    await openDevice('seller');
    storeUiLocale(locale);
    open();
    await field(name).fill('Choy');
    await field(amount).fill('5000');
    await button(save).click();
    await expect.element(page.getByRole('alert').filter({ hasText: text })).toBeVisible();
    await expect.element(field(name)).toHaveValue('Choy');
  },
);
