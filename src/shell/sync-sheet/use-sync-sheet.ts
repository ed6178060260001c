import { useState } from 'react';
import { useSyncContext } from '../../session/SyncProvider';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { loadUnresolvedMutations } from '../../sync/queue/mutation-store';
import { needsDecision } from '../../sync/queue/mutations';
import { useLocale } from '../../ui/LocaleProvider';
import { useStateUntil } from '../../ui/use-state-until';
import { useRecovery } from './use-recovery';
import { useReports } from './use-reports';
import { useSyncIssues } from './use-sync-issues';

interface SyncSheetInput {
  path: string;
  storeName: string | null;
  /** Another sheet is open, which a refused command must not push aside. */
  isHeldBack: boolean;
}

export function useSyncSheet({ path, storeName, isHeldBack }: SyncSheetInput) {
  const { locale } = useLocale();
  const { remoteEnabled, syncState } = useSyncContext();
  const { isOwner } = useCurrentCapabilities();
  const [isOpen, setOpen] = useStateUntil(path, false);
  const [announcedId, setAnnouncedId] = useState<string | null>(null);
  const issues = useSyncIssues({ locale, syncState, includePendingChanges: isOpen });
  const recovery = useRecovery(path, isOwner, closeWhenAllIsDecided);
  const reports = useReports(path, issues, storeName);

  // A refused command must not go unnoticed: the sheet opens by itself, once for each.
  const newestFailedId = issues.failed[0]?.id;
  if (remoteEnabled && (isOpen || !isHeldBack) && newestFailedId && newestFailedId !== announcedId) {
    setAnnouncedId(newestFailedId);
    setOpen(true);
  }

  async function closeWhenAllIsDecided() {
    if (!(await loadUnresolvedMutations()).some(needsDecision)) setOpen(false);
  }

  return {
    isOpen: isOpen && remoteEnabled,
    issues,
    recovery,
    reports,
    open: () => setOpen(true),
    close: () => setOpen(false),
  };
}

export type SyncSheetState = ReturnType<typeof useSyncSheet>;
