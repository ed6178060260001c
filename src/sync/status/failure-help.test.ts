import { expect, test } from 'vitest';
import { testNow } from '../../store/test-device';
import { samplePayloads } from '../command-fixtures';
import { situationOf } from '../queue/situation';
import { historicalCostMessage, missingCostMessage, refused } from '../test-refusals';
import { mutationHintText, ownerReportNeedText, recoverySteps, rejectionCauseText } from './failure-help';

test('recognises old receipts without a cost, and names the goods', () => {
  const mutation = refused({ lastErrorMessage: historicalCostMessage });
  expect(situationOf(mutation)).toBe('cost-history');
  expect(rejectionCauseText(mutation, 'uz-Latn')).toContain('koʻrsatilmagan: Куртка, Джинсы 501. Usiz');
  expect(ownerReportNeedText(mutation, 'ru')).toContain('приходах товара Куртка, Джинсы 501 (это');
  expect(recoverySteps(mutation, 'ru', 'seller')).toHaveLength(4);
  const ownerSteps = recoverySteps(mutation, 'ru', 'owner');
  expect(ownerSteps).toHaveLength(3);
  expect(ownerSteps?.at(-1)).toContain('«Отменить продажу»');
});

test('recognises goods without a current cost', () => {
  const mutation = refused({ lastErrorMessage: missingCostMessage });
  expect(situationOf(mutation)).toBe('cost-missing');
  expect(rejectionCauseText(mutation, 'ru')).toContain('(закупочная цена): Худи, Шорты. Без неё');
  expect(recoverySteps(mutation, 'ru', 'owner')?.[0]).toBe(
    'Откройте товар Худи, Шорты и укажите себестоимость.',
  );
});

test.each([
  'В магазине не хватает остатка: Худи, Шорты.',
  'В магазине не хватает остатка по позициям: Худи, Шорты.',
])('names the goods of which too few are left: «%s»', (lastErrorMessage) => {
  const mutation = refused({ lastErrorMessage });
  expect(rejectionCauseText(mutation, 'uz-Latn')).toBe('Doʻkonda tovar yetmaydi: Худи, Шорты.');
});

test('names the sold goods when the server lists none', () => {
  const mutation = refused({ lastErrorMessage: 'Найдена ПАРТИЯ без себестоимости.' });
  expect(rejectionCauseText(mutation, 'ru')).toMatch(/^В старом приходе товара не указана/);
  expect(ownerReportNeedText(mutation, 'ru')).toContain('товара Футболка ×2 · 500 000 сум (это');
});

test('offers no steps where a cost is not what the user can mend', () => {
  const purchase = refused(
    { lastErrorMessage: historicalCostMessage },
    { type: 'purchase.save', payload: {} },
  );
  expect(rejectionCauseText(purchase, 'ru')).toMatch(/^В старом приходе не указана/);
  expect(recoverySteps(purchase, 'ru', 'owner')).toBeNull();
  const restored = refused({ lastErrorMessage: historicalCostMessage, restoreReplayRequired: true });
  expect(recoverySteps(restored, 'ru', 'owner')).toBeNull();
});

test("shows the server's own words to Russian readers only", () => {
  const mutation = refused({ status: 'conflict', lastErrorMessage: 'Клиент изменён.' });
  expect(rejectionCauseText(mutation, 'ru')).toBe('Клиент изменён.');
  expect(rejectionCauseText(mutation, 'uz-Latn')).toMatch(/^Qurilmadagi maʻlumotlar eskirgan/);
});

test('a refused receipt of goods says whether the stock is right again', () => {
  const receipt = { type: 'purchase.receive', payload: samplePayloads['purchase.receive'] };
  expect(mutationHintText(refused({}, receipt), 'ru')).toBe(
    'Приём 2512 Классик · чёрный · 10 шт. не сохранён. До восстановления локальный остаток может быть неверным.',
  );
  const recovered = refused({ authoritativeRefreshAt: testNow }, receipt);
  expect(mutationHintText(recovered, 'ru')).toContain('Данные сервера уже загружены');
});

test('a command that is sent again says when', () => {
  const waiting = refused({ status: 'retryable', nextRetryAt: testNow });
  expect(mutationHintText(waiting, 'ru')).toBe('Следующая попытка: 17:00');
  expect(mutationHintText({ ...waiting, nextRetryAt: null }, 'ru')).toMatch(/автоматически/);
  expect(mutationHintText({ ...waiting, status: 'queued' }, 'ru')).toBeNull();
});
