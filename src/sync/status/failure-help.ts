import type { SyncMutation } from '../../domain/commands/sync-records';
import { formatTime } from '../../domain/format/dates';
import type { UiLocale } from '../../domain/text/translate';
import { isRestoreReplay, missingGround } from '../queue/mutations';
import {
  costIssueItems,
  hasHistoricalCostIssue,
  isPurchaseModeRefusal,
  missingCostItems,
  missingStockItems,
} from '../queue/server-explanations';
import { cargoKeyPrefix } from '../queue/situation';
import { type AppShellTextKey, translateAppShellText } from './app-shell-texts';
import { joinFacts } from './card-writer';
import { describeMutationForDisplay, firstItemSummary } from './mutation-card';
import { isSaleNotReturn } from './sale-summary';
import { helpFor, type RecoveryViewer } from './situation-help';
import { internalSyncErrorLabel } from './sync-status';

const isAwaitingServerData = ({ authoritativeRefreshAt }: SyncMutation) =>
  (authoritativeRefreshAt ?? null) === null;

/** Why the server refused, or that it does not answer. */
export function rejectionCauseText(mutation: SyncMutation, locale: UiLocale): string {
  const known = knownCauseText(mutation, locale);
  if (known !== null) return known;
  const message = mutation.lastErrorMessage?.trim() ?? '';
  if (message !== '' && locale === 'ru') return message;
  return translateAppShellText(
    locale,
    mutation.status === 'conflict' ? 'appShell.sync.cause.conflict' : 'appShell.sync.cause.rejected',
  );
}

/** What the server said, where an Uzbek screen leaves it out: whoever is sent a report may read Russian. */
export function unshownServerWords(mutation: SyncMutation, locale: UiLocale): string | null {
  const isShown = locale === 'ru' || knownCauseText(mutation, locale) !== null;
  return isShown ? null : mutation.lastErrorMessage?.trim() || null;
}

function knownCauseText(mutation: SyncMutation, locale: UiLocale): string | null {
  const { cause } = helpFor(mutation);
  if (cause) return translateAppShellText(locale, cause, { record: awaitedNames(mutation, locale) });
  const ownLabel = internalSyncErrorLabel(mutation, locale);
  if (ownLabel) return ownLabel;
  const message = mutation.lastErrorMessage?.trim() ?? '';
  if (hasHistoricalCostIssue(mutation)) {
    const items = costIssueItems(message);
    return items === null
      ? translateAppShellText(locale, 'appShell.sync.cause.historical')
      : translateAppShellText(locale, 'appShell.sync.cause.historicalItems', { items });
  }
  const withoutCost = missingCostItems(message);
  if (withoutCost !== null) {
    return translateAppShellText(locale, 'appShell.sync.cause.missingCostItems', { items: withoutCost });
  }
  const items = missingStockItems(message);
  return items === null
    ? null
    : translateAppShellText(locale, 'appShell.sync.cause.missingStockItems', { items });
}

function awaitedNames(mutation: SyncMutation, locale: UiLocale): string {
  const cargo = translateAppShellText(locale, 'appShell.sync.command.cargo');
  const edits = Object.entries(mutation.awaitedEdits ?? {}).map(([key, names]) =>
    joinFacts([key.startsWith(cargoKeyPrefix) && cargo, names]),
  );
  return edits.length > 0 ? edits.join(', ') : missingGround(mutation);
}

/** What a helper who reads the technical report should know of this command. */
export function mutationHintText(mutation: SyncMutation, locale: UiLocale): string | null {
  const text = (key: AppShellTextKey) => translateAppShellText(locale, key);
  if (isRestoreReplay(mutation)) return text('appShell.sync.hint.restoreReplay');
  switch (mutation.status) {
    case 'retryable':
      return mutation.nextRetryAt === null
        ? text('appShell.sync.hint.autoRetry')
        : translateAppShellText(locale, 'appShell.sync.hint.nextRetry', {
            time: formatTime(mutation.nextRetryAt),
          });
    case 'auth_blocked':
      return text('appShell.sync.hint.login');
    case 'acked_needs_pull':
      return text('appShell.sync.hint.nextPull');
    case 'conflict':
    case 'rejected':
      return refusalHint(mutation, locale);
    default:
      return null;
  }
}

function refusalHint(mutation: SyncMutation, locale: UiLocale): string {
  if (isPurchaseModeRefusal(mutation)) {
    return translateAppShellText(locale, 'appShell.sync.hint.purchaseMode');
  }
  const isAwaiting = isAwaitingServerData(mutation);
  if (mutation.command.type === 'purchase.receive') {
    return translateAppShellText(
      locale,
      isAwaiting ? 'appShell.sync.hint.receivePending' : 'appShell.sync.hint.receiveRecovered',
      { context: describeMutationForDisplay(mutation, locale).itemLabels[0] ?? '' },
    );
  }
  return translateAppShellText(
    locale,
    isAwaiting ? 'appShell.sync.hint.rejectedPending' : 'appShell.sync.hint.rejectedRecovered',
  );
}

/** What to do about a command for which there are no steps. */
export function mutationUserExplanation(
  mutation: SyncMutation,
  locale: UiLocale,
  canAcknowledgeManualReconciliation: boolean,
): string {
  const { advice, ownerAdvice = advice } = helpFor(mutation);
  const { action } = cancelActionTexts(mutation, locale);
  const key = canAcknowledgeManualReconciliation ? ownerAdvice : advice;
  return translateAppShellText(locale, key, { action });
}

export interface CancelActionTexts {
  action: string;
  confirm: string;
}

export function cancelActionTexts({ command }: SyncMutation, locale: UiLocale): CancelActionTexts {
  const texts = (action: AppShellTextKey, confirm: AppShellTextKey) => ({
    action: translateAppShellText(locale, action),
    confirm: translateAppShellText(locale, confirm),
  });
  if (command.type === 'sale.replace') {
    return texts('appShell.sync.recovery.cancelCorrection', 'appShell.sync.recovery.cancelCorrectionConfirm');
  }
  if (command.type !== 'sale.finalize') {
    return texts('appShell.sync.recovery.cancelOperation', 'appShell.sync.recovery.cancelOperationConfirm');
  }
  return isSaleNotReturn(command)
    ? texts('appShell.sync.recovery.cancelSale', 'appShell.sync.recovery.cancelSaleConfirm')
    : texts('appShell.sync.recovery.cancelReturn', 'appShell.sync.recovery.cancelReturnConfirm');
}

/** The way out for a sale refused for cost, which only the owner or the support can mend. */
export function recoverySteps(
  mutation: SyncMutation,
  locale: UiLocale,
  viewer: RecoveryViewer,
): string[] | null {
  const { steps } = helpFor(mutation);
  if (!steps) return null;
  const { action } = cancelActionTexts(mutation, locale);
  const items = itemsWithoutCost(mutation, locale);
  return steps[viewer].map((step) => translateAppShellText(locale, step, { action, items }));
}

export function ownerReportNeedText(mutation: SyncMutation, locale: UiLocale): string | null {
  const { ownerTask } = helpFor(mutation);
  return ownerTask
    ? translateAppShellText(locale, ownerTask, { items: itemsWithoutCost(mutation, locale) })
    : null;
}

function itemsWithoutCost(mutation: SyncMutation, locale: UiLocale): string {
  return costIssueItems(mutation.lastErrorMessage ?? '') ?? firstItemSummary(mutation, locale);
}
