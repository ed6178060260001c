import { loadCustomerAccountingRows } from '../../accounting/ledger/accounting-rows';
import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import { withoutDeletedCustomers } from '../../accounting/ledger/hidden-customers';
import { byId, sumByKey } from '../../domain/collections';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { Customer } from '../../domain/records/customers';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { uniqueById } from '../../store/record-lists';
import {
  loadLocalCustomerDebtProjections,
  loadLocalCustomers,
  loadRecordsWhere,
} from '../../store/table-readers';
import type { CustomerBooks, CustomerLedgerRows } from './customer-balances';
import { loadCustomerFigures } from './customer-figures';

type PendingChanges = readonly LocalPendingChange[];

export interface CustomerLedgers extends CustomerLedgerRows {
  customers: readonly Customer[];
}

/** Every record that the balance of one customer follows from, whatever store it lies in. */
export async function loadCustomerLedger(
  customerId: string | null,
  pendingChanges: PendingChanges,
): Promise<AccountingRows> {
  if (customerId === null) return { sales: [], payments: [], paymentAllocations: [] };
  const {
    sales,
    payments: ownPayments,
    paymentAllocations: saleAllocations,
  } = await loadCustomerAccountingRows({ customerId, pendingChanges });
  const own = byId(ownPayments);
  const linkedIds = saleAllocations.map(({ paymentId }) => paymentId).filter((id) => !own.has(id));
  const linkedPayments = await loadRecordsWhere('payments', 'id', linkedIds, pendingChanges);
  const payments = [...ownPayments, ...linkedPayments];
  const used = sumByKey(
    saleAllocations,
    ({ paymentId }) => paymentId,
    ({ amount }) => amount,
    'Payment allocations',
  );
  // Only what these sales have not used up can lie on those of others.
  const paymentIds = payments.filter(({ id, amount }) => (used.get(id) ?? 0) < amount).map(({ id }) => id);
  const allocations = await loadRecordsWhere('paymentAllocations', 'paymentId', paymentIds, pendingChanges);
  return { sales, payments, paymentAllocations: uniqueById([...saleAllocations, ...allocations]) };
}

export async function loadCustomerPickerData(isSeller = false): Promise<CustomerBooks> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [customers, customerDebtProjections] = await Promise.all([
    loadLocalCustomers(pendingChanges),
    loadLocalCustomerDebtProjections(pendingChanges),
  ]);
  const projected = new Set(customerDebtProjections.map(({ customerId }) => customerId));
  const hasAllBalances = withoutDeletedCustomers(customers).every(({ id }) => projected.has(id));
  // A balance that the server did not send follows from everything that was sold and paid.
  const figures = hasAllBalances ? [] : await loadCustomerFigures(pendingChanges, isSeller);
  return { customers, customerDebtProjections, figures };
}
