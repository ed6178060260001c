import { creditUsableForSale } from '../../accounting/ledger/customer-credit';
import type { MoneyConfig } from '../../domain/format/money';
import type { UiLocale } from '../../domain/text/translate';
import { type CustomerRow, indexCustomers, type SearchableCustomer } from '../customer-search';
import { customerBalanceLabel } from './balance-labels';
import { type CustomerBooks, type CustomerMoney, keptBalanceReader } from './customer-balances';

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
  { customers, ...balances }: CustomerBooks,
  locale: UiLocale,
  moneyConfig: MoneyConfig,
): SearchableCustomer<CustomerPickerRow>[] {
  const balanceOf = keptBalanceReader(balances);
  return indexCustomers(customers, locale, (row) => ({
    ...row,
    ...describeBalance(balanceOf(row.id), locale, moneyConfig),
  }));
}

export function describeBalance(
  { overallBalance, ...balance }: CustomerMoney,
  locale: UiLocale,
  moneyConfig: MoneyConfig,
): ShownCustomerBalance {
  return {
    outstandingBalance: overallBalance,
    outstandingLabel: customerBalanceLabel(overallBalance, locale, moneyConfig),
    availableCredit: creditUsableForSale(balance),
  };
}
