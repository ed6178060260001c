import type { ChangeRecord, SyncedTable } from '../../src/domain/commands/change-records';
import {
  currentCacheShapeVersion,
  type PullResponse,
  syncCursorAheadCode,
  syncSnapshotInvalidCode,
} from '../../src/domain/commands/wire';
import { generateUuid } from '../../src/domain/records/ids';
import { type Business, listOf, type Member, rowsOf } from './business';
import { type Call, HttpError } from './calls';

const pageSize = 400;

export function pull({ business, snapshots, faults, body, session }: Call): PullResponse {
  const page = body.snapshot === true ? snapshotPage(business, snapshots, body) : changesPage(business, body);
  return {
    ...page,
    changes: page.changes.flatMap((change) => asToldTo(session.member, change, business) ?? []),
    businessGeneration: business.generation,
    databaseEpoch: business.epoch,
    serverTime: Date.now() + faults.clockAheadMs,
    cacheShapeVersion: currentCacheShapeVersion,
  };
}

/** The change as this member's phone gets it. A seller learns of his own store, and what his customers did elsewhere. */
export function asToldTo(
  { role, storeId }: Member,
  change: ChangeRecord,
  business: Business,
): ChangeRecord | null {
  const { table } = change;
  if (role === 'owner') return table.startsWith('stockOverview') ? null : change;
  if (ownersTables.test(table)) return null;
  const placedIn = storeOf(change, business);
  if (placedIn === undefined || placedIn === storeId) return change;
  const elsewhere = otherStoresTables[table];
  return elsewhere && isOfCustomer(change, business) ? { ...change, table: elsewhere } : null;
}

/** What the goods have cost, and who is paid for them. */
const ownersTables = /^(expense|supplier|purchase|procurement|stockLots|saleLineLot)/;

/** Under which name a seller gets what a customer has bought and paid in other stores; the rest he never sees. */
const otherStoresTables: Partial<Record<SyncedTable, SyncedTable | null>> = {
  sales: 'customerPurchaseSales',
  saleLines: 'customerPurchaseLines',
  payments: 'customerPurchasePayments',
  paymentAllocations: 'customerPurchasePaymentAllocations',
  stockMovements: null,
  stockAvailabilityProjections: null,
};

interface StoreRow {
  storeId: string | null;
  saleId?: string | null;
  customerId?: string | null;
}

/** Undefined for what belongs to the whole business, and for a row that is gone. */
function storeOf({ table, recordId, payload }: ChangeRecord, business: Business): string | null | undefined {
  if (table === 'stores') return recordId;
  if (table === 'stockLocations') {
    return listOf(business, 'stores').find((store) => store.primaryStockLocationId === recordId)?.id;
  }
  return table in otherStoresTables ? (payload as StoreRow | null)?.storeId : undefined;
}

function isOfCustomer({ payload }: ChangeRecord, business: Business): boolean {
  const { saleId, customerId } = payload as StoreRow;
  return Boolean(customerId ?? rowsOf(business, 'sales').get(saleId ?? '')?.customerId);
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

export function currentRows(business: Business): ChangeRecord[] {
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
