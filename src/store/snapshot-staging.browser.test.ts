import { beforeEach, describe, expect, it } from 'vitest';
import type { ChangeRecord } from '../domain/commands/change-records';
import type { PullResponse } from '../domain/commands/wire';
import type { AuthSession } from '../domain/records/session';
import { posDatabase } from './database';
import {
  beginSnapshotStaging,
  discardStagedSnapshot,
  SnapshotProtocolDowngradeError,
  SnapshotStagingConflictError,
  stageSnapshotPage,
} from './snapshot-staging';

const uuid = (digit: number) => `00000000-0000-4000-8000-00000000000${digit}`;
const session = {
  id: 'session',
  user: { id: uuid(1), businessId: uuid(2), membershipId: uuid(3), role: 'owner' },
} as AuthSession;
const isSameSession = () => Promise.resolve();

const bound = { businessGeneration: uuid(4), databaseEpoch: uuid(5), cacheShapeVersion: 7 };
const tablesPage: Partial<PullResponse> = {
  ...bound,
  snapshotPhase: 'tables',
  snapshotContinuation: 'v1.a.b.c',
  hasMore: true,
  latestCursor: 10,
  serverTime: 100,
};
const lastTablesPage: Partial<PullResponse> = {
  ...tablesPage,
  snapshotContinuation: undefined,
  hasMore: false,
};
const catchUpPage: Partial<PullResponse> = { ...lastTablesPage, snapshotPhase: 'catch-up', latestCursor: 11 };
const legacyPage: Partial<PullResponse> = { hasMore: true, latestCursor: 10 };

function changes(count: number): ChangeRecord[] {
  return Array.from({ length: count }, (_, index) => ({
    version: 1,
    table: 'customers',
    recordId: `${index}`,
    operation: 'delete',
    payload: null,
    changedAt: 1,
  }));
}

async function stagePages(pages: readonly Partial<PullResponse>[]) {
  let { snapshotId, state } = await beginSnapshotStaging(session, isSameSession);
  for (const page of pages) {
    state = await stageSnapshotPage({
      snapshotId,
      session,
      expectedContinuation: state.continuation,
      response: { changes: [], latestCursor: 0, ...page },
      assertSessionIdentity: isSameSession,
    });
  }
  return state;
}

beforeEach(async () => {
  await Promise.all([
    posDatabase.syncSnapshotStageRecords.clear(),
    posDatabase.syncSnapshotStageState.clear(),
  ]);
});

describe('staging the pages of a snapshot', () => {
  it.each([
    ['a table pass', [tablesPage, lastTablesPage], 'paged-snapshot'],
    ['a table pass and what changed meanwhile', [tablesPage, tablesPage, catchUpPage], 'catch-up'],
    ['pages by cursor', [legacyPage, legacyPage, { latestCursor: 12 }], 'legacy'],
    ['a single page that names no protocol', [{ latestCursor: 3 }], 'pending'],
  ])('accepts %s', async (_name, pages, mode) => {
    expect(await stagePages(pages)).toMatchObject({ mode, pageCount: pages.length, continuation: null });
  });

  const downgrade = 'Сервер сменил протокол во время загрузки снимка. Снимок будет загружен заново.';
  it.each([
    ['no binding', [{ ...tablesPage, businessGeneration: undefined }], downgrade],
    [
      'a continuation without more',
      [{ ...tablesPage, hasMore: false }],
      'Сервер вернул некорректное продолжение снимка.',
    ],
    [
      'more without a continuation',
      [{ ...tablesPage, snapshotContinuation: undefined }],
      'Сервер оборвал защищенное продолжение снимка.',
    ],
    ['another generation', [tablesPage, { ...tablesPage, businessGeneration: uuid(9) }], downgrade],
    ['a server time that goes back', [tablesPage, { ...tablesPage, serverTime: 99 }], downgrade],
    ['a missing server time', [tablesPage, { ...tablesPage, serverTime: undefined }], downgrade],
    ['a catch-up page first', [catchUpPage], 'Сервер начал снимок с некорректной фазы.'],
    ['a page without phase', [tablesPage, { ...bound, serverTime: 100, latestCursor: 10 }], downgrade],
    [
      'a catch-up that stands still',
      [tablesPage, { ...catchUpPage, latestCursor: 10 }],
      'Продолжение снимка не продвинуло курсор.',
    ],
    [
      'a cursor that moves in the table pass',
      [tablesPage, { ...tablesPage, latestCursor: 11 }],
      'Курсор снимка изменился между страницами.',
    ],
    [
      'tables after the catch-up',
      [tablesPage, catchUpPage, { ...lastTablesPage, latestCursor: 12 }],
      'Некорректная страница завершения снимка.',
    ],
    [
      'another protocol after pages by cursor',
      [
        { ...legacyPage, ...bound },
        { ...lastTablesPage, serverTime: undefined },
      ],
      'Сервер сменил протокол посреди снимка.',
    ],
    ['a cursor that goes back', [legacyPage, { latestCursor: 9 }], 'Курсор устаревшего снимка пошел назад.'],
  ] as const)('refuses %s and keeps what was staged', async (_name, pages, message) => {
    await expect(stagePages(pages)).rejects.toThrow(message);
    const state = await posDatabase.syncSnapshotStageState.get('snapshot');
    expect(state?.pageCount).toBe(pages.length - 1);
  });

  it('refuses a page that does not follow the last one, or of another snapshot', async () => {
    await stagePages([tablesPage]);
    const { snapshotId } = await beginSnapshotStaging(session, isSameSession);
    const page = {
      snapshotId,
      session,
      expectedContinuation: null,
      response: { changes: [], latestCursor: 10, ...tablesPage },
      assertSessionIdentity: isSameSession,
    };
    await expect(stageSnapshotPage(page)).rejects.toThrow('Страница снимка пришла не по порядку.');
    await expect(stageSnapshotPage({ ...page, snapshotId: uuid(8) })).rejects.toThrow(
      new SnapshotStagingConflictError(),
    );
  });

  it('cuts the changes into chunks whose ids keep their order', async () => {
    await stagePages([tablesPage, { ...tablesPage, changes: changes(4_500) }]);
    const records = await posDatabase.syncSnapshotStageRecords.toArray();
    expect(records.map((record) => [record.id.slice(36), record.changes.length])).toEqual([
      [':0000000001:000000', 2_000],
      [':0000000001:000001', 2_000],
      [':0000000001:000002', 500],
    ]);
    expect(records[2]?.changes[0]?.recordId).toBe('4000');
  });
});

describe('beginning a snapshot', () => {
  it('resumes what the same member has staged', async () => {
    const staged = await stagePages([{ ...tablesPage, changes: changes(3) }]);
    const begun = await beginSnapshotStaging(session, isSameSession);
    expect(begun).toEqual({ snapshotId: staged.snapshotId, state: staged });
  });

  it.each([
    ['another member', [tablesPage], { ...session, user: { ...session.user, membershipId: uuid(7) } }],
    ['a page that named no protocol', [{ latestCursor: 3 }], session],
  ])('starts afresh after %s', async (_name, pages, nextSession) => {
    const staged = await stagePages(pages.map((page) => ({ ...page, changes: changes(1) })));
    const begun = await beginSnapshotStaging(nextSession, isSameSession);
    expect(begun.snapshotId).not.toBe(staged.snapshotId);
    expect(begun.state.pageCount).toBe(0);
    expect(await posDatabase.syncSnapshotStageRecords.count()).toBe(0);
  });

  it('writes nothing for a session that has changed or has no business', async () => {
    const staged = await stagePages([tablesPage]);
    const changed = () => Promise.reject(new Error('changed'));
    await expect(beginSnapshotStaging(session, changed)).rejects.toThrow('changed');
    const homeless = { ...session, user: { ...session.user, businessId: null } };
    await expect(beginSnapshotStaging(homeless, isSameSession)).rejects.toThrow(
      'Для снимка нужна активная бизнес-сессия.',
    );
    expect(await posDatabase.syncSnapshotStageState.toArray()).toEqual([staged]);
  });
});

it('discards a snapshot only by its own id', async () => {
  const { snapshotId } = await stagePages([{ ...tablesPage, changes: changes(1) }]);
  await discardStagedSnapshot(uuid(8));
  expect(await posDatabase.syncSnapshotStageRecords.count()).toBe(1);
  await discardStagedSnapshot(snapshotId);
  expect(await posDatabase.syncSnapshotStageRecords.count()).toBe(0);
  expect(await posDatabase.syncSnapshotStageState.count()).toBe(0);
});

it('lets callers treat a downgrade as a conflict', () => {
  expect(new SnapshotProtocolDowngradeError()).toBeInstanceOf(SnapshotStagingConflictError);
});
