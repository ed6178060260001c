import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import { posDatabase } from '../../store/database';
import { followServerBalances } from '../../store/debt-projections';
import { loadPendingChangesOfTables } from '../../store/overlay';
import { pendingChangesOfTable } from '../../store/pending-changes';
import { readAllRows, readRowsByIndex } from '../../store/rows';
import { loadUnresolvedMutations } from './mutation-store';
import { isFailed } from './mutations';
import { commandsBehindRefused } from './push-batch';

/** What still waits is laid over what customers owe by now. Runs inside the caller's transaction. */
export async function followBalances(): Promise<void> {
  const { customerDebtProjections, localPendingChanges } = posDatabase;
  const waiting = await loadPendingChangesOfTables(['customerDebtProjections']);
  if (waiting.length === 0) return;
  const customerIds = new Set(waiting.map(customerIdOf));
  const balances = await readRowsByIndex(customerDebtProjections, 'customerId', [...customerIds]);
  const changed = followServerBalances(balances, [...waiting, ...(await loadRefusedGrounds(waiting))]);
  if (changed.length > 0) await localPendingChanges.bulkPut(changed);
}

const customerIdOf = ({ payload }: LocalPendingChange) => (payload as CustomerDebtProjection).customerId;

/** Whoever voids a refused sale takes back what it had added: it counts as long as the void waits for it. */
async function loadRefusedGrounds(waiting: readonly LocalPendingChange[]): Promise<LocalPendingChange[]> {
  const unresolved = await loadUnresolvedMutations();
  if (!unresolved.some(isFailed)) return [];
  const changes = await readAllRows(posDatabase.localPendingChanges);
  const behind = commandsBehindRefused(unresolved, changes);
  return pendingChangesOfTable(changes, 'customerDebtProjections').filter((refused) =>
    behind
      .get(refused.mutationId)
      ?.some(({ id }) =>
        waiting.some((change) => change.mutationId === id && customerIdOf(change) === customerIdOf(refused)),
      ),
  );
}
