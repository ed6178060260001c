import type { SyncMutation } from '../../domain/commands/sync-records';
import { type ResendableSituation, type Situation, situationOf } from '../queue/situation';
import type { AppShellTextKey } from './app-shell-texts';

export type RecoveryViewer = 'owner' | 'seller';

/** What the panel's buttons do, each for the command of this id. */
export interface RecoveryHandlers {
  onAcknowledge: (mutationId: string) => void;
  onDiscard: (mutationId: string) => void;
  onCancel: (mutationId: string) => void;
  onRecoverFromServer: (mutationId: string) => void;
  onRetry: (mutationId: string) => void;
  onSend: (mutationId: string) => void;
  onCheck: (mutationId: string) => void;
  onReopen: (mutationId: string) => void;
}

export interface HelpfulChoice<Handler = keyof RecoveryHandlers> {
  label: AppShellTextKey;
  busyLabel: AppShellTextKey;
  handler: Handler;
}

interface SituationHelp<Handler = keyof RecoveryHandlers> {
  /** Else its code tells it, or the server. */
  cause?: AppShellTextKey;
  advice: AppShellTextKey;
  /** Where the owner may also decide without the server's word. */
  ownerAdvice?: AppShellTextKey;
  /** To take in turn, in place of the advice. */
  steps?: Readonly<Record<RecoveryViewer, readonly AppShellTextKey[]>>;
  /** What the owner must do, for a message to him. */
  ownerTask?: AppShellTextKey;
  /** Null where nothing can be done before a question. */
  choice: HelpfulChoice<Handler> | null;
  /** Cannot be taken back, so it is asked for first. */
  confirmedChoice: 'cancel' | 'discard' | 'acknowledge' | null;
  /** Before the server's data are taken back, where what was refused can't be entered again first, or not as it was. */
  question?: AppShellTextKey;
}

const refreshAndRetry = {
  label: 'appShell.sync.recovery.refreshAndRetry',
  busyLabel: 'appShell.sync.recovery.restoring',
  handler: 'onRetry',
} as const;
export const retryAfterRepair = {
  ...refreshAndRetry,
  label: 'appShell.sync.recovery.retryAfterRepair',
} as const;

const refusedSale: SituationHelp<'onRetry'> = {
  advice: 'appShell.sync.user.retrySale',
  choice: refreshAndRetry,
  confirmedChoice: 'cancel',
};
const sellerStepsForCost = [
  'appShell.sync.step.keepSale',
  'appShell.sync.step.tellOwner',
  'appShell.sync.step.resendAfterFix',
  'appShell.sync.step.cancelIfDone',
] satisfies AppShellTextKey[];

/** Only what the queue lets go out again has a button for it. */
type HandlerIn<Name extends Situation> = Name extends ResendableSituation
  ? 'onRetry'
  : Exclude<keyof RecoveryHandlers, 'onRetry'>;

/** What is said and offered in each situation. */
const situationHelp: { readonly [Name in Situation]: SituationHelp<HandlerIn<Name>> } = {
  'caught-by-restore': {
    advice: 'appShell.sync.recovery.sellerInstruction',
    ownerAdvice: 'appShell.sync.recovery.ownerInstruction',
    choice: {
      label: 'appShell.sync.recovery.checkAndRestore',
      busyLabel: 'appShell.sync.recovery.checkingServer',
      handler: 'onRecoverFromServer',
    },
    confirmedChoice: 'acknowledge',
  },
  'never-answered': {
    cause: 'appShell.sync.cause.overdue',
    advice: 'appShell.sync.user.overdue',
    choice: {
      label: 'appShell.sync.recovery.check',
      busyLabel: 'appShell.sync.recovery.checkingServer',
      handler: 'onCheck',
    },
    confirmedChoice: null,
  },
  'left-by-colleague': {
    advice: 'appShell.sync.user.leftByColleague',
    choice: {
      label: 'appShell.sync.recovery.send',
      busyLabel: 'appShell.sync.recovery.sending',
      handler: 'onSend',
    },
    confirmedChoice: 'cancel',
  },
  'awaits-ground': {
    cause: 'appShell.sync.cause.awaitsGround',
    advice: 'appShell.sync.user.awaitsGround',
    choice: null,
    confirmedChoice: 'cancel',
  },
  'awaits-edit': {
    cause: 'appShell.sync.cause.awaitsGround',
    advice: 'appShell.sync.user.awaitsEdit',
    choice: refreshAndRetry,
    confirmedChoice: 'cancel',
  },
  'unknown-to-server': {
    advice: 'appShell.sync.user.retry',
    choice: refreshAndRetry,
    confirmedChoice: 'cancel',
  },
  'cost-history': {
    ...refusedSale,
    steps: {
      owner: [
        'appShell.sync.step.ownerSupport',
        'appShell.sync.step.ownerResend',
        'appShell.sync.step.cancelIfDone',
      ],
      seller: sellerStepsForCost,
    },
    ownerTask: 'appShell.sync.ownerReport.needCostHistory',
    choice: retryAfterRepair,
  },
  'cost-missing': {
    ...refusedSale,
    steps: {
      owner: [
        'appShell.sync.step.ownerSetCost',
        'appShell.sync.step.ownerResend',
        'appShell.sync.step.cancelIfDone',
      ],
      seller: sellerStepsForCost,
    },
    ownerTask: 'appShell.sync.ownerReport.needCostMissing',
    choice: retryAfterRepair,
  },
  'refused-sale': refusedSale,
  'already-sold': {
    advice: 'appShell.sync.user.duplicate',
    choice: {
      label: 'appShell.sync.recovery.restoreServer',
      busyLabel: 'appShell.sync.recovery.restoring',
      handler: 'onDiscard',
    },
    confirmedChoice: null,
  },
  'refused-over-newer-data': {
    advice: 'appShell.sync.user.retry',
    choice: refreshAndRetry,
    confirmedChoice: 'cancel',
  },
  'refused-new-warehouse': {
    advice: 'appShell.sync.user.newWarehouse',
    choice: refreshAndRetry,
    confirmedChoice: 'cancel',
  },
  'refused-payout': {
    advice: 'appShell.sync.user.payoutAsDebt',
    choice: null,
    confirmedChoice: 'discard',
    question: 'appShell.sync.recovery.restoreConfirmPayout',
  },
  'refused-void': { advice: 'appShell.sync.user.voidOrReturn', choice: null, confirmedChoice: 'discard' },
  'refused-change': { advice: 'appShell.sync.user.enterAgain', choice: null, confirmedChoice: 'discard' },
  'refused-purchase-change': {
    advice: 'appShell.sync.user.enterAgainLater',
    choice: null,
    confirmedChoice: 'discard',
    question: 'appShell.sync.recovery.restoreConfirmFirst',
  },
};

/** For a command that needs a decision. */
export function helpFor(mutation: SyncMutation): SituationHelp {
  return situationHelp[situationOf(mutation)];
}
