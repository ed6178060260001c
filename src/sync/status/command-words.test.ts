import { expect, test } from 'vitest';
import { type CommandType, commandTypes } from '../../domain/commands/command-payloads';
import { supportedUiLocales, type UiLocale } from '../../domain/text/translate';
import { recordOf, samplePayloads } from '../command-fixtures';
import { refused } from '../test-refusals';
import { type DisplayedMutation, describeMutationForDisplay, waitingOperationTexts } from './mutation-card';

function cardText(mutation: DisplayedMutation, locale: UiLocale): string {
  const { heading, totalLabel, customerLabel, itemLabels } = describeMutationForDisplay(mutation, locale);
  return [heading, totalLabel, customerLabel, ...itemLabels].filter(Boolean).join(' | ');
}

/** What is read on the card of each command, line by line. */
const cards: Readonly<Record<CommandType, readonly [russian: string, uzbek: string]>> = {
  'product.upsert': [
    'Изменение товара | Куртка · Верхняя одежда | Цвета: синий | зима · куртка · флис',
    'Tovarni oʻzgartirish | Куртка · Верхняя одежда | Ranglar: синий | qish · kurtka · флис',
  ],
  'product.save': [
    'Новый товар | Куртка · Верхняя одежда | Цвета: синий | зима · куртка · флис | синий · Себестоимость: 80 000 сум · Опт: 95 000 сум · Розница: 120 000 сум · В пачке: 10 шт.',
    'Yangi tovar | Куртка · Верхняя одежда | Ranglar: синий | qish · kurtka · флис | синий · Tannarx: 80 000 soʻm · Ulgurji: 95 000 soʻm · Chakana: 120 000 soʻm · Pachkada: 10 dona',
  ],
  'product.save-with-initial-stock': [
    'Новый товар | Куртка · Верхняя одежда | Цвета: синий | зима · куртка · флис | синий · Себестоимость: 80 000 сум · Опт: 95 000 сум · Розница: 120 000 сум · В пачке: 10 шт. | C1 · 10 шт.',
    'Yangi tovar | Куртка · Верхняя одежда | Ranglar: синий | qish · kurtka · флис | синий · Tannarx: 80 000 soʻm · Ulgurji: 95 000 soʻm · Chakana: 120 000 soʻm · Pachkada: 10 dona | C1 · 10 dona',
  ],
  'product.merge': [
    'Объединение товаров | Куртка | Основной товар: Куртка зимняя',
    'Tovarlarni birlashtirish | Куртка | Asosiy tovar: Куртка зимняя',
  ],
  'product.delete': ['Удаление товара | Куртка', 'Tovarni oʻchirish | Куртка'],
  'sku.upsert': [
    'Изменение товара | Куртка · синий | Себестоимость: 80 000 сум · Опт: 95 000 сум · Розница: 120 000 сум · В пачке: 10 шт.',
    'Tovarni oʻzgartirish | Куртка · синий | Tannarx: 80 000 soʻm · Ulgurji: 95 000 soʻm · Chakana: 120 000 soʻm · Pachkada: 10 dona',
  ],
  'sku.setActive': [
    'Изменение товара | Куртка · синий | Убрать в архив',
    'Tovarni oʻzgartirish | Куртка · синий | Arxivga olish',
  ],
  'supplier.upsert': [
    'Новый поставщик | Ли Вэй · CNY | Заметка: до обеда',
    'Yangi yetkazib beruvchi | Ли Вэй · CNY | Izoh: до обеда',
  ],
  'cargo.save': [
    'Карго | Мешок · 7 | 2512 Классик · чёрный · 4 шт. | Стоимость карго: 120 USD | Ожидается: 29.12.2026',
    'Kargo | Qop · 7 | 2512 Классик · чёрный · 4 dona | Kargo narxi: 120 USD | Kutilmoqda: 29/12/2026',
  ],
  'cargo.delete': ['Удаление карго | Мешок · 7', 'Kargoni oʻchirish | Qop · 7'],
  'purchase.save': [
    'Закуп | Поставщик: Ли Вэй · Закуп от 22.12.2026 | 2512 Классик · чёрный · 10 шт. · 10 CNY | Заметка: до обеда',
    'Xarid | Yetkazib beruvchi: Ли Вэй · 22/12/2026 dagi xarid | 2512 Классик · чёрный · 10 dona · 10 CNY | Izoh: до обеда',
  ],
  'purchase.delete': [
    'Удаление закупа | Поставщик: Ли Вэй · Закуп от 22.12.2026',
    'Xaridni oʻchirish | Yetkazib beruvchi: Ли Вэй · 22/12/2026 dagi xarid',
  ],
  'purchase.archive': [
    'Архивация закупа | Поставщик: Ли Вэй · Закуп от 22.12.2026 | Причина: Ввели дважды',
    'Xaridni arxivlash | Yetkazib beruvchi: Ли Вэй · 22/12/2026 dagi xarid | Sabab: Ввели дважды',
  ],
  'purchase.archive-duplicate': [
    'Исправление ошибочного закупа | Поставщик: Ли Вэй · Закуп от 22.12.2026 | Причина: Ввели дважды',
    'Xato xaridni tuzatish | Yetkazib beruvchi: Ли Вэй · 22/12/2026 dagi xarid | Sabab: Ввели дважды',
  ],
  'purchase.receive': [
    'Приём товара | 2512 Классик · чёрный · 10 шт. | Поставщик: Ли Вэй · Закуп от 22.12.2026 | Место: C1 | Цена: 10 CNY · Карго за штуку: 0,5 USD | Себестоимость: 20 000 сум · Опт: 30 000 сум · Розница: 40 000 сум | Заметка: до обеда',
    'Tovar qabuli | 2512 Классик · чёрный · 10 dona | Yetkazib beruvchi: Ли Вэй · 22/12/2026 dagi xarid | Joy: C1 | Narx: 10 CNY · Bir donaga kargo: 0,5 USD | Tannarx: 20 000 soʻm · Ulgurji: 30 000 soʻm · Chakana: 40 000 soʻm | Izoh: до обеда',
  ],
  'purchase.record-shortage': [
    'Недостача закупа | 2512 Классик · чёрный · 3 шт. | Поставщик: Ли Вэй · Закуп от 22.12.2026',
    'Xarid kamomadi | 2512 Классик · чёрный · 3 dona | Yetkazib beruvchi: Ли Вэй · 22/12/2026 dagi xarid',
  ],
  'purchase.delete-shortage': [
    'Отмена недостачи закупа | 2512 Классик · чёрный · 3 шт. | Поставщик: Ли Вэй · Закуп от 22.12.2026',
    'Xarid kamomadini bekor qilish | 2512 Классик · чёрный · 3 dona | Yetkazib beruvchi: Ли Вэй · 22/12/2026 dagi xarid',
  ],
  'purchase.void-receipt': [
    'Отмена приёма товара | 2512 Классик · чёрный · 10 шт. | Поставщик: Ли Вэй · Закуп от 22.12.2026',
    'Tovar qabulini bekor qilish | 2512 Классик · чёрный · 10 dona | Yetkazib beruvchi: Ли Вэй · 22/12/2026 dagi xarid',
  ],
  'purchase.set-estimated-arrival': [
    'Ожидаемая дата закупа | Поставщик: Ли Вэй · Закуп от 22.12.2026 | Ожидается: 29.12.2026',
    'Xarid kutilayotgan sana | Yetkazib beruvchi: Ли Вэй · 22/12/2026 dagi xarid | Kutilmoqda: 29/12/2026',
  ],
  'procurement.correct': [
    'Корректировка закупа | 2512 Классик · чёрный · -2 шт. · 0,5 CNY | Поставщик: Ли Вэй · Закуп от 22.12.2026 | Место: C1',
    'Xaridni tuzatish | 2512 Классик · чёрный · -2 dona · 0,5 CNY | Yetkazib beruvchi: Ли Вэй · 22/12/2026 dagi xarid | Joy: C1',
  ],
  'supplierPayment.create': [
    'Оплата поставщику | 5 CNY | Поставщик: Ли Вэй | Дата: 22.12.2026 | Заметка: до обеда',
    'Yetkazib beruvchiga toʻlov | 5 CNY | Yetkazib beruvchi: Ли Вэй | Sana: 22/12/2026 | Izoh: до обеда',
  ],
  'supplierPayment.reverse': [
    'Сторно оплаты поставщику | 5 CNY | Поставщик: Ли Вэй',
    'Yetkazib beruvchiga toʻlovni bekor qilish | 5 CNY | Yetkazib beruvchi: Ли Вэй',
  ],
  'customer.upsert': [
    'Новый клиент | Азиз | Телефон: +998 90 123-45-67 | Магазин: Чорсу 12',
    'Yangi mijoz | Азиз | Telefon: +998 90 123-45-67 | Doʻkon: Чорсу 12',
  ],
  'customer.delete': ['Удаление клиента | Азиз', 'Mijozni oʻchirish | Азиз'],
  'draft.upsert': [
    'Черновик | 95 000 сум | Клиент: Азиз | Куртка · 1 шт.',
    'Qoralama | 95 000 soʻm | Mijoz: Азиз | Куртка · 1 dona',
  ],
  'draft.delete': ['Черновик | Куртка · 1 шт.', 'Qoralama | Куртка · 1 dona'],
  'expenseCategory.upsert': ['Категория расхода | Обед', 'Xarajat toifasi | Обед'],
  'expense.create': [
    'Расход | 45 000 сум | Обед | Дата: 22.12.2026 | Заметка: до обеда',
    'Xarajat | 45 000 soʻm | Обед | Sana: 22/12/2026 | Izoh: до обеда',
  ],
  'expense.delete': [
    'Удаление расхода | Обед · 45 000 сум | Дата: 22.12.2026',
    'Xarajatni oʻchirish | Обед · 45 000 soʻm | Sana: 22/12/2026',
  ],
  'settings.update-seasons': [
    'Изменение настроек | зима · Октябрь, Ноябрь, Декабрь, Январь | демисезон · Январь, Февраль, Март, Август, Сентябрь, Октябрь | лето · Март, Апрель, Май, Июнь, Июль, Август',
    'Sozlamalarni oʻzgartirish | qish · Oktabr, Noyabr, Dekabr, Yanvar | bahor-kuz · Yanvar, Fevral, Mart, Avgust, Sentabr, Oktabr | yoz · Mart, Aprel, May, Iyun, Iyul, Avgust',
  ],
  'settings.update-tag-options': [
    'Изменение настроек | Больше не предлагать: пальто',
    'Sozlamalarni oʻzgartirish | Boshqa taklif qilinmasin: palto',
  ],
  'transferDraft.upsert': [
    'Список переноса | Утро | Куртка · синий · C1 → Бозор · 12 шт.',
    'Koʻchirish roʻyxati | Утро | Куртка · синий · C1 → Бозор · 12 dona',
  ],
  'transferDraft.delete': ['Удаление списка переноса | Утро', 'Koʻchirish roʻyxatini oʻchirish | Утро'],
  'transferDraft.execute': [
    'Перенос по списку | Утро | Куртка · синий · C1 → Бозор · 12 шт.',
    'Roʻyxat boʻyicha koʻchirish | Утро | Куртка · синий · C1 → Бозор · 12 dona',
  ],
  'location.createContainer': ['Новый склад | C1', 'Yangi ombor | C1'],
  'location.update': ['Изменение локации | C1', 'Joyni oʻzgartirish | C1'],
  'location.setActive': ['Изменение локации | C1 | Скрыть', 'Joyni oʻzgartirish | C1 | Yashirish'],
  'location.delete': ['Удаление склада | C1', 'Omborni oʻchirish | C1'],
  'warehouseMap.saveLevel': ['Карта склада | C1 · Уровень: Низ', 'Ombor xaritasi | C1 · Daraja: Низ'],
  'warehouseMap.deleteLevel': [
    'Удаление уровня карты | C1 · Уровень: Низ',
    'Xarita darajasini oʻchirish | C1 · Daraja: Низ',
  ],
  'inventory.receive': [
    'Приход товара | Куртка · синий · 10 шт. | Место: C1 | Себестоимость: 80 000 сум',
    'Tovar kirimi | Куртка · синий · 10 dona | Joy: C1 | Tannarx: 80 000 soʻm',
  ],
  'inventory.transfer': [
    'Перенос товара | Куртка · синий · C1 → Бозор · 10 шт.',
    'Tovarni koʻchirish | Куртка · синий · C1 → Бозор · 10 dona',
  ],
  'inventory.adjust': [
    'Корректировка остатка | Куртка · синий | Место: Бозор | Фактический остаток: 7 шт. · Было: 10 шт. | Причина: Недостача | Заметка: до обеда',
    'Qoldiqni tuzatish | Куртка · синий | Joy: Бозор | Amaldagi qoldiq: 7 dona · Oldin: 10 dona | Sabab: Kamomad | Izoh: до обеда',
  ],
  'sale.finalize': [
    'Продажа · Опт | 95 000 сум | Клиент: Азиз | Куртка — 1 шт.',
    'Savdo · Ulgurji | 95 000 soʻm | Mijoz: Азиз | Куртка — 1 dona',
  ],
  'sale.void': [
    'Аннулирование продажи | 95 000 сум | Клиент: Азиз | Продажа от 22.12.2026 | Куртка · 1 шт. | Причина: Ошибка при записи',
    'Savdoni bekor qilish | 95 000 soʻm | Mijoz: Азиз | 22/12/2026 dagi savdo | Куртка · 1 dona | Sabab: Kiritishdagi xato',
  ],
  'sale.replace': [
    'Исправление продажи | 95 000 сум | Клиент: Азиз | Куртка — 1 шт.',
    'Savdoni tuzatish | 95 000 soʻm | Mijoz: Азиз | Куртка — 1 dona',
  ],
  'sale.correct-customer': [
    'Исправление продажи | 95 000 сум | Клиент: Азиз | Продажа от 22.12.2026',
    'Savdoni tuzatish | 95 000 soʻm | Mijoz: Азиз | 22/12/2026 dagi savdo',
  ],
  'sale.correct-line-variant': [
    'Исправление продажи | 95 000 сум | Клиент: Азиз | Куртка · 1 шт.',
    'Savdoni tuzatish | 95 000 soʻm | Mijoz: Азиз | Куртка · 1 dona',
  ],
  'sale.correct-lines': [
    'Исправление продажи | 95 000 сум | Клиент: Азиз | Куртка · 1 шт.',
    'Savdoni tuzatish | 95 000 soʻm | Mijoz: Азиз | Куртка · 1 dona',
  ],
  'payment.settle': [
    'Погашение долга | 50 000 сум | Клиент: Азиз | Наличные | Дата: 22.12.2026 | Заметка: до обеда',
    'Qarz toʻlovi | 50 000 soʻm | Mijoz: Азиз | Naqd | Sana: 22/12/2026 | Izoh: до обеда',
  ],
  'payment.void-settlement': [
    'Отмена погашения | 50 000 сум | Клиент: Азиз | Погашение от 22.12.2026',
    'Qarz toʻlovini bekor qilish | 50 000 soʻm | Mijoz: Азиз | 22/12/2026 dagi qarz toʻlovi',
  ],
  'payment.credit-payout': [
    'Выдача аванса | 50 000 сум | Клиент: Азиз | Наличные | Дата: 22.12.2026',
    'Avansni qaytarib berish | 50 000 soʻm | Mijoz: Азиз | Naqd | Sana: 22/12/2026',
  ],
  'payment.void-credit-payout': [
    'Отмена выдачи аванса | 50 000 сум | Клиент: Азиз | Выдача от 22.12.2026',
    'Avans berilishini bekor qilish | 50 000 soʻm | Mijoz: Азиз | 22/12/2026 da berilgan avans',
  ],
  'customer.add-debt': [
    'Добавление долга | 95 000 сум | Клиент: Азиз | Дата: 22.12.2026 | Заметка: до обеда',
    'Qarz qoʻshish | 95 000 soʻm | Mijoz: Азиз | Sana: 22/12/2026 | Izoh: до обеда',
  ],
  'customer.correct-debt': [
    'Исправление суммы долга | 70 000 сум | Клиент: Азиз | Долг от 22.12.2026 | Было: 95 000 сум',
    'Qarz summasini tuzatish | 70 000 soʻm | Mijoz: Азиз | 22/12/2026 dagi qarz | Oldin: 95 000 soʻm',
  ],
};

test.each(commandTypes)('a refused %s says what it was', (type) => {
  const mutation = { ...refused({}, { type, payload: samplePayloads[type] }), recordOf };
  expect([cardText(mutation, 'ru'), cardText(mutation, 'uz-Latn')]).toEqual(cards[type]);
});

test.each(commandTypes)('a %s that waits for another command is told in words', (type) => {
  const waiting = [refused({}, { type, payload: samplePayloads[type] })];
  for (const locale of supportedUiLocales) {
    for (const known of [recordOf, () => null]) {
      const [text = ''] = waitingOperationTexts({ waiting, recordOf: known }, locale);
      expect(text).toMatch(/^\p{Lu}/u);
      expect(text).not.toMatch(/[0-9a-f]{8}-|[a-z]+\.[a-z]+|undefined|null/);
    }
  }
});

test('an edit is told from a new record, by the prices that it changes, and a map by what was put there and taken away', () => {
  const edited = refused({}, { type: 'customer.upsert', payload: samplePayloads['customer.upsert'] });
  const edit = { ...edited, command: { ...edited.command, baseUpdatedAt: 1 } };
  expect(cardText(edit, 'ru')).toContain('Изменение клиента');

  const goods = samplePayloads['product.save'];
  const [blue, ...others] = goods.variants;
  const dearer = { ...goods, variants: [{ ...blue, defaultRetailPrice: 130_000, updatedAt: 9 }, ...others] };
  const repriced = refused(
    { basis: [goods.product, ...goods.variants] },
    { type: 'product.save', payload: dearer },
  );
  expect(cardText(repriced, 'ru')).toMatch(/ \| синий · Розница: 130 000 сум$/);

  const { level } = samplePayloads['warehouseMap.saveLevel'];
  const variantIds = samplePayloads['product.save'].variants.map(({ id }) => id);
  const [opened, saved] = [0, 1].map((row) => ({ ...level, cells: [{ row, column: 1, variantIds }] }));
  const map = refused({ basis: opened }, { type: 'warehouseMap.saveLevel', payload: { level: saved } });
  expect(cardText({ ...map, recordOf }, 'ru')).toBe(
    'Карта склада | C1 · Уровень: Низ | Куртка · синий · Ряд 2, место 2 | Куртка · синий · Убрано: Ряд 1, место 2',
  );
});

test('the void of a return is not called that of a sale', () => {
  const payload = samplePayloads['sale.void'];
  const originalSale = { ...payload.originalSale, saleType: 'return' } as const;
  const text = cardText(refused({}, { type: 'sale.void', payload: { ...payload, originalSale } }), 'ru');
  expect(text).toMatch(/^Аннулирование возврата .* Возврат от 22.12.2026/);
});

test('what is gone from the phone has a plain name, and what this version cannot read is told by its kind', () => {
  const cardOf = (type: CommandType, payload: object = samplePayloads[type]) =>
    cardText(refused({}, { type, payload }), 'ru');
  expect(cardOf('inventory.transfer')).toBe(
    'Перенос товара | Неизвестный товар · Место не найдено → Место не найдено · 10 шт.',
  );
  expect(cardOf('purchase.delete')).toBe('Удаление закупа | Запись уже удалена');
  expect(cardOf('payment.settle')).toBe(
    'Погашение долга | 50 000 сум | Наличные | Дата: 22.12.2026 | Заметка: до обеда',
  );
  expect(cardOf('purchase.save', { purchase: {} })).toBe('Закуп');
});
