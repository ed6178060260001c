// The map of the warehouse, and the list by which goods are brought to the shop.
import type { Phone } from './phone';

/** A first level of the usual size, and on it one shelf for these goods. */
export async function putOnMap(
  phone: Phone,
  goods: string,
  shelf: { row: number; column: number },
): Promise<void> {
  await openMap(phone);
  await phone.tap('Создать первый уровень');
  await phone.tap('Создать уровень');
  await phone.tap('Товары без места на карте: {count}');
  await phone.tapOn(goods);
  await phone.front.getByRole('button', { name: cellName(phone, shelf) }).click();
  await phone.sees('{product} добавлен в ячейку.');
  await phone.putAway();
}

const cellName = (phone: Phone, { row, column }: { row: number; column: number }) =>
  new RegExp(`^${phone.pattern('Р{row} М{column}', { row, column })} `);

export async function findOnMap(phone: Phone, goods: string): Promise<string> {
  await openMap(phone);
  await phone.type('Найти товар', goods);
  const place = phone.front.getByRole('listitem').getByRole('button', { name: goods });
  const text = await place.innerText();
  await phone.putAway();
  return text;
}

async function openMap(phone: Phone): Promise<void> {
  await phone.open('Товары');
  await phone.tap('Склады');
  await phone.tapRow('Карта склада');
}

/** From wherever they lie, to the shop. */
export async function bringToShop(phone: Phone, goods: string, { packs }: { packs: number }): Promise<void> {
  await phone.open('Товары');
  await phone.tap('Перенос');
  await phone.tap('Новый список');
  await phone.tap('Добавить товар');
  await phone.tapOn(goods);
  await phone.type('Пачки для {product} {variant}', packs);
  await phone.tap('Добавить {product} {variant}');
  await phone.tap('К списку · {count}');
  await phone.tap('Перенести · {quantity}');
  await phone.sees('Перенос сохранён: {quantity}');
  await phone.putAway();
}
