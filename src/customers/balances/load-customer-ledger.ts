import { loadCustomerAccountingRows } from '../../accounting/ledger/accounting-rows';
import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import { withoutDeletedCustomers } from '../../accounting/ledger/hidden-customers';
import { byId } from '../../domain/collections';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { Customer } from '../../domain/records/customers';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { uniqueById } from '../../store/record-lists';
import {
  loadLocalCustomerDebtProjections,
  loadLocalCustomers,
  loadLocalPaymentAllocations,
  loadLocalPayments,
  loadLocalSales,
  loadRecordsWhere,
} from '../../store/table-readers';
import type { CustomerLedgerRows } from './customer-balances';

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
  const paymentIds = payments.map(({ id }) => id);
  const allocations = await loadRecordsWhere('paymentAllocations', 'paymentId', paymentIds, pendingChanges);
  return { sales, payments, paymentAllocations: uniqueById([...saleAllocations, ...allocations]) };
}

export async function loadCustomerPickerData(): Promise<CustomerLedgers> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [customers, customerDebtProjections] = await Promise.all([
    loadLocalCustomers(pendingChanges),
    loadLocalCustomerDebtProjections(pendingChanges),
  ]);
  const projected = new Set(customerDebtProjections.map(({ customerId }) => customerId));
  const hasAllBalances = withoutDeletedCustomers(customers).every(({ id }) => projected.has(id));
  // A balance that the server did not send follows from everything that was sold and paid.
  const rows = hasAllBalances
    ? { sales: [], payments: [], paymentAllocations: [] }
    : await loadAllAccountingRows(pendingChanges);
  return { customers, customerDebtProjections, ...rows };
}

export async function loadAllAccountingRows(pendingChanges: PendingChanges): Promise<AccountingRows> {
  const [sales, payments, paymentAllocations] = await Promise.all([
    loadLocalSales(pendingChanges),
    loadLocalPayments(pendingChanges),
    loadLocalPaymentAllocations(pendingChanges),
  ]);
  return { sales, payments, paymentAllocations };
}
