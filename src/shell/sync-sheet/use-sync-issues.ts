import { useEffect, useState } from 'react';
import type { SyncState } from '../../domain/commands/sync-records';
import type { UiLocale } from '../../domain/text/translate';
import { isFailed, needsDecision } from '../../sync/queue/mutations';
import {
  describeSyncStatus,
  shownSyncStatus,
  syncingMutationStatuses,
  syncStatusDotColor,
} from '../../sync/status/sync-status';
import { loadUnresolvedMutationsForDisplay } from '../../sync/status/unresolved-mutations';
import { useLiveQuery, whenScreenIsRead } from '../../ui/use-live-query';

interface SyncIssuesInput {
  locale: UiLocale;
  syncState: SyncState | null;
  /** Only the technical report needs them, and there can be many. */
  includePendingChanges: boolean;
}

/** What has not arrived at the server yet, newest first, and what the header says about it. */
export function useSyncIssues({ locale, syncState, includePendingChanges }: SyncIssuesInput) {
  // A day's queue takes as long to read as the screen, which goes first.
  const [isDue, setDue] = useState(false);
  useEffect(() => whenScreenIsRead(() => setDue(true), 3_000), []);
  const unresolved =
    useLiveQuery(
      () => (isDue ? loadUnresolvedMutationsForDisplay(includePendingChanges) : []),
      [isDue, includePendingChanges],
    ) ?? [];
  const failed = unresolved.filter(isFailed);
  const syncingCount = unresolved.filter(({ status }) => syncingMutationStatuses.includes(status)).length;
  const status = shownSyncStatus(syncState);
  return {
    unresolved,
    failed,
    undecided: unresolved.filter(needsDecision),
    syncingCount,
    label: describeSyncStatus(locale, status, syncingCount, failed.length),
    dotColor: syncStatusDotColor(status, unresolved.length, failed.length),
  };
}

export type SyncIssues = ReturnType<typeof useSyncIssues>;
