import type { SyncMutation } from '../../domain/commands/sync-records';
import { formatNumber } from '../../domain/format/numbers';
import type { UiLocale } from '../../domain/text/translate';
import { canResendManually } from '../exchange/recovery';
import { isFailed, isLeftByColleague, isOverdue, needsManualReconciliation } from '../queue/mutations';
import { type AppShellTextKey, translateAppShellText } from './app-shell-texts';
import {
  cancelActionTexts,
  costIssueKind,
  mutationUserExplanation,
  type RecoveryViewer,
  recoverySteps,
} from './failure-help';
import { isSaleNotReturn } from './sale-summary';
import { rejectionBannerTitle } from './sync-status';

/** What the panel's buttons do, each for the command of this id. */
export interface RecoveryHandlers {
  onAcknowledge: (mutationId: string) => void;
  onDiscard: (mutationId: string) => void;
  onCancel: (mutationId: string) => void;
  onRecoverFromServer: (mutationId: string) => void;
  onRetry: (mutationId: string) => void;
  onSend: (mutationId: string) => void;
  onCheck: (mutationId: string) => void;
}

export interface RecoveryChoice {
  label: string;
  busyLabel: string;
  handler: keyof RecoveryHandlers;
}

/** Cannot be taken back, so it is asked for first. */
export interface ConfirmedRecoveryChoice extends RecoveryChoice {
  kind: 'cancel' | 'acknowledge';
  openLabel: string;
  question: string;
  dismissLabel: string;
}

export interface RecoveryGuide {
  /** One text, or several steps to take in turn. */
  instructions: string[];
  choice: RecoveryChoice;
  confirmedChoice: ConfirmedRecoveryChoice | null;
}

export interface RecoveryRights {
  viewer: RecoveryViewer;
  canAcknowledgeManualReconciliation: boolean;
}

/** What the user may do about one command that the server has refused or never answers for. */
export function recoveryGuide(
  mutation: SyncMutation,
  locale: UiLocale,
  { viewer, canAcknowledgeManualReconciliation }: RecoveryRights,
): RecoveryGuide {
  const text = (key: AppShellTextKey) => translateAppShellText(locale, key);
  const restoring = text('appShell.sync.recovery.restoring');
  if (needsManualReconciliation(mutation)) {
    return {
      instructions: [
        text(
          canAcknowledgeManualReconciliation
            ? 'appShell.sync.recovery.ownerInstruction'
            : 'appShell.sync.recovery.sellerInstruction',
        ),
      ],
      choice: {
        label: text('appShell.sync.recovery.checkAndRestore'),
        busyLabel: text('appShell.sync.recovery.checkingServer'),
        handler: 'onRecoverFromServer',
      },
      confirmedChoice: canAcknowledgeManualReconciliation ? acknowledgement(locale) : null,
    };
  }
  if (isOverdue(mutation)) {
    return {
      instructions: [mutationUserExplanation(mutation, locale)],
      choice: {
        label: text('appShell.sync.recovery.check'),
        busyLabel: text('appShell.sync.recovery.checkingServer'),
        handler: 'onCheck',
      },
      confirmedChoice: null,
    };
  }
  if (isLeftByColleague(mutation)) {
    return {
      instructions: [mutationUserExplanation(mutation, locale)],
      choice: {
        label: text('appShell.sync.recovery.send'),
        busyLabel: text('appShell.sync.recovery.sending'),
        handler: 'onSend',
      },
      confirmedChoice: cancellation(mutation, locale),
    };
  }
  if (!canResendManually(mutation)) {
    return {
      instructions: [mutationUserExplanation(mutation, locale)],
      choice: {
        label: text('appShell.sync.recovery.restoreServer'),
        busyLabel: restoring,
        handler: 'onDiscard',
      },
      confirmedChoice: null,
    };
  }
  const steps = recoverySteps(mutation, locale, viewer);
  return {
    instructions: steps ?? [mutationUserExplanation(mutation, locale)],
    choice: {
      label: text(
        steps ? 'appShell.sync.recovery.retryAfterRepair' : 'appShell.sync.recovery.refreshAndRetry',
      ),
      busyLabel: restoring,
      handler: 'onRetry',
    },
    confirmedChoice: cancellation(mutation, locale),
  };
}

function acknowledgement(locale: UiLocale): ConfirmedRecoveryChoice {
  const text = (key: AppShellTextKey) => translateAppShellText(locale, key);
  return {
    kind: 'acknowledge',
    openLabel: text('appShell.sync.recovery.manual'),
    question: text('appShell.sync.recovery.confirmInstruction'),
    label: text('appShell.sync.recovery.confirm'),
    busyLabel: text('appShell.sync.recovery.confirming'),
    dismissLabel: text('appShell.sync.recovery.cancel'),
    handler: 'onAcknowledge',
  };
}

function cancellation(mutation: SyncMutation, locale: UiLocale): ConfirmedRecoveryChoice {
  const text = (key: AppShellTextKey) => translateAppShellText(locale, key);
  const { action, confirm } = cancelActionTexts(mutation, locale);
  return {
    kind: 'cancel',
    openLabel: action,
    question: confirm,
    label: text('appShell.sync.recovery.cancelConfirmAction'),
    busyLabel: text('appShell.sync.recovery.cancelling'),
    dismissLabel: text('appShell.sync.recovery.cancelKeep'),
    handler: 'onCancel',
  };
}

export function isResendableSale(mutation: SyncMutation): boolean {
  return isSaleNotReturn(mutation.command) && canResendManually(mutation) && !isLeftByColleague(mutation);
}

export interface RecoveryHeadline {
  eyebrow: string;
  title: string;
  description: string;
}

/** What stands over these commands, of which there is at least one. */
export function recoveryHeadline(
  mutations: readonly SyncMutation[],
  locale: UiLocale,
  viewer: RecoveryViewer,
): RecoveryHeadline {
  const needsOwner = viewer === 'seller' && mutations.some((mutation) => costIssueKind(mutation) !== 'other');
  return {
    eyebrow: translateAppShellText(
      locale,
      needsOwner ? 'appShell.sync.recovery.ownerHelp' : 'appShell.sync.recovery.eyebrow',
    ),
    title: headlineTitle(mutations, locale),
    description: translateAppShellText(locale, headlineDescriptionKey(mutations)),
  };
}

/** Whether an unanswered command was saved nobody knows, so it is not counted among those that were not. */
function headlineTitle(mutations: readonly SyncMutation[], locale: UiLocale): string {
  const refused = mutations.filter(isFailed);
  if (refused.length > 0) return rejectionBannerTitle(refused, locale);
  const count = formatNumber(mutations.length, locale);
  return translateAppShellText(locale, 'appShell.sync.recovery.overdueTitle', { count });
}

function headlineDescriptionKey(mutations: readonly SyncMutation[]): AppShellTextKey {
  if (mutations.every(isOverdue)) return 'appShell.sync.recovery.overdue';
  if (mutations.every(isLeftByColleague)) return 'appShell.sync.recovery.leftByColleague';
  if (!mutations.every(isResendableSale)) return 'appShell.sync.recovery.description';
  return mutations.length === 1
    ? 'appShell.sync.recovery.saleKeptOne'
    : 'appShell.sync.recovery.saleKeptMany';
}
