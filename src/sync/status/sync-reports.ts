import type { SyncState } from '../../domain/commands/sync-records';
import { formatDate, formatTime } from '../../domain/format/dates';
import { businessTimeZone } from '../../domain/format/days';
import { formatNumber } from '../../domain/format/numbers';
import type { UiLocale } from '../../domain/text/translate';
import { type AppShellTextKey, translateAppShellText } from './app-shell-texts';
import { affectedAreasText, mutationStatusLabel } from './command-labels';
import { commandTypeLabel } from './command-words';
import {
  mutationHintText,
  ownerReportNeedText,
  rejectionCauseText,
  unshownServerWords,
} from './failure-help';
import { describeMutationForDisplay, mutationOccurredAt } from './mutation-card';
import type { RecoveryViewer } from './situation-help';
import { mutationSummaryText, rejectionBannerTitle } from './sync-status';
import type { UnresolvedMutationView } from './unresolved-mutations';

export interface SyncDiagnosticsInput {
  locale: UiLocale;
  syncStatusLabel: string;
  syncState: SyncState | null | undefined;
  /** With their pending changes, newest first. */
  unresolvedMutations: readonly UnresolvedMutationView[];
  appVersionCode: number | null;
  generatedAt?: number;
}

/** For the support: the state of the synchronization and every command that is not through yet. */
export function buildSyncDiagnosticsReport({
  locale,
  syncStatusLabel,
  syncState,
  unresolvedMutations,
  appVersionCode,
  generatedAt = Date.now(),
}: SyncDiagnosticsInput): string {
  const text = (key: AppShellTextKey) => translateAppShellText(locale, key);
  const line = (key: AppShellTextKey, value: string) => translateAppShellText(locale, key, { value });
  const unknown = text('appShell.sync.report.unknown');
  const count = unresolvedMutations.length;
  const lines = [
    text('appShell.sync.report.title'),
    line('appShell.sync.report.generated', timeStamp(generatedAt, locale)),
    translateAppShellText(locale, 'appShell.sync.report.timezone', { timezone: businessTimeZone }),
    line(
      'appShell.sync.report.appVersion',
      appVersionCode !== null && appVersionCode > 0 ? formatNumber(appVersionCode, locale) : unknown,
    ),
    line('appShell.sync.report.status', syncStatusLabel),
  ];
  if (syncState) {
    lines.push(
      line('appShell.sync.report.device', syncState.deviceId),
      line('appShell.sync.report.cursor', String(syncState.lastCursor)),
      line('appShell.sync.report.businessGeneration', syncState.businessGeneration ?? unknown),
      line('appShell.sync.report.databaseEpoch', syncState.databaseEpoch ?? unknown),
      line('appShell.sync.report.lastSync', timeStampOrNone(syncState.lastSyncAt, locale)),
    );
    if (syncState.errorMessage) lines.push(line('appShell.sync.report.lastError', syncState.errorMessage));
  }
  lines.push(
    count === 0
      ? text('appShell.sync.report.noPending')
      : translateAppShellText(locale, 'appShell.sync.report.pendingCount', {
          count: formatNumber(count, locale),
        }),
    ...unresolvedMutations.flatMap((mutation) => diagnosticsOfMutation(mutation, locale)),
  );
  return lines.join('\n');
}

function diagnosticsOfMutation(mutation: UnresolvedMutationView, locale: UiLocale): string[] {
  const { command, lastErrorCode, authoritativeRefreshAt, nextRetryAt } = mutation;
  const line = (key: AppShellTextKey, value: string) => translateAppShellText(locale, key, { value });
  const optionalLine = (key: AppShellTextKey, value: string | null) =>
    value === null ? [] : [line(key, value)];
  return [
    '',
    `${commandTypeLabel(command, locale)} — ${mutationStatusLabel(mutation.status, locale)}`,
    `Mutation ID: ${mutation.id}`,
    `Command ID: ${command.commandId}`,
    `Command device ID: ${command.deviceId}`,
    line('appShell.sync.report.message', mutationSummaryText(mutation, locale)),
    ...optionalLine('appShell.sync.report.serverWords', unshownServerWords(mutation, locale)),
    ...optionalLine('appShell.sync.report.code', lastErrorCode),
    line('appShell.sync.report.created', timeStamp(mutation.createdAt, locale)),
    translateAppShellText(locale, 'appShell.sync.report.attempts', {
      count: formatNumber(mutation.attemptCount, locale),
    }),
    line('appShell.sync.report.lastAttempt', timeStampOrNone(mutation.lastAttemptAt, locale)),
    line(
      'appShell.sync.report.authoritativeRecovery',
      authoritativeRefreshAt
        ? timeStamp(authoritativeRefreshAt, locale)
        : translateAppShellText(locale, 'appShell.sync.report.notFinished'),
    ),
    line('appShell.sync.report.baseVersion', timeStampOrNone(command.baseUpdatedAt, locale)),
    ...optionalLine(
      'appShell.sync.report.nextRetry',
      nextRetryAt === null ? null : timeStamp(nextRetryAt, locale),
    ),
    ...optionalLine('appShell.sync.report.hint', mutationHintText(mutation, locale)),
    ...optionalLine('appShell.sync.report.affected', affectedAreasText(mutation.pendingChanges, locale)),
  ];
}

/** In universal time for the logs of the server, and as the shop's clock showed it. */
function timeStamp(instant: number, locale: UiLocale): string {
  return `${new Date(instant).toISOString()} (${localTime(instant, locale)}, ${businessTimeZone})`;
}

function timeStampOrNone(instant: number | null, locale: UiLocale): string {
  return instant === null
    ? translateAppShellText(locale, 'appShell.sync.report.none')
    : timeStamp(instant, locale);
}

function localTime(instant: number, locale: UiLocale): string {
  return `${formatDate(instant, locale)} ${formatTime(instant)}`;
}

export interface OwnerReportInput {
  locale: UiLocale;
  /** The refused ones, at least one. */
  mutations: readonly UnresolvedMutationView[];
  storeLabel: string | null;
  senderName: string | null;
  senderRole: RecoveryViewer;
}

/** For a chat with the owner: what was not saved, why, and what is needed. */
export function buildRejectedSalesOwnerReport({
  locale,
  mutations,
  storeLabel,
  senderName,
  senderRole,
}: OwnerReportInput): string {
  const store = storeLabel?.trim();
  const name = senderName?.trim();
  const senderKey =
    senderRole === 'owner' ? 'appShell.sync.ownerReport.owner' : 'appShell.sync.ownerReport.seller';
  const origin = [
    store ? translateAppShellText(locale, 'appShell.sync.ownerReport.store', { store }) : null,
    name ? translateAppShellText(locale, senderKey, { name }) : null,
  ];
  const oldestFirst = mutations.toSorted(
    (left, right) => mutationOccurredAt(left) - mutationOccurredAt(right),
  );
  return [
    rejectionBannerTitle(mutations, locale),
    ...presentTexts([presentTexts(origin).join(' · ')]),
    ...oldestFirst.flatMap((mutation, index) =>
      linesOfRefusal(mutation, mutations.length > 1 ? `${index + 1}. ` : '', locale),
    ),
  ].join('\n');
}

function linesOfRefusal(mutation: UnresolvedMutationView, position: string, locale: UiLocale): string[] {
  const card = describeMutationForDisplay(mutation, locale);
  const need = ownerReportNeedText(mutation, locale);
  const serverWords = unshownServerWords(mutation, locale);
  const text = translateAppShellText;
  return [
    '',
    `${position}${card.heading} — ${localTime(card.occurredAt, locale)}`,
    ...presentTexts([
      card.customerLabel,
      ...card.itemLabels,
      card.moreItemsLabel,
      card.totalLabel && text(locale, 'appShell.sync.detail.total', { amount: card.totalLabel }),
      card.paymentLabel,
      text(locale, 'appShell.sync.ownerReport.reason', { value: rejectionCauseText(mutation, locale) }),
      serverWords && text(locale, 'appShell.sync.report.serverWords', { value: serverWords }),
      need && text(locale, 'appShell.sync.ownerReport.need', { value: need }),
      text(locale, 'appShell.sync.ownerReport.supportCode', { code: mutation.command.commandId.slice(0, 8) }),
    ]),
  ];
}

function presentTexts(texts: readonly (string | null)[]): string[] {
  return texts.filter((text) => text !== null).filter((text) => text !== '');
}
