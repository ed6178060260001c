// Ordering, loading and receiving goods, and what their supplier is owed.
import type { Phone } from './phone';

interface Order {
  goods: string;
  pieces: number;
  packSize: number;
  /** For a piece, in the supplier's money. */
  price: number;
}

/** From the supplier with whom the form opens. */
export async function orderGoods(phone: Phone, { goods, pieces, packSize, price }: Order): Promise<void> {
  await openPurchases(phone);
  await phone.tap('Создать новый закуп');
  await phone.type('Название *', goods);
  await phone.type('Штук в пачке *', packSize);
  await phone.type('Заказано, шт. *', pieces);
  await phone.type('Цена ({currency})', price);
  await phone.tap('Сохранить');
  await phone.sheetsGone();
}

export async function loadCargo(phone: Phone, { goods, usd }: { goods: string; usd: number }): Promise<void> {
  await openPurchases(phone);
  await phone.tap('Создать карго');
  await phone.tap('Добавить товар');
  await phone.tapOn(goods);
  await phone.tapRow('Параметры карго');
  await phone.type('Стоимость карго (USD)', usd);
  await phone.tap('Сохранить');
  await phone.sheetsGone();
}

interface Arrival {
  place: string;
  /** What the way has cost. */
  usdPerPiece: number;
  wholesale: number;
  retail: number;
}

/** All that is in the only cargo. */
export async function receiveCargo(phone: Phone, arrival: Arrival): Promise<void> {
  await openPurchases(phone);
  await phone.tapRow('Карго');
  await phone.tap('Принять');
  await phone.tapRow('Расчёт себестоимости');
  await phone.type('Карго USD/шт.', arrival.usdPerPiece);
  await phone.type('Цена опт ({currency})', arrival.wholesale);
  await phone.type('Цена розница ({currency})', arrival.retail);
  await phone.field('Куда принять').selectOption(arrival.place);
  await phone.tap('Принять');
  await phone.sheetsGone();
}

export async function openSuppliers(phone: Phone): Promise<void> {
  await openPurchases(phone);
  await phone.tapRow('Поставщики');
}

/** The first of them. */
export async function paySupplier(phone: Phone, amount: number): Promise<void> {
  await openSuppliers(phone);
  await phone.tap('Оплата');
  await phone.type('Сумма ({currency})', amount);
  await phone.tap('Записать');
  await phone.sheetsGone();
}

async function openPurchases(phone: Phone): Promise<void> {
  await phone.open('Товары');
  // In Uzbek a tab has the same name: it may still stand there when he comes from the purchases themselves.
  await phone.front.getByRole('link', { name: phone.words('Закупки') }).click();
}
