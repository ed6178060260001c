import type { SyncMutation, SyncState } from '../../domain/commands/sync-records';
import {
  syncDatabaseEpochChangedCode,
  syncGenerationChangedCode,
  syncScopeChangedCode,
} from '../../domain/commands/wire';
import { formatNumber } from '../../domain/format/numbers';
import type { UiLocale } from '../../domain/text/translate';
import { interruptedCode, requestFailureCodes } from '../queue/mutations';
import { translateAppShellText } from './app-shell-texts';
import { shownSyncStatus } from './sync-status';

/** Nothing is wrong with these commands: they go out again as soon as the data are loaded. */
const onItsWayCodes = [
  interruptedCode,
  syncScopeChangedCode,
  syncGenerationChangedCode,
  syncDatabaseEpochChangedCode,
];

function isUnanswered({ status, lastErrorCode }: SyncMutation): boolean {
  return status === 'retryable' && lastErrorCode === requestFailureCodes.offline;
}

/** The server has answered, but neither taken the command nor refused it. */
export function isNotTakenYet(mutation: SyncMutation): boolean {
  const { status, lastErrorCode } = mutation;
  const isOnItsWay = lastErrorCode !== null && onItsWayCodes.includes(lastErrorCode);
  return status === 'retryable' && !isUnanswered(mutation) && !isOnItsWay;
}

export type OverviewKind = 'login' | 'offline' | 'notTaken' | 'trouble' | 'syncing' | 'ready';

export interface SyncOverview<Mutation> {
  kind: OverviewKind;
  title: string;
  description: string;
  /** Those that the server does not take yet, so that nobody has to guess which. */
  notTaken: Mutation[];
}

interface OverviewInput<Mutation> {
  locale: UiLocale;
  syncState: Pick<SyncState, 'status' | 'isServerReached'> | null | undefined;
  unresolvedMutations: readonly Mutation[];
  syncingMutationCount: number;
}

/** What the sync sheet says while no command has failed. */
export function syncOverview<Mutation extends SyncMutation>(
  input: OverviewInput<Mutation>,
): SyncOverview<Mutation> {
  const { locale, unresolvedMutations } = input;
  const kind = overviewKind(input);
  const notTaken = kind === 'notTaken' ? unresolvedMutations.filter(isNotTakenYet) : [];
  const count = formatNumber(notTaken.length, locale);
  return {
    kind,
    title: translateAppShellText(locale, `appShell.sync.overview.${kind}`, { count }),
    description: translateAppShellText(locale, `appShell.sync.overview.${kind}Description`),
    notTaken,
  };
}

function overviewKind({
  syncState,
  unresolvedMutations,
  syncingMutationCount,
}: OverviewInput<SyncMutation>): OverviewKind {
  if (unresolvedMutations.some(({ status }) => status === 'auth_blocked')) return 'login';
  if (shownSyncStatus(syncState) === 'offline') return 'offline';
  if (unresolvedMutations.some(isNotTakenYet)) return 'notTaken';
  if (unresolvedMutations.some(isUnanswered)) return 'offline';
  if (syncState?.status === 'offline') return 'trouble';
  return syncingMutationCount > 0 ? 'syncing' : 'ready';
}
