import { customerBalances } from '../../accounting/ledger/customer-balance';
import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import { byId } from '../../domain/collections';
import { subtractSafeIntegers } from '../../domain/format/integers';
import { lazily } from '../../domain/format/lazily';
import type { Customer } from '../../domain/records/customers';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import { type CustomerFigures, noCustomerFigures } from './customer-figures';

export interface CustomerLedgerRows extends AccountingRows {
  customerDebtProjections: readonly CustomerDebtProjection[];
}

/** Of many customers, with what the books of all the years say of each. */
export interface CustomerBooks {
  customers: readonly Customer[];
  customerDebtProjections: readonly CustomerDebtProjection[];
  figures: readonly CustomerFigures[];
}

export interface CustomerMoney extends Pick<CustomerDebtProjection, 'outstandingBalance' | 'creditBalance'> {
  /** Debt minus credit: above 0 the customer owes, below 0 the money is his. */
  overallBalance: number;
}

/** What each customer owes and holds. All screens ask here, so that they show the same sum. */
export function customerBalanceReader({
  customerDebtProjections,
  sales,
  payments,
  paymentAllocations,
}: CustomerLedgerRows): (customerId: string) => CustomerMoney {
  const projections = new Map(customerDebtProjections.map((row) => [row.customerId, row]));
  const ledger = lazily(() =>
    customerBalances({
      sales: sales.filter(({ customerId }) => customerId !== null),
      payments,
      paymentAllocations,
    }),
  );
  return (customerId) => shownBalance(projections.get(customerId), () => ledger()(customerId));
}

/** The same for all customers at once, by the figures kept of them. */
export function keptBalanceReader({
  customerDebtProjections,
  figures,
}: Omit<CustomerBooks, 'customers'>): (customerId: string) => CustomerMoney {
  const projections = new Map(customerDebtProjections.map((row) => [row.customerId, row]));
  const kept = byId(figures);
  return (customerId) =>
    shownBalance(projections.get(customerId), () => kept.get(customerId) ?? noCustomerFigures);
}

/** The server's word first, else what follows from the records on this device. */
export function shownBalance(
  projection: CustomerDebtProjection | undefined,
  ledgerBalance: () => Pick<CustomerMoney, 'outstandingBalance' | 'creditBalance'>,
): CustomerMoney {
  const { outstandingBalance, creditBalance } = projection ?? ledgerBalance();
  const label = projection ? 'Customer projected balance' : 'Customer balance';
  return {
    outstandingBalance,
    creditBalance,
    overallBalance: subtractSafeIntegers(outstandingBalance, creditBalance, label),
  };
}
