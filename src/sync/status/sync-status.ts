import type { MutationStatus, SyncMutation, SyncState, SyncStatus } from '../../domain/commands/sync-records';
import { syncDatabaseEpochChangedCode, syncGenerationChangedCode } from '../../domain/commands/wire';
import { formatNumber } from '../../domain/format/numbers';
import type { UiLocale } from '../../domain/text/translate';
import { unresolvedMutationStatuses } from '../../store/overlay';
import {
  colleagueCommandCode,
  failedMutationStatuses,
  interruptedCode,
  isLeftByColleague,
  manualReconciliationCode,
  reconciledCode,
  replayUnsupportedCode,
  scopeResetCode,
  supersededCode,
  unknownCommandCode,
} from '../queue/mutations';
import { type AppShellTextKey, translateAppShellText } from './app-shell-texts';
import { isSaleNotReturn } from './sale-summary';

/** These take care of themselves; the others need the user. */
export const syncingMutationStatuses: readonly MutationStatus[] = unresolvedMutationStatuses.filter(
  (status) => !failedMutationStatuses.includes(status),
);

/** Whoever reads "offline" looks for his connection, so it is said only when the server did not answer. */
export function shownSyncStatus(
  syncState: Pick<SyncState, 'status' | 'isServerReached'> | null | undefined,
): SyncStatus | undefined {
  return syncState?.status === 'offline' && syncState.isServerReached ? 'error' : syncState?.status;
}

export function describeSyncStatus(
  locale: UiLocale,
  syncStatus: SyncStatus | null | undefined,
  syncingCount: number,
  failedCount: number,
): string {
  const counted = (key: AppShellTextKey, count: number) =>
    translateAppShellText(locale, key, { count: formatNumber(count, locale) });
  if (failedCount > 0) return counted('appShell.sync.status.blockingCount', failedCount);
  if (syncStatus === 'error') return translateAppShellText(locale, 'appShell.sync.status.error');
  if (syncStatus === 'offline') return translateAppShellText(locale, 'appShell.sync.status.offline');
  if (syncingCount > 0) return counted('appShell.sync.status.syncingCount', syncingCount);
  if (syncStatus === 'syncing') return translateAppShellText(locale, 'appShell.sync.status.syncing');
  return translateAppShellText(locale, 'appShell.sync.status.current');
}

export function syncStatusDotColor(
  syncStatus: SyncStatus | null | undefined,
  unresolvedCount: number,
  failedCount: number,
): 'red' | 'amber' | 'green' {
  if (failedCount > 0 || syncStatus === 'offline' || syncStatus === 'error') return 'red';
  return unresolvedCount > 0 || syncStatus === 'syncing' ? 'amber' : 'green';
}

/** Names a list of refused commands, which has at least one. */
export function rejectionBannerTitle(mutations: readonly SyncMutation[], locale: UiLocale): string {
  if (mutations.every(isLeftByColleague)) {
    const count = formatNumber(mutations.length, locale);
    return translateAppShellText(locale, 'appShell.sync.banner.leftByColleague', { count });
  }
  const areSales = mutations.every(({ command }) => isSaleNotReturn(command));
  if (mutations.length > 1) {
    return translateAppShellText(
      locale,
      areSales ? 'appShell.sync.banner.manySalesRejected' : 'appShell.sync.banner.manyRejected',
      { count: formatNumber(mutations.length, locale) },
    );
  }
  if (areSales) return translateAppShellText(locale, 'appShell.sync.banner.saleRejected');
  const isReturn = mutations[0]?.command.type === 'sale.finalize';
  return translateAppShellText(
    locale,
    isReturn ? 'appShell.sync.banner.returnRejected' : 'appShell.sync.banner.oneRejected',
  );
}

const internalErrorKeys = new Map<string | null, AppShellTextKey>([
  [scopeResetCode, 'appShell.sync.internal.scopeReset'],
  [syncGenerationChangedCode, 'appShell.sync.internal.timelineReset'],
  [replayUnsupportedCode, 'appShell.sync.internal.restoreUnsupported'],
  [manualReconciliationCode, 'appShell.sync.internal.restoreManual'],
  [syncDatabaseEpochChangedCode, 'appShell.sync.internal.replayScheduled'],
  [unknownCommandCode, 'appShell.sync.internal.commandUnknown'],
  [colleagueCommandCode, 'appShell.sync.internal.leftByColleague'],
  [interruptedCode, 'appShell.sync.internal.interrupted'],
  [supersededCode, 'appShell.sync.internal.superseded'],
  [reconciledCode, 'appShell.sync.internal.manualReconciled'],
]);

/** The text of an error that this app found itself; null for the server's own. */
export function internalSyncErrorLabel({ lastErrorCode }: SyncMutation, locale: UiLocale): string | null {
  const key = internalErrorKeys.get(lastErrorCode);
  return key ? translateAppShellText(locale, key) : null;
}

const summaryKeys: Readonly<Partial<Record<MutationStatus, AppShellTextKey>>> = {
  conflict: 'appShell.sync.summary.manual',
  rejected: 'appShell.sync.summary.manual',
  queued: 'appShell.sync.summary.queued',
  pushing: 'appShell.sync.summary.pushing',
  acked_needs_pull: 'appShell.sync.summary.ackedNeedsPull',
  retryable: 'appShell.sync.summary.retryable',
  auth_blocked: 'appShell.sync.summary.authBlocked',
};

/** The server writes in Russian, so an Uzbek reader gets our words instead of its. */
export function mutationSummaryText(mutation: SyncMutation, locale: UiLocale): string {
  const ownLabel = internalSyncErrorLabel(mutation, locale);
  if (ownLabel) return ownLabel;
  if (mutation.lastErrorMessage && locale === 'ru') return mutation.lastErrorMessage;
  return translateAppShellText(locale, summaryKeys[mutation.status] ?? 'appShell.sync.summary.pending');
}
