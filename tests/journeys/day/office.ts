// Money and goods beside the selling: customers' payments, expenses, tags, and the day's end.
import { textOfPrint } from '../app';
import type { Phone } from './phone';

export async function takePayment(phone: Phone, customer: string, amount: number): Promise<void> {
  await openCustomer(phone, customer);
  await phone.tap('Записать оплату');
  await phone.type('Сумма оплаты', amount);
  await phone.tap('Сохранить оплату');
  await phone.sheetsGone();
}

export async function payOutAdvance(phone: Phone, customer: string): Promise<void> {
  await openCustomer(phone, customer);
  await phone.tap('Выдать аванс {amount}');
  await phone.tap('Выдать {amount}');
  await phone.sheetsGone();
}

async function openCustomer(phone: Phone, customer: string): Promise<void> {
  await phone.open('Клиенты');
  await phone.tapOn(customer);
}

export async function spend(phone: Phone, purpose: string, amount: number): Promise<void> {
  await phone.open('Операции');
  await phone.choose('Расходы');
  await phone.type('Название расхода', purpose);
  await phone.type('Сумма расхода ({currency})', amount);
  await phone.tap('Сохранить расход');
  await phone.sees('Расходы за сегодня');
  await phone.choose('Продажа');
}

export async function tagForSummer(phone: Phone, count: number): Promise<void> {
  await phone.open('Товары');
  await phone.tapRow('Теги');
  for (let done = 1; done <= count; done += 1) {
    // A tap that comes too soon after the question would be taken for a slip.
    await phone.button('лето').press('Enter');
    await phone.type('Сообщение боту', 'сохрани');
    await phone.tap('Отправить');
    await phone.page.getByText(new RegExp(`^${phone.pattern('{done} из {total}', { done })}$`)).waitFor();
  }
  await phone.tapRow('Назад к товарам');
}

export async function voidSale(phone: Phone, sale: string): Promise<void> {
  await phone.open('Сегодня');
  await phone.tapOn(sale);
  await phone.tap('Аннулировать');
  await phone.choose('Отменено до выдачи');
  await phone.tap('Аннулировать продажу');
  await phone.sheetsGone();
}

export async function printReceipt(phone: Phone, sale: string): Promise<string> {
  await phone.tapRow('Отчёты');
  await phone.choose('Детали');
  await phone.tapOn(sale);
  return textOfPrint(phone.page, () => phone.tap('Печать / PDF'));
}
