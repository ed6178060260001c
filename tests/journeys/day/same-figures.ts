// Every screen that shows a figure shows the same one.
import { isDeepStrictEqual } from 'node:util';
import type { Locator } from 'playwright';
import { expect } from 'vitest';
import type { Goods, Notebook } from './notebook';
import type { Phone } from './phone';
import { openSuppliers } from './purchases';

/** What each phone was last found to agree with. */
const agreed = new WeakMap<Phone, Notebook>();

/** Opens every screen that shows what has changed since the phone was last looked through. */
export async function lookThrough(phone: Phone, notebook: Notebook): Promise<void> {
  // A phone not looked through yet has nothing in the map, so changedIn compares with an empty
  // record and every figure counts as changed, even a zero.
  const before = agreed.get(phone);
  const goods = changedIn(notebook.goods, before?.goods);
  const customers = changedIn(notebook.customers, before?.customers);
  const suppliers = changedIn(notebook.suppliers, before?.suppliers);
  const day = changedIn(notebook.day, before?.day);

  if (day.length > 0) await lookAtToday(phone, notebook.day);
  // The reports are made up of the day, the stock and the balances, so a change in one of the
  // three reopens them. A change in suppliers alone does not.
  if (phone.isOwner && [...day, ...goods, ...customers].length > 0) await lookAtReports(phone, notebook);
  if (goods.length > 0) await lookAtGoods(phone, goods);
  if (customers.length > 0) await lookAtCustomers(phone, customers);
  if (phone.isOwner && suppliers.length > 0) await lookAtSuppliers(phone, notebook.suppliers, suppliers);
  // A copy is kept because callers go on changing the same notebook: with the object itself here,
  // nothing would ever look changed again. It is kept last, so a look that fails does not count as
  // agreed.
  agreed.set(phone, structuredClone(notebook));
}

/**
 * Figures may be objects, as those of goods are, so they are compared by content. A name missing
 * from the earlier record counts as changed; one missing from the present record goes unnoticed.
 */
function changedIn<Figure>(
  now: Record<string, Figure>,
  before: Record<string, Figure> = {},
): [name: string, figure: Figure][] {
  return Object.entries(now).filter(([name, figure]) => !isDeepStrictEqual(figure, before[name]));
}

/**
 * One capturing group: either kind of minus, digits with spaces between the thousands, and a
 * decimal part after a comma.
 */
const digits = '([−-]?\\d[\\d\\s]*(?:,\\d+)?)';

/** The figure in the text's place for one, or else the next one after it. Nothing is said of what is zero. */
function figureIn(screen: string, phone: Phone, text: string): number {
  const pattern = phone.pattern(text);
  // Each open place in the pattern becomes a group for a number. Without such a place the group
  // comes after the text, and the gap before it is lazy, so that a minus stays with its number.
  const source = pattern.includes('.*') ? pattern.replaceAll('.*', digits) : `${pattern}\\D*?${digits}`;
  // No match leaves the list empty, and the figure becomes 0. Several translations or several
  // places give several groups, some of them unset: the last one set wins, which for '{range}:
  // {amount}' is the amount.
  const [, ...found] = new RegExp(source).exec(screen) ?? [];
  const figure = found.findLast((group) => group !== undefined) ?? '0';
  // So «−1 250,5» becomes -1250.5.
  return Number(figure.replace(/\s/g, '').replace('−', '-').replace(',', '.'));
}

/** What has just happened may take a moment to get to the screen. */
async function shows(phone: Phone, place: Locator, figures: Record<string, number>): Promise<void> {
  // Marks in square brackets, such as a heading's level, go first, or their digits could be read
  // as figures. Runs of white space shrink to one space, so a label and its number may stand on
  // different lines.
  const read = async () => {
    const screen = (await place.ariaSnapshot()).replace(/\[.*?\]/g, '').replace(/\s+/g, ' ');
    return Object.fromEntries(Object.keys(figures).map((text) => [text, figureIn(screen, phone, text)]));
  };
  // Reads again until all the figures agree at once, or fails when the time is up.
  await expect.poll(read).toEqual(figures);
}

const region = (phone: Phone, name: string) => phone.page.getByRole('region', { name: phone.words(name) });

async function lookAtToday(phone: Phone, day: Notebook['day']): Promise<void> {
  await phone.open('Сегодня');
  // The seller is asked about the first four figures only: for him the spread value is false and
  // adds no keys.
  await shows(phone, region(phone, 'Сегодня'), {
    Продано: day.sold - day.takenBack,
    'Оплата при продаже': day.paidAtOnce,
    'Новый долг': day.newDebt,
    'Выдано из авансов': day.advancesPaidOut,
    ...(phone.isOwner && {
      'Погашение долга': day.debtPaid,
      Расходы: day.spent,
      'Деньги после расходов': takenIn(day) - day.spent,
      Прибыль: profitOf(day),
    }),
  });
}

/**
 * Money that changed hands over goods and balances: 500 paid at once, 200 of old debt and 100 paid
 * out make 600. New debt is not in it, nor is spending, which the caller takes off where a screen
 * does.
 */
const takenIn = (day: Notebook['day']) => day.paidAtOnce + day.debtPaid - day.advancesPaidOut;
/**
 * Sales on debt count in full here, and payments do not matter. The cost has to be net of goods
 * taken back, as dayOf counts it.
 */
const profitOf = (day: Notebook['day']) => day.sold - day.takenBack - day.costOfSold - day.spent;
const sum = (amounts: readonly number[]) => amounts.reduce((total, amount) => total + amount, 0);

async function lookAtReports(phone: Phone, { day, goods, customers }: Notebook): Promise<void> {
  await phone.tapRow('Отчёты');
  await phone.choose('Сводка');
  await shows(phone, region(phone, 'Получено денег'), { 'Получено денег': takenIn(day) });
  // Sales stand here before returns, while the day's own screen shows them after.
  await shows(phone, region(phone, 'Итоги периода'), {
    Продажи: day.sold,
    Прибыль: profitOf(day),
    Расходы: day.spent,
    'Новый долг': day.newDebt,
  });
  await shows(phone, region(phone, 'Показатели периода'), {
    'Себестоимость продаж': day.costOfSold,
    Возвраты: day.takenBack,
  });
  // An advance does not make the others' debt smaller: balances of 300 and -100 give 300, not 200.
  await shows(phone, region(phone, 'Сейчас'), {
    'Долг клиентов': sum(Object.values(customers).filter((balance) => balance > 0)),
    'Себестоимость остатков': sum(
      Object.values(goods).map(({ shop, warehouse, cost }) => (shop + warehouse) * cost),
    ),
  });
}

/** This month beside the one before it. */
export async function compareMonths(phone: Phone, { day }: Notebook, lastMonth: number): Promise<void> {
  await phone.tapRow('Отчёты');
  await phone.choose('Сводка');
  await phone.tap('Месяц');
  // One day's takings stand for the whole month, which holds only while nothing else was taken in
  // this month.
  await shows(phone, region(phone, 'Получено денег'), {
    'Получено денег': takenIn(day),
    '{range}: {amount}': lastMonth,
  });
}

async function lookAtGoods(phone: Phone, goods: readonly [string, Goods][]): Promise<void> {
  await phone.open('Товары');
  for (const [name, { shop, warehouse }] of goods) {
    await phone.type('Поиск товаров', name);
    const card = phone.page.getByRole('listitem').filter({ hasText: name });
    // With 24 in the shop and 12 in the warehouse the card must say 36 and 12, and the page behind
    // it 24 and 12.
    await shows(phone, card, { 'Общий остаток {count}': shop + warehouse, Склады: warehouse });
    await phone.tapOn(name);
    await shows(phone, region(phone, 'Остатки по локациям'), { Магазины: shop, Склады: warehouse });
    // The next turn types into the search of the list, so the list has to be back by then.
    await phone.tap('Назад к товарам');
  }
  await phone.open('Операции');
  await phone.tap('Добавить товар');
  for (const [name, { shop, warehouse }] of goods) {
    await phone.type('Поиск товаров', name);
    const offer = phone.front.getByRole('article').filter({ hasText: name });
    await shows(phone, offer, { 'В магазине {count} шт': shop, 'На складе {count} шт': warehouse });
  }
  await phone.putAway();
}

async function lookAtCustomers(phone: Phone, customers: readonly [string, number][]): Promise<void> {
  // One signed balance gives both labels: -195 000 means a debt of 0 and a credit of 195 000. A
  // label that is absent reads as 0, so the wrong one on the screen fails.
  const balance = (owed: number) => ({
    'Долг {amount}': Math.max(owed, 0),
    'Кредит {amount}': Math.max(-owed, 0),
  });
  await phone.open('Клиенты');
  for (const [name, owed] of customers) {
    await shows(phone, phone.page.getByRole('listitem').filter({ hasText: name }), balance(owed));
    await phone.tapOn(name);
    await shows(phone, phone.page.getByRole('main').getByRole('status').first(), balance(owed));
    await phone.tap('Назад к клиентам');
  }
  await phone.open('Операции');
  await phone.tap('Выбрать клиента');
  for (const [name, owed] of customers) {
    await shows(phone, phone.front.getByRole('listitem').filter({ hasText: name }), balance(owed));
  }
  await phone.putAway();
}

async function lookAtSuppliers(
  phone: Phone,
  suppliers: Notebook['suppliers'],
  changed: readonly [string, number][],
): Promise<void> {
  for (const [name, owed] of changed) {
    // The link on the card leads away from the list, so each turn opens the list anew.
    await openSuppliers(phone);
    const card = phone.page.getByRole('article').filter({ hasText: name });
    await shows(phone, card, { 'Мы должны': owed });
    await card.getByRole('link').click();
    await shows(phone, phone.page.getByRole('main'), { 'Мы должны поставщику': owed });
  }
  // Only one of them is owed anything, so his money is all there is to add up.
  const total = sum(Object.values(suppliers));
  await openSuppliers(phone);
  await shows(phone, phone.page.getByRole('main'), { 'Всего должны': total });
  await phone.tap('Открыть отчёт по закупам');
  await shows(phone, phone.page.getByRole('main'), { 'Мы должны': total });
  await phone.tap('Закрыть отчёт');
}
