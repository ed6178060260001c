import { useMemo } from 'react';
import type { StaffStoreSummary, StaffUser } from '../../domain/records/staff';
import { Badge } from '../../ui/Badge';
import { ButtonRow } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { LoadingShimmer } from '../../ui/loading';
import { useText } from '../../ui/use-text';
import { translateBusinessUsersText } from './business-users-texts';
import { StaffAvatar } from './StaffAvatar';
import { sortStaffUsers } from './staff-people';

interface StaffUserListProps {
  /** Undefined until they were loaded once. */
  users: readonly StaffUser[] | undefined;
  stores: readonly StaffStoreSummary[];
  isLoading: boolean;
  onSelect: (user: StaffUser) => void;
}

export function StaffUserList({ users, stores, isLoading, onSelect }: StaffUserListProps) {
  const t = useText(translateBusinessUsersText);
  const { locale } = useLocale();
  const sorted = useMemo(() => users && sortStaffUsers(users, locale), [users, locale]);
  if (!sorted) return isLoading ? <StaffPlaceholders /> : null;
  if (sorted.length === 0) {
    return <p className="px-4 py-3 text-pretty text-ink-muted">{t('mobileBusinessUsers.list.empty')}</p>;
  }

  const workplaceOf = ({ role, activeStoreAssignment }: StaffUser) =>
    role === 'owner'
      ? t('mobileBusinessUsers.list.role.owner')
      : (stores.find(({ id }) => id === activeStoreAssignment?.storeId)?.name ??
        t('mobileBusinessUsers.list.storeUnassigned'));

  return (
    <ul aria-label={t('mobileBusinessUsers.list.aria')} className="divide-y divide-line">
      {sorted.map((user) => (
        <li key={user.membershipId}>
          <ButtonRow onClick={() => onSelect(user)}>
            <span className="flex items-center gap-3">
              <StaffAvatar user={user} />
              <span className="min-w-0 flex-1">
                <span className="flex flex-wrap items-center gap-x-2">
                  <span className="font-semibold wrap-anywhere">{user.displayName}</span>
                  {!user.isActive && <Badge small>{t('mobileBusinessUsers.list.status.disabled')}</Badge>}
                </span>
                <span className="block text-small text-pretty wrap-anywhere text-ink-muted">
                  {user.email ?? t('mobileBusinessUsers.list.emailMissing')} · {workplaceOf(user)}
                </span>
              </span>
            </span>
          </ButtonRow>
        </li>
      ))}
    </ul>
  );
}

function StaffPlaceholders() {
  return (
    <div aria-hidden="true" className="divide-y divide-line">
      {[1, 2, 3].map((row) => (
        <div key={row} className="flex items-center gap-3 px-4 py-2">
          <LoadingShimmer className="size-10 rounded-full" />
          <div className="flex-1 space-y-2">
            <LoadingShimmer className="h-4 w-1/2 rounded-badge" />
            <LoadingShimmer className="h-3 w-3/4 rounded-badge" />
          </div>
        </div>
      ))}
    </div>
  );
}
