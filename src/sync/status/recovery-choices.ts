import type { SyncMutation } from '../../domain/commands/sync-records';
import { formatNumber } from '../../domain/format/numbers';
import type { UiLocale } from '../../domain/text/translate';
import { awaitsEdit, isFailed, isLeftByColleague, isOverdue } from '../queue/mutations';
import { canResendManually, isOwnersWork, returnsToCart, returnsToForm } from '../queue/situation';
import { type AppShellTextKey, translateAppShellText } from './app-shell-texts';
import { cancelActionTexts, mutationUserExplanation, recoverySteps } from './failure-help';
import { isSaleNotReturn } from './sale-summary';
import {
  type HelpfulChoice,
  helpFor,
  type RecoveryHandlers,
  type RecoveryViewer,
  retryAfterRepair,
} from './situation-help';
import { rejectionBannerTitle } from './sync-status';
import type { UnresolvedMutationView } from './unresolved-mutations';

export interface RecoveryChoice {
  label: string;
  busyLabel: string;
  handler: keyof RecoveryHandlers;
}

/** Cannot be taken back, so it is asked for first. */
export interface ConfirmedRecoveryChoice extends RecoveryChoice {
  kind: 'cancel' | 'correct' | 'acknowledge';
  openLabel: string;
  question: string;
  dismissLabel: string;
}

export interface RecoveryGuide {
  /** One text, or several steps to take in turn. */
  instructions: string[];
  /** Null where nothing can be done before a question. */
  choice: RecoveryChoice | null;
  /** What was sold stands open again as a cart. */
  cartChoice: RecoveryChoice | null;
  confirmedChoice: ConfirmedRecoveryChoice | null;
}

export interface RecoveryRights {
  viewer: RecoveryViewer;
  canAcknowledgeManualReconciliation: boolean;
}

/** What the user may do about one command that the server has refused or never answers for. */
export function recoveryGuide(
  mutation: SyncMutation & Partial<Pick<UnresolvedMutationView, 'isSourceGone' | 'isOfFormerStore'>>,
  locale: UiLocale,
  { viewer, canAcknowledgeManualReconciliation }: RecoveryRights,
): RecoveryGuide {
  if (viewer === 'seller' && isOwnersWork(mutation)) return workForOwner(mutation, locale);
  const { choice, confirmedChoice } = helpFor(mutation);
  const { isSourceGone, isOfFormerStore } = mutation;
  const isCart = returnsToCart(mutation);
  if (isOfFormerStore && isCart && choice) return soldInFormerStore(mutation, locale);
  if (isSourceGone && isCart) return correctionTooLate(mutation, locale);
  const isTypedInForm = returnsToForm(mutation);
  if (isTypedInForm && confirmedChoice === 'discard') return correctionInForm(locale);
  const confirmed = isTypedInForm && confirmedChoice === 'cancel' ? 'correct' : confirmedChoice;
  const canConfirm = confirmed !== 'acknowledge' || canAcknowledgeManualReconciliation;
  return {
    instructions: recoverySteps(mutation, locale, viewer) ?? [
      confirmed === 'correct' && choice && !awaitsEdit(mutation)
        ? translateAppShellText(locale, 'appShell.sync.user.retryOrCorrect')
        : mutationUserExplanation(mutation, locale, canAcknowledgeManualReconciliation),
    ],
    choice: choice && choiceIn(locale, choice),
    cartChoice: isCart && !isOfFormerStore ? openingWith('onReopen', locale) : null,
    confirmedChoice: confirmed && canConfirm ? confirmedChoices[confirmed](mutation, locale) : null,
  };
}

const choiceIn = (locale: UiLocale, { label, busyLabel, handler }: HelpfulChoice): RecoveryChoice => ({
  label: translateAppShellText(locale, label),
  busyLabel: translateAppShellText(locale, busyLabel),
  handler,
});

/** Only as it was made does it still count where it was sold. */
function soldInFormerStore(mutation: SyncMutation, locale: UiLocale): RecoveryGuide {
  const guide = workForOwner(mutation, locale, ['appShell.sync.step.resendAfterFix']);
  return { ...guide, choice: choiceIn(locale, retryAfterRepair) };
}

function workForOwner(
  mutation: SyncMutation,
  locale: UiLocale,
  onceItIsDone: readonly AppShellTextKey[] = [],
): RecoveryGuide {
  const { action } = cancelActionTexts(mutation, locale);
  const steps = ['appShell.sync.step.tellOwner', ...onceItIsDone, 'appShell.sync.step.cancelIfDone'] as const;
  return {
    instructions: steps.map((step) => translateAppShellText(locale, step, { action })),
    choice: null,
    cartChoice: null,
    confirmedChoice: cancellation(mutation, locale),
  };
}

function correctionInForm(locale: UiLocale): RecoveryGuide {
  return {
    instructions: [translateAppShellText(locale, 'appShell.sync.user.correct')],
    choice: openingWith('onDiscard', locale),
    cartChoice: null,
    confirmedChoice: null,
  };
}

function openingWith(handler: RecoveryChoice['handler'], locale: UiLocale): RecoveryChoice {
  return {
    label: translateAppShellText(locale, 'appShell.sync.recovery.correct'),
    busyLabel: translateAppShellText(locale, 'appShell.sync.recovery.restoring'),
    handler,
  };
}

/** Somebody else has voided or corrected its sale: nothing can make it go through. */
function correctionTooLate(mutation: SyncMutation, locale: UiLocale): RecoveryGuide {
  const confirmedChoice = cancellation(mutation, locale);
  const action = confirmedChoice.openLabel;
  return {
    instructions: [translateAppShellText(locale, 'appShell.sync.user.correctionTooLate', { action })],
    choice: null,
    cartChoice: null,
    confirmedChoice,
  };
}

const confirmedChoices = {
  acknowledge: acknowledgement,
  cancel: cancellation,
  correct: correction,
  discard: restoration,
};

function acknowledgement(_: SyncMutation, locale: UiLocale): ConfirmedRecoveryChoice {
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

function restoration(mutation: SyncMutation, locale: UiLocale): ConfirmedRecoveryChoice {
  const text = (key: AppShellTextKey) => translateAppShellText(locale, key);
  return {
    kind: 'cancel',
    openLabel: text('appShell.sync.recovery.restoreServer'),
    question: text(helpFor(mutation).question ?? 'appShell.sync.recovery.restoreConfirm'),
    label: text('appShell.sync.recovery.restoreConfirmAction'),
    busyLabel: text('appShell.sync.recovery.restoring'),
    dismissLabel: text('appShell.sync.recovery.leave'),
    handler: 'onDiscard',
  };
}

function correction(_: SyncMutation, locale: UiLocale): ConfirmedRecoveryChoice {
  const text = (key: AppShellTextKey) => translateAppShellText(locale, key);
  return {
    kind: 'correct',
    openLabel: text('appShell.sync.recovery.correct'),
    question: text('appShell.sync.recovery.correctConfirm'),
    label: text('appShell.sync.recovery.correctConfirmAction'),
    busyLabel: text('appShell.sync.recovery.restoring'),
    dismissLabel: text('appShell.sync.recovery.leave'),
    handler: 'onCancel',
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
  return isSaleNotReturn(mutation.command) && canResendManually(mutation);
}

const reportingSteps: readonly AppShellTextKey[] = [
  'appShell.sync.step.tellOwner',
  'appShell.sync.step.ownerSupport',
];

/** Somebody else has to put it right, so he must hear of it first. */
export function mustBeReported(mutation: SyncMutation, viewer: RecoveryViewer): boolean {
  if (viewer === 'seller' && isOwnersWork(mutation)) return true;
  return helpFor(mutation).steps?.[viewer].some((step) => reportingSteps.includes(step)) ?? false;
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
  const needsOwner =
    viewer === 'seller' &&
    mutations.some((mutation) => helpFor(mutation).ownerTask || isOwnersWork(mutation));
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
