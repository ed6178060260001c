import { expect, test } from 'vitest';
import { dayMs } from '../../domain/commands/sync-records';
import { testDeviceId, testId, testNow } from '../../store/test-device';
import { customer, recordOf } from '../command-fixtures';
import { historicalCostMessage, refused, salePayload } from '../test-refusals';
import { buildRejectedSalesOwnerReport, buildSyncDiagnosticsReport } from './sync-reports';
import type { UnresolvedMutationView } from './unresolved-mutations';

const stamp = '2026-12-22T12:00:00.000Z (22.12.2026 17:00, Asia/Tashkent)';
const diagnostics = (unresolvedMutations: UnresolvedMutationView[], hasState = false) =>
  buildSyncDiagnosticsReport({
    locale: 'ru',
    syncStatusLabel: 'Актуально',
    syncState: hasState
      ? {
          id: 'sync',
          deviceId: testDeviceId,
          lastCursor: 12_345,
          lastSyncAt: null,
          status: 'error',
          errorMessage: 'Нет связи',
          cacheShapeVersion: 7,
        }
      : null,
    unresolvedMutations,
    appVersionCode: null,
    generatedAt: testNow,
  }).split('\n');

test('a device that never synchronized has a report too', () => {
  expect(diagnostics([])).toEqual([
    'Диагностика синхронизации Mabrel',
    `Создано: ${stamp}`,
    'Часовой пояс бизнеса: Asia/Tashkent',
    'Версия приложения: не определено',
    'Статус: Актуально',
    'Незавершённых изменений нет.',
  ]);
});

test('the report shows where the synchronization stands', () => {
  expect(diagnostics([], true).slice(5, -1)).toEqual([
    `Устройство: ${testDeviceId}`,
    'Ревизия данных сервера (cursor): 12345',
    'Business generation: не определено',
    'Database epoch: не определено',
    'Последняя синхронизация: нет',
    'Последняя ошибка: Нет связи',
  ]);
});

test('the report lists every command that waits', () => {
  const queued = refused({ status: 'queued' });
  expect(diagnostics([queued]).slice(5)).toEqual([
    'Незавершённых изменений: 1',
    '',
    'Продажа — в очереди',
    `Mutation ID: ${testId(10)}`,
    `Command ID: ${testId(10)}`,
    `Command device ID: ${testDeviceId}`,
    'Сообщение: Изменение уже сохранено на устройстве и ждёт отправки.',
    `Создано: ${stamp}`,
    'Попыток: 0',
    'Последняя попытка: нет',
    'Авторитетное восстановление: не завершено',
    'Базовая версия команды: нет',
  ]);
  const change = { mutationId: queued.id, operation: 'delete', payload: null, createdAt: testNow } as const;
  const pendingChanges = (['sales', 'stores', 'sales', 'payments'] as const).map((table, changeIndex) => ({
    ...change,
    id: `${queued.id}:${changeIndex}`,
    table,
    recordId: testId(90),
    changeIndex,
  }));
  expect(diagnostics([{ ...queued, pendingChanges }]).at(-1)).toBe('Затронуто: продажи, изменения, оплаты');
});

test('the owner reads what was refused, oldest first, and what it takes', () => {
  const newer = refused(
    { lastErrorMessage: historicalCostMessage },
    { type: 'sale.finalize', payload: salePayload({ customerId: customer.id }) },
  );
  const older = refused(
    { id: testId(11), createdAt: testNow - dayMs, status: 'conflict' },
    { payload: { expenseId: testId(90) } },
  );
  const report = buildRejectedSalesOwnerReport({
    locale: 'ru',
    mutations: [{ ...newer, recordOf }, older],
    storeLabel: ' ',
    senderName: 'Малика',
    senderRole: 'seller',
  });
  expect(report.split('\n')).toEqual([
    'Не сохранено операций: 2',
    'Продавец: Малика',
    '',
    '1. Удаление расхода — 21.12.2026 17:00',
    'Запись уже удалена',
    'Причина: Сервер отклонил изменение, потому что данные на устройстве устарели.',
    `Код для поддержки: ${testId(11).slice(0, 8)}`,
    '',
    '2. Продажа · Опт — 22.12.2026 17:00',
    'Клиент: Азиз',
    'Футболка — 2 шт.',
    'Сумма: 500 000 сум',
    'Оплачено полностью · Наличные',
    expect.stringMatching(/^Причина: В старом приходе не указана себестоимость .*Куртка, Джинсы 501/),
    expect.stringMatching(/^Что нужно: исправить себестоимость/),
    `Код для поддержки: ${testId(10).slice(0, 8)}`,
  ]);
});

test('a single refusal is not numbered, and unknown senders leave no empty line', () => {
  const mutations = [refused({}, { type: 'sale.finalize', payload: salePayload({ saleType: 'return' }) })];
  const input = { locale: 'ru', mutations, storeLabel: null, senderName: null, senderRole: 'owner' } as const;
  const lines = buildRejectedSalesOwnerReport(input).split('\n');
  expect(lines.slice(0, 3)).toEqual(['Возврат не сохранился', '', 'Возврат — 22.12.2026 17:00']);
});

test("an Uzbek seller sends the owner the server's reason, which his own screen can't say", () => {
  const lastErrorMessage = 'В магазине не хватает партий для списания.';
  const mutations = [refused({ lastErrorMessage }, { type: 'sale.finalize', payload: salePayload() })];
  const input = { mutations, storeLabel: null, senderName: null, senderRole: 'seller' } as const;
  const report = buildRejectedSalesOwnerReport({ ...input, locale: 'uz-Latn' });
  expect(report).toContain(
    `Sababi: Server oʻzgarishni rad etdi va saqlamadi.\nServer javobi: ${lastErrorMessage}`,
  );
  expect(buildRejectedSalesOwnerReport({ ...input, locale: 'ru' }).split(lastErrorMessage)).toHaveLength(2);
});
