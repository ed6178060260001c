import {
  computeCustomerCreditBalances,
  creditUsableForSale,
  totalAvailableCredit,
} from '../../accounting/ledger/customer-credit';
import { listOpenSales, totalOutstanding } from '../../accounting/ledger/customer-ledger';
import { indexCustomers, type SearchableCustomer } from '../../customers/customer-search';
import { groupBy } from '../../domain/collections';
import { subtractSafeIntegers } from '../../domain/format/integers';
import type { MoneyConfig } from '../../domain/records/app-settings';
import type { UiLocale } from '../../domain/text/translate';
import { uniqueById } from '../../store/record-lists';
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
  const ledgerBalanceOf = ledgerBalances(ledgerRows);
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

function ledgerBalances(rows: Pick<DraftCustomerData, 'sales' | 'payments' | 'paymentAllocations'>) {
  const ledger = {
    sales: rows.sales.filter(({ customerId, status }) => customerId !== null && status !== 'void-reversal'),
    payments: uniqueById(rows.payments),
    paymentAllocations: rows.paymentAllocations,
  };
  const openSales = groupBy(listOpenSales(ledger), ({ customerId }) => customerId);
  const credits = groupBy(computeCustomerCreditBalances(ledger), ({ customerId }) => customerId);
  return (customerId: string) => ({
    outstandingBalance: totalOutstanding(openSales.get(customerId) ?? []),
    creditBalance: totalAvailableCredit(credits.get(customerId) ?? []),
  });
}
