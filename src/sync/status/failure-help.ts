import type { SyncMutation } from '../../domain/commands/sync-records';
import { formatTime } from '../../domain/format/dates';
import type { UiLocale } from '../../domain/text/translate';
import { isLeftByColleague, isOverdue, unknownCommandCode } from '../queue/mutations';
import { type AppShellTextKey, translateAppShellText } from './app-shell-texts';
import { commandQuantityContext } from './command-labels';
import { firstItemSummary } from './mutation-card';
import { isSaleNotReturn } from './sale-summary';
import { internalSyncErrorLabel } from './sync-status';

// The server explains its refusals in Russian sentences only. These are the ones whose remedy we know.
const historicalCostPattern = /парти[яи] без себестоимости/iu;
const historicalCostItemsPattern = /партии без себестоимости по позициям (.+?)\.\s*(?:Сначала|$)/iu;
const missingCostItemsPattern = /укажите текущую себестоимость по позициям (.+?)\.\s*$/iu;
const purchaseModeRefusalPhrases = [
  'Нельзя менять поставщика, режим или дату закупки',
  'Нельзя менять режим у закупки',
];

export type CostIssueKind = 'cost-history' | 'cost-missing' | 'other';
export type RecoveryViewer = 'owner' | 'seller';

/** Whether the server refused a sale because it cannot compute its profit. */
export function costIssueKind(mutation: SyncMutation): CostIssueKind {
  const { type } = mutation.command;
  if (mutation.restoreReplayRequired || (type !== 'sale.finalize' && type !== 'sale.replace')) return 'other';
  if (hasHistoricalCostIssue(mutation)) return 'cost-history';
  return missingCostItemsPattern.test(mutation.lastErrorMessage ?? '') ? 'cost-missing' : 'other';
}

/** Old receipts of the goods have no cost. */
export function hasHistoricalCostIssue({ lastErrorMessage }: SyncMutation): boolean {
  return historicalCostPattern.test(lastErrorMessage ?? '');
}

/** The goods that the server names in a refusal for cost. */
export function costIssueItems(message: string): string | null {
  return listedItems(historicalCostItemsPattern, message) ?? listedItems(missingCostItemsPattern, message);
}

function listedItems(pattern: RegExp, message: string): string | null {
  return pattern.exec(message)?.[1]?.trim() || null;
}

export function isPurchaseModeRefusal({ command, lastErrorMessage }: SyncMutation): boolean {
  return (
    command.type === 'purchase.save' &&
    purchaseModeRefusalPhrases.some((phrase) => lastErrorMessage?.includes(phrase))
  );
}

const isAwaitingServerData = ({ authoritativeRefreshAt }: SyncMutation) =>
  (authoritativeRefreshAt ?? null) === null;

/** Why the server refused, or that it does not answer. */
export function rejectionCauseText(mutation: SyncMutation, locale: UiLocale): string {
  if (isOverdue(mutation)) return translateAppShellText(locale, 'appShell.sync.cause.overdue');
  const ownLabel = internalSyncErrorLabel(mutation, locale);
  if (ownLabel) return ownLabel;
  const message = mutation.lastErrorMessage?.trim() ?? '';
  if (hasHistoricalCostIssue(mutation)) {
    const items = costIssueItems(message);
    return items === null
      ? translateAppShellText(locale, 'appShell.sync.cause.historical')
      : translateAppShellText(locale, 'appShell.sync.cause.historicalItems', { items });
  }
  const items = listedItems(missingCostItemsPattern, message);
  if (items !== null) return translateAppShellText(locale, 'appShell.sync.cause.missingCostItems', { items });
  if (message !== '' && locale === 'ru') return message;
  return translateAppShellText(
    locale,
    mutation.status === 'conflict' ? 'appShell.sync.cause.conflict' : 'appShell.sync.cause.rejected',
  );
}

/** What a helper who reads the technical report should know of this command. */
export function mutationHintText(mutation: SyncMutation, locale: UiLocale): string | null {
  const text = (key: AppShellTextKey) => translateAppShellText(locale, key);
  if (mutation.restoreReplayRequired) return text('appShell.sync.hint.restoreReplay');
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
      { context: commandQuantityContext(mutation.command, locale) ?? '' },
    );
  }
  return translateAppShellText(
    locale,
    isAwaiting ? 'appShell.sync.hint.rejectedPending' : 'appShell.sync.hint.rejectedRecovered',
  );
}

/** What to do about a refused command for which there are no steps. */
export function mutationUserExplanation(mutation: SyncMutation, locale: UiLocale): string {
  return translateAppShellText(locale, explanationKey(mutation));
}

function explanationKey(mutation: SyncMutation): AppShellTextKey {
  if (isOverdue(mutation)) return 'appShell.sync.user.overdue';
  if (isLeftByColleague(mutation)) return 'appShell.sync.user.leftByColleague';
  if (mutation.lastErrorCode === unknownCommandCode) return 'appShell.sync.user.unknown';
  const isAwaiting = isAwaitingServerData(mutation);
  switch (mutation.command.type) {
    case 'purchase.receive':
      return isAwaiting ? 'appShell.sync.user.receivePending' : 'appShell.sync.user.receiveRecovered';
    case 'sale.finalize':
    case 'sale.replace':
      if (mutation.lastErrorCode !== 'duplicate-sale') return 'appShell.sync.user.sale';
      return isAwaiting ? 'appShell.sync.user.duplicatePending' : 'appShell.sync.user.duplicateRecovered';
    default:
      return isAwaiting ? 'appShell.sync.user.pending' : 'appShell.sync.user.recovered';
  }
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
  const kind = costIssueKind(mutation);
  if (kind === 'other') return null;
  const text = (key: AppShellTextKey) => translateAppShellText(locale, key);
  const { action } = cancelActionTexts(mutation, locale);
  const lastStep = translateAppShellText(locale, 'appShell.sync.step.cancelIfDone', { action });
  if (viewer === 'seller') {
    return [
      text('appShell.sync.step.keepSale'),
      text('appShell.sync.step.tellOwner'),
      text('appShell.sync.step.resendAfterFix'),
      lastStep,
    ];
  }
  const repair =
    kind === 'cost-history'
      ? text('appShell.sync.step.ownerSupport')
      : translateAppShellText(locale, 'appShell.sync.step.ownerSetCost', {
          items: itemsWithoutCost(mutation, locale),
        });
  return [repair, text('appShell.sync.step.ownerResend'), lastStep];
}

export function ownerReportNeedText(mutation: SyncMutation, locale: UiLocale): string | null {
  const kind = costIssueKind(mutation);
  if (kind === 'other') return null;
  return translateAppShellText(
    locale,
    kind === 'cost-history'
      ? 'appShell.sync.ownerReport.needCostHistory'
      : 'appShell.sync.ownerReport.needCostMissing',
    { items: itemsWithoutCost(mutation, locale) },
  );
}

function itemsWithoutCost(mutation: SyncMutation, locale: UiLocale): string {
  return costIssueItems(mutation.lastErrorMessage ?? '') ?? firstItemSummary(mutation, locale);
}
