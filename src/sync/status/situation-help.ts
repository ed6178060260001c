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
}

interface AdviceCircumstances {
  /** The server's own data have been loaded since the refusal. */
  isReloaded: boolean;
  canAcknowledgeManualReconciliation: boolean;
}

interface SituationHelp<Handler = keyof RecoveryHandlers> {
  /** Else its code tells it, or the server. */
  cause?: AppShellTextKey;
  advice: (circumstances: AdviceCircumstances) => AppShellTextKey;
  /** To take in turn, in place of the advice. */
  steps?: Readonly<Record<RecoveryViewer, readonly AppShellTextKey[]>>;
  /** What the owner must do, for a message to him. */
  ownerTask?: AppShellTextKey;
  choice: { label: AppShellTextKey; busyLabel: AppShellTextKey; handler: Handler };
  /** Cannot be taken back, so it is asked for first. */
  confirmedChoice: 'cancel' | 'acknowledge' | null;
}

const refreshAndRetry = {
  label: 'appShell.sync.recovery.refreshAndRetry',
  busyLabel: 'appShell.sync.recovery.restoring',
  handler: 'onRetry',
} as const;
const retryAfterRepair = { ...refreshAndRetry, label: 'appShell.sync.recovery.retryAfterRepair' } as const;
const restoreServer = {
  label: 'appShell.sync.recovery.restoreServer',
  busyLabel: 'appShell.sync.recovery.restoring',
  handler: 'onDiscard',
} as const;

const enterAgain: SituationHelp['advice'] = ({ isReloaded }) =>
  isReloaded ? 'appShell.sync.user.recovered' : 'appShell.sync.user.pending';

const refusedSale: SituationHelp<'onRetry'> = {
  advice: () => 'appShell.sync.user.sale',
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
    advice: ({ canAcknowledgeManualReconciliation }) =>
      canAcknowledgeManualReconciliation
        ? 'appShell.sync.recovery.ownerInstruction'
        : 'appShell.sync.recovery.sellerInstruction',
    choice: {
      label: 'appShell.sync.recovery.checkAndRestore',
      busyLabel: 'appShell.sync.recovery.checkingServer',
      handler: 'onRecoverFromServer',
    },
    confirmedChoice: 'acknowledge',
  },
  'never-answered': {
    cause: 'appShell.sync.cause.overdue',
    advice: () => 'appShell.sync.user.overdue',
    choice: {
      label: 'appShell.sync.recovery.check',
      busyLabel: 'appShell.sync.recovery.checkingServer',
      handler: 'onCheck',
    },
    confirmedChoice: null,
  },
  'left-by-colleague': {
    advice: () => 'appShell.sync.user.leftByColleague',
    choice: {
      label: 'appShell.sync.recovery.send',
      busyLabel: 'appShell.sync.recovery.sending',
      handler: 'onSend',
    },
    confirmedChoice: 'cancel',
  },
  'unknown-to-server': {
    advice: () => 'appShell.sync.user.unknown',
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
    advice: ({ isReloaded }) =>
      isReloaded ? 'appShell.sync.user.duplicateRecovered' : 'appShell.sync.user.duplicatePending',
    choice: restoreServer,
    confirmedChoice: null,
  },
  'refused-new-purchase': { advice: enterAgain, choice: refreshAndRetry, confirmedChoice: 'cancel' },
  'refused-new-warehouse': {
    advice: ({ isReloaded }) =>
      isReloaded ? 'appShell.sync.user.newWarehouse' : 'appShell.sync.user.pending',
    choice: refreshAndRetry,
    confirmedChoice: 'cancel',
  },
  'refused-receipt': {
    advice: ({ isReloaded }) =>
      isReloaded ? 'appShell.sync.user.receiveRecovered' : 'appShell.sync.user.receivePending',
    choice: restoreServer,
    confirmedChoice: null,
  },
  'refused-change': { advice: enterAgain, choice: restoreServer, confirmedChoice: null },
};

/** For a command that needs a decision. */
export function helpFor(mutation: SyncMutation): SituationHelp {
  return situationHelp[situationOf(mutation)];
}
