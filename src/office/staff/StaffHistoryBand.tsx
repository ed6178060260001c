import { formatNumber } from '../../domain/format/numbers';
import type { StaffAuditAction, StaffAuditEvent, StaffUser } from '../../domain/records/staff';
import { Badge } from '../../ui/Badge';
import { Band } from '../../ui/Band';
import { ListRow } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import { type BusinessUsersTextKey, translateBusinessUsersText } from './business-users-texts';
import { formatStaffTimestamp } from './staff-people';

const staffAuditHistoryLimit = 8;

const actionKeys: Record<StaffAuditAction, BusinessUsersTextKey> = {
  'seller-created': 'mobileBusinessUsers.history.action.sellerCreated',
  'seller-store-moved': 'mobileBusinessUsers.history.action.storeMoved',
  'seller-deactivated': 'mobileBusinessUsers.history.action.sellerDeactivated',
  'seller-reactivated': 'mobileBusinessUsers.history.action.sellerReactivated',
  'seller-password-reset': 'mobileBusinessUsers.history.action.passwordReset',
  'staff-display-name-updated': 'mobileBusinessUsers.history.action.nameUpdated',
};

interface StaffHistoryBandProps {
  /** The newest first, as the server sends them. */
  events: readonly StaffAuditEvent[];
  users: readonly StaffUser[];
}

export function StaffHistoryBand({ events, users }: StaffHistoryBandProps) {
  const t = useText(translateBusinessUsersText);
  const { locale } = useLocale();
  const nameOf = ({ targetMembershipId }: StaffAuditEvent) =>
    users.find(({ membershipId }) => membershipId === targetMembershipId)?.displayName ??
    t('mobileBusinessUsers.history.employeeFallback');
  return (
    <Band
      divided
      title={t('mobileBusinessUsers.history.title')}
      note={<Badge>{formatNumber(events.length, locale)}</Badge>}
    >
      <ol className="divide-y divide-line">
        {events.slice(0, staffAuditHistoryLimit).map((event) => (
          <li key={event.id}>
            <ListRow>
              <div>
                <span className="font-semibold">{nameOf(event)}</span> · {t(actionKeys[event.action])}
              </div>
              <div className="text-small text-ink-muted">{formatStaffTimestamp(event.createdAt, locale)}</div>
            </ListRow>
          </li>
        ))}
      </ol>
    </Band>
  );
}
