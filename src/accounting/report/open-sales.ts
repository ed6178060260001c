// What is owed now, sale by sale, without a look at the books of all the years.
import { byId } from '../../domain/collections';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { Sale } from '../../domain/records/sales';
import { type KeptCount, readKeptCount } from '../../store/figures/kept-counts';
import { inOrderOfIds, replaceFigures } from '../../store/figures/sums';
import type { Tables } from '../../store/stored-tables';
import { findChangedLedger } from '../ledger/changed-ledger';
import { listOpenSales, type SaleBalance } from '../ledger/customer-ledger';

export interface OpenSale
  extends Pick<SaleBalance, 'storeId' | 'customerId' | 'dayKey' | 'outstandingAmount'> {
  id: string;
  isDebtEntry: boolean;
}

export function loadOpenSales(pendingChanges: readonly LocalPendingChange[]): Promise<readonly OpenSale[]> {
  return readKeptCount(openSales, pendingChanges);
}

export const openSales: KeptCount<OpenSale> = {
  name: 'openSales',
  version: '1',
  tables: ['sales', 'payments', 'paymentAllocations'],
  maxChanges: 6_000,
  countAll: async (tables) => {
    const open: OpenSale[] = [];
    await tables.inParts('sales', async (sales, firstId, lastId) => {
      const [allocations, payments] = await Promise.all([
        tables.between('paymentAllocations', 'saleId', firstId, lastId),
        tables.between('payments', 'saleId', firstId, lastId),
      ]);
      open.push(...(await openSalesAmong(sales, allocations, payments, tables)));
    });
    return inOrderOfIds(open);
  },
  correct: async (figures, changes, tables) => {
    const { saleIds } = await findChangedLedger(changes, tables);
    const [sales, allocations, payments] = await Promise.all([
      tables.byIds('sales', saleIds),
      tables.byIndex('paymentAllocations', 'saleId', saleIds),
      tables.byIndex('payments', 'saleId', saleIds),
    ]);
    const ids = [...saleIds].filter((id) => id !== null);
    return replaceFigures(figures, ids, await openSalesAmong(sales, allocations, payments, tables));
  },
};

/** Both the allocations and the payments are all those that name one of the sales. */
async function openSalesAmong(
  sales: readonly Sale[],
  allocations: readonly PaymentAllocation[],
  payments: readonly Payment[],
  tables: Tables,
): Promise<OpenSale[]> {
  const named = new Set(payments.map(({ id }) => id));
  const allocated = new Set(allocations.map(({ paymentId }) => paymentId));
  const [settling, elsewhere] = await Promise.all([
    tables.byIds('payments', without(named, allocated)),
    tables.byIndex('paymentAllocations', 'paymentId', without(allocated, named)),
  ]);
  const salesById = byId(sales);
  return listOpenSales({
    sales,
    payments: [...payments, ...settling],
    paymentAllocations: [...allocations, ...elsewhere],
  }).map(({ saleId: id, storeId, customerId, dayKey, outstandingAmount }) => {
    const isDebtEntry = salesById.get(id)?.originType === 'opening-balance';
    return { id, storeId, customerId, dayKey, outstandingAmount, isDebtEntry };
  });
}

const without = (known: ReadonlySet<string>, ids: ReadonlySet<string>) =>
  [...ids].filter((id) => !known.has(id));
