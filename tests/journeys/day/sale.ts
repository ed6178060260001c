// Selling, by hand and by voice, and taking goods back.
import { heardPhrase } from '../../speech/tiny-model';
import type { Phone } from './phone';

export async function pick(phone: Phone, goods: string): Promise<void> {
  await phone.open('Операции');
  await phone.tap('Добавить товар');
  await phone.tapOn(goods);
  await phone.sheetsGone();
}

/** Whatever is said, the phone understands the same. */
export async function say(phone: Phone): Promise<void> {
  await phone.open('Операции');
  await phone.tap('Открыть голосовой ввод товара');
  // Speech is Russian, so an Uzbek phone does not listen before it is told to.
  if (phone.locale !== 'ru') await phone.tap('Запустить голосовой ввод');
  // The recogniser is fetched first.
  await phone.front.getByText(phone.words('Слушаю')).waitFor();
  while (!(await isHeard(phone))) {
    await phone.tap('Остановить голосовой ввод');
    await phone.tap('Запустить голосовой ввод');
  }
  await phone.sees('Добавлено в черновик');
  await phone.putAway();
}

const isHeard = (phone: Phone) =>
  phone.front
    .getByText(heardPhrase)
    .waitFor()
    .then(
      () => true,
      () => false,
    );

async function chooseCustomer(phone: Phone, name: string): Promise<void> {
  await phone.tap('Выбрать клиента');
  await phone.tapOn(name);
  await phone.sheetsGone();
}

export async function sellOnDebt(phone: Phone, customer: string): Promise<void> {
  await chooseCustomer(phone, customer);
  await phone.tap('Оформить продажу');
  await phone.choose('Оставить в долг');
  await phone.tap('В долг');
  await cartIsEmpty(phone);
}

export async function sellForCash(phone: Phone): Promise<void> {
  await phone.tap('Оформить продажу');
  await phone.tap('Оплатить');
  await cartIsEmpty(phone);
}

export async function sellRetail(phone: Phone, goods: string): Promise<void> {
  await phone.open('Операции');
  await phone.choose('Розница');
  await pick(phone, goods);
  await sellForCash(phone);
}

/** The customer is given no money: it stays with the shop as his advance. */
export async function takeBack(phone: Phone, goods: string, customer: string): Promise<void> {
  await phone.open('Операции');
  await phone.choose('Возврат');
  await pick(phone, goods);
  await chooseCustomer(phone, customer);
  await phone.tap('Оформить возврат');
  await phone.choose('Оформить возврат без выдачи денег: сумма останется авансом клиента');
  await phone.tap('Оставить авансом');
  await cartIsEmpty(phone);
}

/** One piece less than was sold. */
export async function correctSale(phone: Phone, customer: string): Promise<void> {
  await phone.open('Сегодня');
  await phone.tapOn(customer);
  await phone.tap('Исправить');
  await phone.sees('Исправление оформленной продажи');
  await phone.tap('Уменьшить количество товара {item}');
  await phone.tap('Проверить исправление');
  await phone.tap('Сохранить исправление');
  await cartIsEmpty(phone);
}

async function cartIsEmpty(phone: Phone): Promise<void> {
  await phone.sheetsGone();
  await phone.sees('Нет товаров');
}
