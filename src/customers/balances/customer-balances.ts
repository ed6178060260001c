import { customerBalances } from '../../accounting/ledger/customer-balance';
import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import { subtractSafeIntegers } from '../../domain/format/integers';
import { lazily } from '../../domain/format/lazily';
import type { CustomerDebtProjection } from '../../domain/records/projections';

export interface CustomerLedgerRows extends AccountingRows {
  customerDebtProjections: readonly CustomerDebtProjection[];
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
