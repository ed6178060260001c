import type { UiLocale } from '../../domain/text/translate';
import { whileSameRows } from '../../domain/while-same-rows';
import { untilNobodyReads } from '../../ui/use-live-query';
import {
  buildCustomerListRows,
  type CustomerListSource,
  type KeptListEntries,
} from '../balances/customer-list-rows';
import { customerListAhead } from './load-customer-list';

/** They outlive the screen, so that it opens at once the next time. */
const keptEntries: KeptListEntries = new Map();

export const indexCustomerList = whileSameRows(
  ({ source, locale }: { source: CustomerListSource; locale: UiLocale }) =>
    buildCustomerListRows(source, locale, keptEntries),
);

const preparedAtOnce = 50;

/** Works out what everybody owes before anybody asks, a few customers at a time, so that no tap has to wait. */
export async function prepareCustomerList(locale: UiLocale): Promise<void> {
  const { source } = await customerListAhead.renew();
  const { customers } = source;
  for (let from = 0; from < customers.length; from += preparedAtOnce) {
    await untilNobodyReads();
    const some = customers.slice(from, from + preparedAtOnce);
    buildCustomerListRows({ ...source, customers: some }, locale, keptEntries);
  }
  await untilNobodyReads();
  indexCustomerList({ source, locale });
}
