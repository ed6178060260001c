import { groupBy } from '../../domain/collections';
import type { LocalPendingChange, SyncMutation } from '../../domain/records/sync';
import { posDatabase } from '../../store/database';
import { comparePendingChanges } from '../../store/pending-changes';
import { loadUnresolvedMutations } from '../queue/mutation-store';
import { isFailed } from '../queue/mutations';
import { readSalePayloadSummary } from './sale-summary';

export type UnresolvedMutationView = SyncMutation & {
  pendingChanges: LocalPendingChange[];
  /** Whose refused sale it is; null when the customer is not stored. */
  customerName: string | null;
};

/** What has not reached the server yet, newest first. Pending changes can be many, so they are read on request. */
export async function loadUnresolvedMutationsForDisplay(
  includePendingChanges: boolean,
): Promise<UnresolvedMutationView[]> {
  const mutations = (await loadUnresolvedMutations()).reverse();
  const [customerNames, changes] = await Promise.all([
    loadCustomerNames(mutations),
    includePendingChanges ? loadPendingChangesByMutation(mutations) : new Map<string, LocalPendingChange[]>(),
  ]);
  return mutations.map((mutation) => ({
    ...mutation,
    pendingChanges: changes.get(mutation.id) ?? [],
    customerName: customerNames.get(customerIdOfFailedSale(mutation)) ?? null,
  }));
}

function customerIdOfFailedSale(mutation: SyncMutation): string | null {
  return isFailed(mutation) ? (readSalePayloadSummary(mutation.command)?.customerId ?? null) : null;
}

async function loadCustomerNames(mutations: readonly SyncMutation[]): Promise<Map<string | null, string>> {
  const ids = new Set(mutations.map(customerIdOfFailedSale).filter((id) => id !== null));
  const customers = ids.size === 0 ? [] : await posDatabase.customers.bulkGet([...ids]);
  return new Map(customers.flatMap((customer) => (customer ? [[customer.id, customer.name]] : [])));
}

async function loadPendingChangesByMutation(
  mutations: readonly SyncMutation[],
): Promise<Map<string, LocalPendingChange[]>> {
  if (mutations.length === 0) return new Map();
  const ids = mutations.map(({ id }) => id);
  const changes = await posDatabase.localPendingChanges.where('mutationId').anyOf(ids).toArray();
  return groupBy(changes.sort(comparePendingChanges), ({ mutationId }) => mutationId);
}
