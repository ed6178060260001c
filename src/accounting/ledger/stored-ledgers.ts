import { Dexie } from 'dexie';
import { isKnownBefore } from '../../store/kept-counts';
import { type KeptSource, keepZone, readKept } from '../../store/kept-states';
import { uniqueById } from '../../store/record-lists';
import { storedTables, type Tables } from '../../store/stored-tables';
import { changedCustomerIds } from './changed-ledger';
import type { AccountingRows } from './customer-ledger';

/** By customer, the one looked at last at the end. */
type Ledgers = ReadonlyMap<string, AccountingRows>;

const keptLedgerCount = 5;

/**
 * The stored sales of a customer with all that was paid for them. A regular has thousands of rows, and each line in his
 * cart asks for them, each check and each payment: they stay in memory until something of him changes.
 */
export async function readStoredLedger(customerId: string): Promise<AccountingRows> {
  // Inside a transaction its own writes count, which nobody else can see yet.
  const { currentTransaction } = Dexie;
  if (currentTransaction)
    return keepZone(readLedgers([customerId], storedTables(currentTransaction.idbtrans)));
  const ledgers = await readKept(ledgersOfSome, customerId);
  return ledgers.get(customerId) ?? { sales: [], payments: [], paymentAllocations: [] };
}

const ledgersOfSome: KeptSource<Ledgers, string> = {
  name: 'customerLedgers',
  tables: ['sales', 'payments', 'paymentAllocations'],
  readAnew: async () => new Map(),
  takeOver: async (ledgers, changes, transaction, customerId) => {
    if (changes.size === 0 && ledgers.has(customerId)) return ledgers;
    const tables = storedTables(transaction);
    const changed = new Set(
      isKnownBefore(changes) ? await changedCustomerIds(changes, tables) : ledgers.keys(),
    );
    const others = [...ledgers].filter(([id]) => id !== customerId && !changed.has(id));
    const known = changed.has(customerId) ? undefined : ledgers.get(customerId);
    const ledger = known ?? (await readLedgers([customerId], tables));
    return new Map([...others.slice(1 - keptLedgerCount), [customerId, ledger]]);
  },
};

export async function readLedgers(customerIds: readonly string[], tables: Tables): Promise<AccountingRows> {
  const sales = await tables.byIndex('sales', 'customerId', customerIds);
  const saleIds = sales.map(({ id }) => id);
  const [own, ofSales, paymentAllocations] = await Promise.all([
    tables.byIndex('payments', 'customerId', customerIds),
    tables.byIndex('payments', 'saleId', saleIds),
    tables.byIndex('paymentAllocations', 'saleId', saleIds),
  ]);
  return { sales, payments: uniqueById([...own, ...ofSales]), paymentAllocations };
}
