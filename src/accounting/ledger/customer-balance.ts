import { groupBy } from '../../domain/collections';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import { uniqueById } from '../../store/record-lists';
import {
  type CustomerCreditBalance,
  computeCustomerCreditBalances,
  totalAvailableCredit,
} from './customer-credit';
import { type AccountingRows, listOpenSales, type SaleBalance, totalOutstanding } from './customer-ledger';

/** What a customer owes and holds. */
export interface CustomerBalance
  extends Pick<CustomerDebtProjection, 'outstandingBalance' | 'creditBalance'> {
  openSales: SaleBalance[];
  credits: CustomerCreditBalance[];
}

export function customerBalance(customerId: string, rows: AccountingRows): CustomerBalance {
  return customerBalances(rows)(customerId);
}

/** For many customers: reads the rows once, then answers for each. */
export function customerBalances(rows: AccountingRows): (customerId: string) => CustomerBalance {
  const ledger = { ...rows, payments: uniqueById(rows.payments) };
  const openSalesOf = groupBy(listOpenSales(ledger), ({ customerId }) => customerId);
  const creditsOf = groupBy(computeCustomerCreditBalances(ledger), ({ customerId }) => customerId);
  return (customerId) => {
    const openSales = openSalesOf.get(customerId) ?? [];
    const credits = creditsOf.get(customerId) ?? [];
    return {
      openSales,
      credits,
      outstandingBalance: totalOutstanding(openSales),
      creditBalance: totalAvailableCredit(credits),
    };
  };
}
