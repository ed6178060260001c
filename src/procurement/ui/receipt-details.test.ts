import { afterEach, expect, test } from 'vitest';
import { defaultMoneyConfig, setActiveMoneyConfig } from '../../domain/format/money';
import type { PurchaseReceipt } from '../../domain/records/procurement';
import { testId } from '../../store/test-device';
import { testReceipt } from '../procurement-fixtures';
import { receiptDetails } from './receipt-details';

afterEach(() => setActiveMoneyConfig(null));

const detailsOf = (receipt: Partial<PurchaseReceipt>, locationLabel: string | null = null) =>
  receiptDetails({ receipt: testReceipt(receipt), supplierCurrency: 'CNY', locationLabel }, 'ru');

test('how the cost of a piece came about, in the figures as they were typed', () => {
  const details = detailsOf({
    receivedQuantityPieces: 1200,
    receivedPackCount: 100,
    receivedLooseQuantity: 0,
    piecesPerPackSnapshot: 12,
    actualUnitPriceLocal: 845_000,
    cargoUsdPerUnit: 12_500,
    calculatedUnitCostUzs: 165_000,
    finalUnitCostUzs: 170_000,
  });
  const plain = (items: readonly { label: string; value: string }[]) =>
    items.map(({ label, value }) => `${label}: ${value.replaceAll('\u00a0', ' ')}`);
  expect(plain([...details.figures, ...details.totals])).toEqual([
    'Получено: 1 200 шт.',
    'Итоговая себестоимость: 170 000 сум/шт.',
    'Пачки и штуки: 100 полн. пач. · 12 шт./пачка',
    'Итого по себестоимости: 204 000 000 сум',
  ]);
  expect(plain(details.cost)).toEqual([
    'Цена товара: 84.5 CNY/шт.',
    'Товар, всего: 101400 CNY',
    'Карго за единицу: 1.25 USD/шт.',
    'Стоимость карго: 1500 USD',
    'Курс USD / валюта поставщика: 1 USD = 7.2 CNY',
    'Курс USD / UZS: 1 USD = 12650 UZS',
    'Расчётная себестоимость: 165 000 сум/шт.',
    'Итог после ручной корректировки: 170 000 сум/шт.',
  ]);
});

test('a cost that was not typed by hand is said once', () => {
  expect(detailsOf({}).cost.at(-1)?.label).toBe('Расчётная себестоимость');
});

test('the rate names the money that the business counts in', () => {
  setActiveMoneyConfig({ ...defaultMoneyConfig, currency: 'KGS', label: 'сом' });
  expect(detailsOf({ usdToUzsRate: 870_000 }).cost).toContainEqual({
    label: 'Курс USD / KGS',
    value: '1 USD = 87 KGS',
  });
});

test.each([
  [{}, 'C1', 'C1'],
  [{ locationId: testId(10) }, null, 'Локация не найдена'],
  [{}, null, 'Исторический приём — остаток не изменялся'],
])('received with %j, the place %s is shown as «%s»', (receipt, locationLabel, place) => {
  expect(detailsOf(receipt, locationLabel).placement[0]?.value).toBe(place);
});

test('only the remarks that were made are there', () => {
  expect(detailsOf({}).remarks).toEqual([]);
  expect(detailsOf({ cargoType: 'Мешок', note: 'Одна пачка вскрыта' }).remarks).toEqual([
    { label: 'Тип карго', value: 'Мешок' },
    { label: 'Примечание', value: 'Одна пачка вскрыта' },
  ]);
});
