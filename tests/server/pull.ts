import type { ChangeRecord } from '../../src/domain/commands/change-records';
import {
  currentCacheShapeVersion,
  type PullResponse,
  syncCursorAheadCode,
  syncSnapshotInvalidCode,
} from '../../src/domain/commands/wire';
import { generateUuid } from '../../src/domain/records/ids';
import { type Business, listOf, type Member } from './business';
import { type Call, HttpError } from './calls';

const pageSize = 400;

export function pull({ business, snapshots, faults, body, session }: Call): PullResponse {
  const page = body.snapshot === true ? snapshotPage(business, snapshots, body) : changesPage(business, body);
  return {
    ...page,
    changes: page.changes.filter((change) => isSentTo(session.member, change, business)),
    businessGeneration: business.generation,
    databaseEpoch: business.epoch,
    serverTime: Date.now() + faults.clockAheadMs,
    cacheShapeVersion: currentCacheShapeVersion,
  };
}

/** A seller gets his own store, and of the others only what lies where. An owner has the records themselves. */
export function isSentTo(
  { role, storeId }: Member,
  { table, recordId }: Pick<ChangeRecord, 'table' | 'recordId'>,
  business: Business,
): boolean {
  if (role === 'owner') return !table.startsWith('stockOverview');
  if (table === 'stores') return recordId === storeId;
  if (table !== 'stockLocations') return true;
  const store = listOf(business, 'stores').find((row) => row.primaryStockLocationId === recordId);
  return store === undefined || store.id === storeId;
}

function changesPage({ changes: all }: Business, body: Call['body']): PullResponse {
  const cursor = Number(body.cursor);
  if (cursor > all.length) throw new HttpError(409, 'Курсор впереди сервера.', syncCursorAheadCode);
  const changes = all.slice(cursor, cursor + pageSize);
  const latestCursor = cursor + changes.length;
  return { changes, latestCursor, hasMore: latestCursor < all.length };
}

/** First all tables as they stood at the first page, then what has changed since. */
function snapshotPage(
  business: Business,
  snapshots: Call['snapshots'],
  { snapshotContinuation }: Call['body'],
): PullResponse {
  const latest = business.changes.length;
  const [, id = generateUuid(), position = '0'] = String(snapshotContinuation ?? '').split('.');
  if (snapshotContinuation === undefined) {
    snapshots.set(id, { cursor: latest, epoch: business.epoch, changes: currentRows(business) });
  }
  const snapshot = snapshots.get(id);
  if (snapshot?.epoch !== business.epoch) {
    throw new HttpError(409, 'Снимок устарел.', syncSnapshotInvalidCode);
  }
  const from = Number(position);
  if (snapshotContinuation !== undefined && from >= snapshot.changes.length) {
    const changes = business.changes.slice(snapshot.cursor);
    return { changes, latestCursor: latest, hasMore: false, snapshotPhase: 'catch-up' };
  }
  const next = from + pageSize;
  const hasMore = next < snapshot.changes.length || latest > snapshot.cursor;
  return {
    changes: snapshot.changes.slice(from, next),
    latestCursor: snapshot.cursor,
    hasMore,
    snapshotPhase: 'tables',
    ...(hasMore && { snapshotContinuation: `v1.${id}.${next}.x` }),
  };
}

function currentRows(business: Business): ChangeRecord[] {
  const version = business.changes.length;
  return [...business.rows].flatMap(([table, rows]) =>
    [...rows].map(([recordId, payload]) => ({
      version,
      table,
      recordId,
      operation: 'upsert' as const,
      payload,
      changedAt: 1,
    })),
  );
}
