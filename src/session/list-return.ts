// A list that the user comes back to looks as he left it: its search and scroll position outlive the visit of an item.
import { z } from 'zod';
import type { AuthSession } from '../domain/records/session';
import { sessionStore } from '../platform/key-value-store';

const lifetimeMs = 30 * 60_000;
const maxSnapshots = 8;

const snapshotFields = {
  /** Names the visit of the list; the history entry of the opened item carries it. */
  returnKey: z.string(),
  scopeKey: z.string(),
  query: z.string(),
  scrollY: z.number().nonnegative(),
  createdAt: z.number().nonnegative(),
};

const productSnapshotSchema = z.object({ ...snapshotFields, routeKey: z.string() });
const customerSnapshotSchema = z.object({
  ...snapshotFields,
  filterBy: z.enum(['all', 'debt', 'other-store-debt', 'missing-phone', 'clear']),
  sortBy: z.enum(['name', 'highest-outstanding', 'recent-activity', 'stale-debt-repayment']),
});

export type ProductListReturnSnapshot = z.infer<typeof productSnapshotSchema>;
export type CustomerListReturnSnapshot = z.infer<typeof customerSnapshotSchema>;

const products = snapshotStore('quillet:product-list-return', productSnapshotSchema);
const customers = snapshotStore('quillet:customer-list-return', customerSnapshotSchema);

export const clearProductListReturnSnapshots = products.clear;
export const clearCustomerListReturnSnapshots = customers.clear;
export const pruneProductListReturnSnapshots = products.prune;
export const pruneCustomerListReturnSnapshots = customers.prune;
export const findCustomerListReturnSnapshot = customers.find;

export const readProductListReturnKey = returnKeyReader('productListReturnKey');
export const readCustomerListReturnKey = returnKeyReader('customerListReturnKey');
export const productListReturnState = (returnKey: string) => ({ productListReturnKey: returnKey });
export const customerListReturnState = (returnKey: string) => ({ customerListReturnKey: returnKey });

/** Whose list it is, and in which store: a snapshot is of no use to anybody else. */
export function productListScopeKey(
  remoteEnabled: boolean,
  session: AuthSession | null | undefined,
  currentStoreId: string | null | undefined,
): string {
  const store = currentStoreId ?? 'no-store';
  if (!remoteEnabled) return joinKey('local-demo', store);
  if (!session) return joinKey('remote:no-session', store);
  const { id, businessId, membershipId, role } = session.user;
  return joinKey('remote', id, businessId ?? '', membershipId ?? '', role, store);
}
export const customerListScopeKey = productListScopeKey;

export function productListRouteKey(queryString: string): string {
  const query = queryString.replace(/^\?/, '');
  return query === '' ? '/products' : `/products?${query}`;
}

export function saveProductListReturnSnapshot({
  queryString,
  now = Date.now(),
  ...snapshot
}: Omit<ProductListReturnSnapshot, 'routeKey' | 'createdAt'> & { queryString: string; now?: number }): void {
  products.save({ ...snapshot, routeKey: productListRouteKey(queryString), createdAt: now });
}

export function saveCustomerListReturnSnapshot({
  now = Date.now(),
  ...snapshot
}: Omit<CustomerListReturnSnapshot, 'createdAt'> & { now?: number }): void {
  customers.save({ ...snapshot, createdAt: now });
}

export function findProductListReturnSnapshot(
  returnKey: string,
  scopeKey: string,
  queryString: string,
  now = Date.now(),
): ProductListReturnSnapshot | null {
  const snapshot = products.find(returnKey, scopeKey, now);
  return snapshot?.routeKey === productListRouteKey(queryString) ? snapshot : null;
}

interface ListReturnSnapshot {
  returnKey: string;
  scopeKey: string;
  createdAt: number;
}

function snapshotStore<Snapshot extends ListReturnSnapshot>(key: string, schema: z.ZodType<Snapshot>) {
  const storedSchema = z.object({ version: z.literal(1), snapshots: z.array(schema) });

  /** Null when the stored text is no JSON; a value of another shape holds no snapshots. */
  function read(): { isValid: boolean; snapshots: Snapshot[] } | null {
    const text = sessionStore.read(key);
    if (text === null) return { isValid: true, snapshots: [] };
    try {
      const stored = storedSchema.safeParse(JSON.parse(text));
      return { isValid: stored.success, snapshots: stored.data?.snapshots ?? [] };
    } catch {
      return null;
    }
  }

  const write = (snapshots: readonly Snapshot[]) =>
    sessionStore.write(key, JSON.stringify({ version: 1, snapshots }));

  return {
    save(snapshot: Snapshot): void {
      const stored = read();
      if (stored === null || snapshot.returnKey === '' || snapshot.scopeKey === '') return;
      const others = stored.snapshots.filter(
        (other) =>
          other.returnKey !== snapshot.returnKey &&
          other.scopeKey === snapshot.scopeKey &&
          isFresh(other, snapshot.createdAt),
      );
      write([...others, snapshot].slice(-maxSnapshots));
    },

    find(returnKey: string, scopeKey: string, now: number = Date.now()): Snapshot | null {
      if (returnKey === '' || scopeKey === '') return null;
      const snapshot = read()?.snapshots.find((stored) => stored.returnKey === returnKey);
      return snapshot?.scopeKey === scopeKey && isFresh(snapshot, now) ? snapshot : null;
    },

    /** Drops what has expired or belongs to another scope. */
    prune(scopeKey: string, now: number = Date.now()): void {
      if (scopeKey === '') return;
      const stored = read();
      const kept = (stored?.snapshots ?? []).filter(
        (snapshot) => snapshot.scopeKey === scopeKey && isFresh(snapshot, now),
      );
      if (stored?.isValid && kept.length > 0 && kept.length === stored.snapshots.length) return;
      if (kept.length === 0 || !write(kept)) sessionStore.remove(key);
    },

    clear(): void {
      sessionStore.remove(key);
    },
  };
}

function isFresh({ createdAt }: ListReturnSnapshot, now: number): boolean {
  return createdAt <= now && now - createdAt <= lifetimeMs;
}

function joinKey(...parts: string[]): string {
  return parts.join('\u0000');
}

function returnKeyReader(field: 'productListReturnKey' | 'customerListReturnKey') {
  return (fallbackKey: string, historyState: unknown): string => {
    if (typeof historyState !== 'object' || historyState === null) return fallbackKey;
    const returnKey: unknown = Reflect.get(historyState, field);
    return typeof returnKey === 'string' && returnKey !== '' ? returnKey : fallbackKey;
  };
}
