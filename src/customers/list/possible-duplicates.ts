import { normalizeSearchText } from '../../domain/records/names';
import type { CustomerListRow } from '../balances/customer-list-rows';
import { phoneDigitsOf } from '../customer-search';
import type { CustomerFields } from '../editing/customer-input';

type ComparedField = 'name' | 'shopName' | 'phone';

const minPhoneDigits = 7;

/** Who may be the customer that is being entered: the same phone, or the same name where nothing speaks against it. */
export function findPossibleDuplicates<Row extends Pick<CustomerListRow, ComparedField>>(
  rows: readonly Row[],
  form: Pick<CustomerFields, ComparedField>,
): Row[] {
  const name = normalizeSearchText(form.name);
  const shopName = normalizeSearchText(form.shopName);
  const phone = phoneDigitsOf(form.phone);
  if (name === '') return [];
  return rows.filter((row) => {
    if (phone.length >= minPhoneDigits && phoneDigitsOf(row.phone ?? '') === phone) return true;
    if (normalizeSearchText(row.name) !== name) return false;
    return shopName === ''
      ? phone === '' && !row.shopName && !row.phone
      : normalizeSearchText(row.shopName ?? '') === shopName;
  });
}
