import { useMemo } from 'react';
import { capabilitiesForRole, type RoleCapabilities, resolveSessionRole } from './roles';
import { useOptionalSyncContext } from './SyncProvider';

export function useCurrentCapabilities(): RoleCapabilities {
  const sync = useOptionalSyncContext();
  const role = resolveSessionRole(sync?.session, sync?.remoteEnabled ?? false);
  return useMemo(() => capabilitiesForRole(role), [role]);
}
