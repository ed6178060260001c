import { creditUsableForSale } from '../../accounting/ledger/customer-credit';
import type { MoneyConfig } from '../../domain/format/money';
import type { UiLocale } from '../../domain/text/translate';
import { type CustomerRow, indexCustomers, type SearchableCustomer } from '../customer-search';
import { customerBalanceLabel } from './balance-labels';
import { type CustomerLedgerRows, customerBalanceReader } from './customer-balances';
import type { CustomerLedgers } from './load-customer-ledger';

/** One signed balance: above 0 the customer owes, below 0 he holds credit. */
export interface ShownCustomerBalance {
  outstandingBalance: number;
  outstandingLabel: string;
  /** Credit that a new sale may spend. */
  availableCredit: number;
}

export interface CustomerPickerRow extends CustomerRow, ShownCustomerBalance {}

/** Every customer that can be chosen for a sale, with what he owes. */
export function indexCustomerPickerRows(
  { customers, ...ledger }: CustomerLedgers,
  locale: UiLocale,
  moneyConfig: MoneyConfig,
): SearchableCustomer<CustomerPickerRow>[] {
  const balanceOf = shownBalanceReader(ledger, locale, moneyConfig);
  return indexCustomers(customers, locale, (row) => ({ ...row, ...balanceOf(row.id) }));
}

export function shownBalanceReader(
  ledger: CustomerLedgerRows,
  locale: UiLocale,
  moneyConfig: MoneyConfig,
): (customerId: string) => ShownCustomerBalance {
  const balanceOf = customerBalanceReader(ledger);
  return (customerId) => {
    const { overallBalance, ...balance } = balanceOf(customerId);
    return {
      outstandingBalance: overallBalance,
      outstandingLabel: customerBalanceLabel(overallBalance, locale, moneyConfig),
      availableCredit: creditUsableForSale(balance),
    };
  };
}
