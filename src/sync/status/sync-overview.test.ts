import { expect, test } from 'vitest';
import type { MutationStatus, SyncState } from '../../domain/commands/sync-records';
import { refused } from '../test-refusals';
import { syncOverview } from './sync-overview';
import { describeSyncStatus, shownSyncStatus } from './sync-status';

type Connection = Pick<SyncState, 'status' | 'isServerReached'>;
const idle: Connection = { status: 'idle' };
const noAnswer: Connection = { status: 'offline', isServerReached: false };
const serverInTrouble: Connection = { status: 'offline', isServerReached: true };

test.each<[MutationStatus | null, string | null, Connection, string, listed: number]>([
  ['auth_blocked', null, noAnswer, 'Нужно войти снова', 0],
  [null, null, noAnswer, 'Нет связи с сервером', 0],
  ['retryable', 'network-error', idle, 'Нет связи с сервером', 0],
  ['retryable', 'push-failed', noAnswer, 'Нет связи с сервером', 0],
  ['retryable', 'push-failed', serverInTrouble, 'Сервер пока не принял операций: 1', 1],
  ['retryable', 'unreadable-answer', idle, 'Сервер пока не принял операций: 1', 1],
  ['retryable', null, idle, 'Сервер пока не принял операций: 1', 1],
  ['retryable', 'interrupted', idle, 'Изменения сохраняются', 0],
  ['queued', null, serverInTrouble, 'Обмен с сервером пока не удаётся', 0],
  ['queued', null, idle, 'Изменения сохраняются', 0],
  [null, null, idle, 'Проблем не найдено', 0],
])('a command "%s" (%s) while %o: %s', (status, lastErrorCode, syncState, title, listed) => {
  const unresolvedMutations = status ? [refused({ status, lastErrorCode })] : [];
  const syncingMutationCount = unresolvedMutations.length;
  const overview = syncOverview({ locale: 'ru', syncState, unresolvedMutations, syncingMutationCount });
  expect(overview.title).toBe(title);
  expect(overview.notTaken).toHaveLength(listed);
});

test('the header says "offline" only when the server did not answer', () => {
  const label = (syncState: Connection) => describeSyncStatus('ru', shownSyncStatus(syncState), 1, 0);
  expect([noAnswer, serverInTrouble].map(label)).toEqual(['Офлайн', 'Ошибка синхронизации']);
});
