import { expect, test } from 'vitest';
import { dayMs } from '../../domain/commands/sync-records';
import { testNow } from '../../store/test-device';
import { customer, recordOf } from '../command-fixtures';
import { refused, salePayload } from '../test-refusals';
import { describeMutationForDisplay, firstItemSummary, relativeTimeLabel } from './mutation-card';

const line = (itemLabel: string, quantity: number, lineTotal: number, colorNote: string | null = null) => ({
  itemLabel,
  quantity,
  lineTotal,
  colorNote,
});
const saleOf = (fields: Parameters<typeof salePayload>[0]) =>
  refused({}, { type: 'sale.finalize', payload: salePayload(fields) });
const cardOf = (mutation: ReturnType<typeof refused>) => describeMutationForDisplay(mutation, 'ru');

test('a long sale shows its first three lines, the customer and the debt', () => {
  const mutation = saleOf({
    customerId: customer.id,
    paidTotal: 200_000,
    debtRemaining: 300_000,
    lines: [
      line('Куртка', 1, 100_000, 'чёрный'),
      line('Джинсы', 2, 200_000),
      line('Худи', 1, 100_000),
      line('Шорты', 1, 50_000),
      line('Шапка', 1, 50_000),
    ],
  });
  expect(cardOf({ ...mutation, recordOf })).toEqual({
    heading: 'Продажа · Опт',
    authorLabel: null,
    occurredAt: testNow,
    totalLabel: '500 000 сум',
    customerLabel: 'Клиент: Азиз',
    itemLabels: [
      'Куртка (чёрный) — 1 шт. — 100 000 сум',
      'Джинсы — 2 шт. — 200 000 сум',
      'Худи — 1 шт. — 100 000 сум',
    ],
    moreItemsLabel: 'Ещё позиций: 2',
    paymentLabel: 'Оплачено 200 000 сум · Наличные · в долг 300 000 сум',
  });
  expect(firstItemSummary(mutation, 'ru')).toBe('Куртка +4 · 500 000 сум');
});

test('a single line does not repeat the total, and a debt alone names no way of paying', () => {
  const card = cardOf(saleOf({ paidTotal: 0, debtRemaining: 500_000 }));
  expect(card.itemLabels).toEqual(['Футболка — 2 шт.']);
  expect(card.paymentLabel).toBe('В долг 500 000 сум');
  expect(cardOf(saleOf({ method: 'card' })).paymentLabel).toBe('Оплачено полностью · Карта');
  expect(firstItemSummary(saleOf({}), 'ru')).toBe('Футболка ×2 · 500 000 сум');
});

test('returns and corrections carry no type of sale', () => {
  expect(cardOf(saleOf({ saleType: 'return' })).heading).toBe('Возврат');
  const correction = { type: 'sale.replace', payload: { replacementRecords: salePayload() } };
  expect(cardOf(refused({}, correction))).toMatchObject({
    heading: 'Исправление продажи',
    totalLabel: '500 000 сум',
  });
});

test('a sale that cannot be read is still shown', () => {
  const unreadable = saleOf({ total: -1, lines: [line(' ', 1, 1), line('Худи', 0, 1), []] });
  expect(cardOf(unreadable)).toMatchObject({ itemLabels: ['3 поз.'], totalLabel: null });
  const partly = saleOf({
    total: 0.5,
    method: 'gold',
    lines: [{ itemLabel: 'Худи', quantity: 1 }, null as never],
  });
  expect(cardOf(partly)).toMatchObject({ itemLabels: ['Худи — 1 шт.'], totalLabel: null });
});

test('the day is named only for other days than today', () => {
  expect(relativeTimeLabel(testNow, 'ru', testNow)).toBe('17:00');
  expect(relativeTimeLabel(testNow - dayMs, 'ru', testNow)).toBe('21.12.2026 17:00');
});
