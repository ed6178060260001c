/*
 * Shows the staff directory to an owner whose session is tied to a business on the server, and a
 * short explanation to an owner without that.
 */
import { useSyncContext } from '../../session/SyncProvider';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { Band } from '../../ui/Band';
import { useText } from '../../ui/use-text';
import { translateBusinessUsersText } from './business-users-texts';
import { StaffDirectoryBands } from './StaffDirectoryBands';

/** Who can get in, and where he sells: only the server knows, so the demo has nothing to show here. */
export function StaffAdministrationSection() {
  const t = useText(translateBusinessUsersText);
  const { isOwner } = useCurrentCapabilities();
  const { session, remoteEnabled } = useSyncContext();
  // Stays below the hooks, which must run on every render, whatever the role.
  if (!isOwner) return null;
  const user = session?.user;
  // Keying by business id remounts the directory when the business changes, so no state carries
  // over. An empty business name also gets the fallback, which ?? would let through.
  if (remoteEnabled && user?.businessId) {
    return (
      <StaffDirectoryBands
        key={user.businessId}
        businessName={user.businessDisplayName || t('mobileBusinessUsers.access.currentBusiness')}
      />
    );
  }
  return (
    <Band title={t('mobileBusinessUsers.header.title')} padded>
      <p className="text-pretty text-ink-muted">
        {remoteEnabled
          ? t('mobileBusinessUsers.access.businessMissingDescription')
          : `${t('mobileBusinessUsers.access.remoteRequiredDescription')} ${t('mobileBusinessUsers.access.remoteRequiredHint')}`}
      </p>
    </Band>
  );
}
