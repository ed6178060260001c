import type { SyncMutation } from '../../domain/commands/sync-records';
import type { SyncCommand } from '../../domain/commands/wire';
import {
  isFailed,
  isLeftByColleague,
  isOverdue,
  needsManualReconciliation,
  unknownCommandCode,
} from './mutations';
import { hasHistoricalCostIssue, hasMissingCostIssue } from './server-explanations';

/** In these the same records may go out again, as a new command. */
const resendableSituations = [
  'unknown-to-server',
  'cost-history',
  'cost-missing',
  'refused-sale',
  'refused-over-newer-data',
  'refused-new-warehouse',
] as const;
export type ResendableSituation = (typeof resendableSituations)[number];

export type Situation =
  | ResendableSituation
  | 'caught-by-restore'
  | 'never-answered'
  | 'left-by-colleague'
  | 'already-sold'
  | 'refused-change';

/** What has become of a command that needs a decision. All that is said and offered for it follows from this. */
export function situationOf(mutation: SyncMutation): Situation {
  if (needsManualReconciliation(mutation)) return 'caught-by-restore';
  if (isOverdue(mutation)) return 'never-answered';
  if (isLeftByColleague(mutation)) return 'left-by-colleague';
  if (mutation.lastErrorCode === unknownCommandCode) return 'unknown-to-server';
  switch (mutation.command.type) {
    case 'sale.finalize':
    case 'sale.replace':
      return situationOfSale(mutation);
    case 'purchase.save':
      return isNewPurchase(mutation.command) ? 'refused-over-newer-data' : 'refused-change';
    case 'location.createContainer':
      return 'refused-new-warehouse';
    case 'purchase.receive':
    case 'warehouseMap.saveLevel':
      return 'refused-over-newer-data';
    default:
      return 'refused-change';
  }
}

function situationOfSale(mutation: SyncMutation): Situation {
  if (mutation.lastErrorCode === 'duplicate-sale') return 'already-sold';
  if (hasHistoricalCostIssue(mutation)) return 'cost-history';
  return hasMissingCostIssue(mutation) ? 'cost-missing' : 'refused-sale';
}

/** Nobody else can have changed it. Only its supplier was changed meanwhile: no reason to type twenty lines again. */
function isNewPurchase({ baseUpdatedAt }: SyncCommand): boolean {
  return (baseUpdatedAt ?? null) === null;
}

export function canResendManually(mutation: SyncMutation): boolean {
  const situations: readonly Situation[] = resendableSituations;
  return isFailed(mutation) && situations.includes(situationOf(mutation));
}
