import { sameNameTest } from '../../domain/records/names';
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
  const isSameName = sameNameTest(form.name);
  const isSameShop = sameNameTest(form.shopName);
  const phone = phoneDigitsOf(form.phone);
  if (form.name.trim() === '') return [];
  return rows.filter((row) => {
    if (phone.length >= minPhoneDigits && phoneDigitsOf(row.phone ?? '') === phone) return true;
    if (!isSameName(row.name)) return false;
    return form.shopName.trim() === ''
      ? phone === '' && !row.shopName && !row.phone
      : isSameShop(row.shopName ?? '');
  });
}
