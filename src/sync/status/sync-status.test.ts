import { expect, test } from 'vitest';
import type { SyncStatus } from '../../domain/commands/sync-records';
import { refused, salePayload } from '../test-refusals';
import {
  describeSyncStatus,
  mutationSummaryText,
  rejectionBannerTitle,
  syncStatusDotColor,
} from './sync-status';

test.each<[SyncStatus | undefined, number, number, string, string]>([
  ['offline', 1, 2, 'Ошибка синхронизации: 2', 'red'],
  ['error', 3, 0, 'Ошибка синхронизации', 'red'],
  ['offline', 3, 0, 'Офлайн', 'red'],
  ['idle', 3, 0, 'Синхронизация: 3', 'amber'],
  ['syncing', 0, 0, 'Синхронизация', 'amber'],
  [undefined, 0, 0, 'Актуально', 'green'],
])('%s with %i on their way and %i refused: %s, %s', (status, syncing, failed, label, color) => {
  expect(describeSyncStatus('ru', status, syncing, failed)).toBe(label);
  expect(syncStatusDotColor(status, syncing + failed, failed)).toBe(color);
});

test('names what was refused', () => {
  const sale = refused();
  const returned = refused({}, { type: 'sale.finalize', payload: salePayload({ saleType: 'return' }) });
  const other = refused({}, {});
  const titleOf = (...mutations: (typeof sale)[]) => rejectionBannerTitle(mutations, 'ru');
  expect(titleOf(sale)).toBe('Продажа не сохранилась');
  expect(titleOf(returned)).toBe('Возврат не сохранился');
  expect(titleOf(other)).toBe('Изменение не сохранено');
  expect(titleOf(sale, sale)).toBe('Не сохранились продажи: 2');
  expect(titleOf(sale, returned)).toBe('Не сохранено операций: 2');
});

test("an Uzbek reader does not get the server's Russian", () => {
  const mutation = refused({ lastErrorCode: 'stock-short', lastErrorMessage: 'Недостаточно товара.' });
  expect(mutationSummaryText(mutation, 'ru')).toBe('Недостаточно товара.');
  expect(mutationSummaryText(mutation, 'uz-Latn')).toMatch(/^Bu oʻzgarishni qoʻlda/);
  const interrupted = { ...mutation, lastErrorCode: 'interrupted' };
  expect(mutationSummaryText(interrupted, 'ru')).toBe('Синхронизация была прервана и будет повторена.');
});
