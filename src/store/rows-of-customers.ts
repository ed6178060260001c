import { Dexie } from 'dexie';
import { byId } from '../domain/collections';
import type { SyncedTable } from '../domain/commands/change-records';
import type { TableRecords } from '../domain/records/record-schemas';
import { keepZone } from '../platform/query-zone';
import type { TableChanges } from './journal-reading';
import { type KeptSource, letGo, readKept, sizeOf } from './kept-states';
import { uniqueById } from './record-lists';
import type { Identified } from './row-journal';
import { storedTables, type Tables } from './stored-tables';

/** Stored rows that belong to a single customer, of which a regular has thousands. */
export interface CustomerRows<Name extends SyncedTable> {
  name: string;
  /** By table, the fields by which a row names him, or one of his sales. */
  links: Readonly<Record<Name, Links>>;
}

type Links = readonly ('customerId' | 'saleId')[];
type LinksByTable = Partial<Record<SyncedTable, Links>>;

type RowsByTable<Name extends SyncedTable> = { [Table in Name]: readonly TableRecords[Table][] };

interface Linked extends Identified {
  customerId?: string | null;
  saleId?: string | null;
}

interface OwnRows {
  saleIds: ReadonlySet<string>;
  /** In the order of the links. */
  rows: readonly (readonly Linked[])[];
}

const keptCustomerCount = 5;
/** After ten years a regular's rows take some megabytes. */
const packedCustomerCount = 30;
const lastRead = new Map<string, readonly string[]>();

/**
 * They stay in memory for the customers looked at last. Those of a regular are packed as well: to find them takes one
 * look into the database for each of his sales.
 */
export async function readRowsOfCustomer<Name extends SyncedTable>(
  source: CustomerRows<Name>,
  customerId: string,
): Promise<RowsByTable<Name>> {
  // Inside a transaction its own writes count, which nobody else can see yet.
  const { currentTransaction } = Dexie;
  if (currentTransaction) {
    return keepZone(findRowsOfCustomers(source, [customerId], storedTables(currentTransaction.idbtrans)));
  }
  const kept = rowsOfCustomer(source, customerId);
  const others = (lastRead.get(source.name) ?? []).filter((name) => name !== kept.name);
  for (const name of others.slice(0, 1 - keptCustomerCount)) letGo(name);
  lastRead.set(source.name, [...others.slice(1 - keptCustomerCount), kept.name]);
  return byTable(source, await readKept(kept, undefined));
}

export async function findRowsOfCustomers<Name extends SyncedTable>(
  source: CustomerRows<Name>,
  customerIds: readonly string[],
  tables: Tables,
): Promise<RowsByTable<Name>> {
  return byTable(source, await findRows(source.links, customerIds, tables));
}

function byTable<Name extends SyncedTable>({ links }: CustomerRows<Name>, { rows }: OwnRows) {
  const entries = Object.keys(links).map((name, index) => [name, rows[index]]);
  return Object.fromEntries(entries) as RowsByTable<Name>;
}

export function rowsOfCustomer(
  { name, links }: { name: string; links: LinksByTable },
  customerId: string,
): KeptSource<OwnRows, void> {
  return {
    name: `${name} ${customerId}`,
    tables: [...new Set(['sales', ...Object.keys(links)])],
    readAnew: (transaction) => findRows(links, [customerId], storedTables(transaction)),
    takeOver: async (own, changes, transaction) => {
      if (changes.size === 0) return own;
      const tables = storedTables(transaction);
      // Of a new customer all is found sooner than what has changed since.
      if (sizeOf(changes) > 10 + 2 * own.saleIds.size) return findRows(links, [customerId], tables);
      return withChanges(own, changes, links, customerId, tables);
    },
    pack: {
      rowsOf: ({ rows }) => rows.flat(),
      noteOf: ({ saleIds, rows }) => ({ saleIds: [...saleIds], lengths: rows.map(({ length }) => length) }),
      stateOf: (rows, note) => {
        const { saleIds, lengths } = note as { saleIds: string[]; lengths: number[] };
        const left = [...rows];
        return { saleIds: new Set(saleIds), rows: lengths.map((length) => left.splice(0, length)) };
      },
      minRows: 1_000,
      maxUnpackedChanges: 1_000,
      family: { beginning: `${name} `, keptCount: packedCustomerCount },
    },
  };
}

async function findRows(
  links: LinksByTable,
  customerIds: readonly string[],
  tables: Tables,
): Promise<OwnRows> {
  const sales = await tables.byIndex('sales', 'customerId', customerIds);
  const values = { customerId: customerIds, saleId: sales.map(({ id }) => id) };
  const find = async ([name, fields]: [string, Links]) => {
    if (name === 'sales') return sales;
    const found = fields.map((field) => tables.byIndex(name as 'payments', field, values[field]));
    return uniqueById((await Promise.all(found)).flat());
  };
  return { saleIds: new Set(values.saleId), rows: await Promise.all(Object.entries(links).map(find)) };
}

/** Only what has changed is read, and what belongs to sales that have become his. */
async function withChanges(
  own: OwnRows,
  changes: TableChanges,
  links: LinksByTable,
  customerId: string,
  tables: Tables,
): Promise<OwnRows> {
  const readChanged = (name: SyncedTable): Promise<Linked[]> =>
    tables.byIds(name, changes.get(name)?.keys() ?? []);
  const hasChanged = (name: string, id: string) => changes.get(name)?.has(id) ?? false;
  const belongs = (row: Linked) => row.customerId === customerId || saleIds.has(row.saleId ?? '');

  const changedSales = (await readChanged('sales')).filter((sale) => sale.customerId === customerId);
  const unchangedIds = [...own.saleIds].filter((id) => !hasChanged('sales', id));
  const saleIds = new Set([...unchangedIds, ...changedSales.map(({ id }) => id)]);
  const newIds = [...saleIds].filter((id) => !own.saleIds.has(id));
  const rows = Object.entries(links).map(async ([name, fields], index) => {
    const ofNewSales = fields.includes('saleId')
      ? await tables.byIndex(name as 'payments', 'saleId', newIds)
      : [];
    const fresh = byId([...(await readChanged(name as SyncedTable)), ...ofNewSales].filter(belongs));
    const others = (own.rows[index] ?? []).filter(
      (row) => !hasChanged(name, row.id) && !fresh.has(row.id) && belongs(row),
    );
    return [...others, ...fresh.values()];
  });
  return { saleIds, rows: await Promise.all(rows) };
}
