import { customerBalances } from '../../accounting/ledger/customer-balance';
import { creditUsableForSale } from '../../accounting/ledger/customer-credit';
import { indexCustomers, type SearchableCustomer } from '../../customers/customer-search';
import { subtractSafeIntegers } from '../../domain/format/integers';
import type { MoneyConfig } from '../../domain/format/money';
import type { UiLocale } from '../../domain/text/translate';
import { customerBalanceText } from './labels';
import type { DraftCustomerData } from './sale-page-records';
import type { CustomerPickerRow } from './view-model-types';

/** Every customer that can be chosen, with what he owes: the server's word first, else the ledger's. */
export function indexCustomerPickerRows(
  { customers, customerDebtProjections, ...ledgerRows }: DraftCustomerData,
  locale: UiLocale,
  moneyConfig: MoneyConfig,
): SearchableCustomer<CustomerPickerRow>[] {
  const projections = new Map(customerDebtProjections.map((row) => [row.customerId, row]));
  const sales = ledgerRows.sales.filter(({ customerId }) => customerId !== null);
  const ledgerBalanceOf = customerBalances({ ...ledgerRows, sales });
  return indexCustomers(customers, locale, (row) => {
    const projection = projections.get(row.id);
    const { outstandingBalance: outstanding, creditBalance } = projection ?? ledgerBalanceOf(row.id);
    const outstandingBalance = subtractSafeIntegers(
      outstanding,
      creditBalance,
      projection ? 'Draft customer projected balance' : 'Draft customer balance',
    );
    return {
      ...row,
      outstandingBalance,
      outstandingLabel: customerBalanceText(outstandingBalance, locale, moneyConfig),
      availableCredit: creditUsableForSale({ creditBalance, outstandingBalance: outstanding }),
    };
  });
}
