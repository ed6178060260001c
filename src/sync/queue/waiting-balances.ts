import { enteredRecordId, takenBackRecordId } from '../../domain/commands/joined-entries';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import { posDatabase } from '../../store/database';
import { followServerBalances } from '../../store/debt-projections';
import { loadPendingChangesOfTables } from '../../store/overlay';
import { pendingChangesOfTable } from '../../store/pending-changes';
import { readRowsByIndex } from '../../store/rows';
import { loadUnresolvedMutations } from './mutation-store';
import { isFailed } from './mutations';

/** What `followBalances` needs beside the queue. */
export const balanceTables = [posDatabase.customerDebtProjections];

/** What still waits is laid over what customers owe by now. Runs inside the caller's transaction. */
export async function followBalances(): Promise<void> {
  const { customerDebtProjections, localPendingChanges } = posDatabase;
  const waiting = await loadPendingChangesOfTables(['customerDebtProjections']);
  if (waiting.length === 0) return;
  const customerIds = new Set(waiting.map(customerIdOf));
  const balances = await readRowsByIndex(customerDebtProjections, 'customerId', [...customerIds]);
  const changed = followServerBalances(balances, [...waiting, ...(await loadRefusedGrounds())]);
  if (changed.length > 0) await localPendingChanges.bulkPut(changed);
}

const customerIdOf = ({ payload }: LocalPendingChange) => (payload as CustomerDebtProjection).customerId;

/** Whoever voids a refused sale takes back what it had added: it counts as long as the void waits for it. */
async function loadRefusedGrounds(): Promise<readonly LocalPendingChange[]> {
  const unresolved = await loadUnresolvedMutations();
  const takenBackIds = new Set(
    unresolved.filter((mutation) => !isFailed(mutation)).map(({ command }) => takenBackRecordId(command)),
  );
  takenBackIds.delete(null);
  const refused = unresolved.filter(
    (mutation) => isFailed(mutation) && takenBackIds.has(enteredRecordId(mutation.command)),
  );
  const ids = refused.map(({ id }) => id);
  const changes = await readRowsByIndex(posDatabase.localPendingChanges, 'mutationId', ids);
  return pendingChangesOfTable(changes, 'customerDebtProjections');
}
