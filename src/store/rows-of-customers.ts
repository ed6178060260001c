import { Dexie } from 'dexie';
import type { SyncedTable } from '../domain/commands/wire';
import { isKnownBefore, type RowsBefore } from './kept-counts';
import { type KeptSource, keepZone, readKept } from './kept-states';
import { storedTables, type Tables } from './stored-tables';

/** Stored rows that belong to a single customer, of which a regular has thousands. */
export interface CustomerRows<Rows> {
  name: string;
  tables: readonly SyncedTable[];
  read: (customerId: string, tables: Tables) => Promise<Rows>;
  /** Also those to whom a changed row belonged before. */
  changedCustomerIds: (changes: RowsBefore, tables: Tables) => Promise<Iterable<string>>;
}

/** By customer, the one looked at last at the end. */
type RowsByCustomer<Rows> = ReadonlyMap<string, Rows>;

const keptCustomerCount = 5;

/** They stay in memory for the customers looked at last, until something of them changes. */
export async function readRowsOfCustomer<Rows>(
  source: CustomerRows<Rows>,
  customerId: string,
): Promise<Rows> {
  // Inside a transaction its own writes count, which nobody else can see yet.
  const { currentTransaction } = Dexie;
  if (currentTransaction) return keepZone(source.read(customerId, storedTables(currentTransaction.idbtrans)));
  const rowsOf = await readKept(ofSomeCustomers(source), customerId);
  return rowsOf.get(customerId) as Rows;
}

const ofSomeCustomers = <Rows>({
  name,
  tables: names,
  read,
  changedCustomerIds,
}: CustomerRows<Rows>): KeptSource<RowsByCustomer<Rows>, string> => ({
  name,
  tables: names,
  readAnew: async () => new Map(),
  takeOver: async (rowsOf, changes, transaction, customerId) => {
    if (changes.size === 0 && rowsOf.has(customerId)) return rowsOf;
    const tables = storedTables(transaction);
    const changed = new Set(
      isKnownBefore(changes) ? await changedCustomerIds(changes, tables) : rowsOf.keys(),
    );
    const others = [...rowsOf].filter(([id]) => id !== customerId && !changed.has(id));
    const known = changed.has(customerId) ? undefined : rowsOf.get(customerId);
    const rows = known ?? (await read(customerId, tables));
    return new Map([...others.slice(1 - keptCustomerCount), [customerId, rows]]);
  },
});
