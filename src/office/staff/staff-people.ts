// What the staff screens say of a member of the business.

import { compareLocalizedLabels } from '../../domain/format/collation';
import { formatDate, formatTime } from '../../domain/format/dates';
import type { StaffStoreSummary, StaffUser } from '../../domain/records/staff';
import type { UiLocale } from '../../domain/text/translate';

export function staffInitial(displayName: string): string {
  const [first = '?'] = displayName.trim();
  return first.toLocaleUpperCase();
}

export function formatStaffTimestamp(instant: number, locale: UiLocale): string {
  return `${formatDate(instant, locale)} · ${formatTime(instant)}`;
}

/** The owners first, everybody by name. */
export function sortStaffUsers(users: readonly StaffUser[], locale: UiLocale): StaffUser[] {
  const rank = ({ role }: StaffUser) => (role === 'owner' ? 0 : 1);
  return users.toSorted(
    (left, right) =>
      rank(left) - rank(right) ||
      compareLocalizedLabels({
        left: left.displayName,
        right: right.displayName,
        leftStableKey: left.membershipId,
        rightStableKey: right.membershipId,
        locale,
      }),
  );
}

export function activeStoresOf(stores: readonly StaffStoreSummary[]): StaffStoreSummary[] {
  return stores.filter(({ status }) => status === 'active');
}

/** The active store that a seller goes to unless somebody chooses another. */
export function defaultSellerStoreChoice(
  member: Pick<StaffUser, 'activeStoreAssignment'> | null,
  activeStores: readonly StaffStoreSummary[],
): string | null {
  const assigned = activeStores.find(({ id }) => id === member?.activeStoreAssignment?.storeId);
  const only = activeStores.length === 1 ? activeStores[0] : undefined;
  return (assigned ?? only)?.id ?? null;
}
