import { groupBy } from '../../domain/collections';
import type { LocalPendingChange, SyncMutation } from '../../domain/commands/sync-records';
import { posDatabase } from '../../store/database';
import { comparePendingChanges } from '../../store/pending-changes';
import { loadUnresolvedMutations } from '../queue/mutation-store';
import { isLeftByColleague, needsDecision } from '../queue/mutations';
import { readCommandSubject } from './command-words';
import { readSalePayloadSummary } from './sale-summary';
import { isNotTakenYet } from './sync-overview';

export type UnresolvedMutationView = SyncMutation & {
  pendingChanges: LocalPendingChange[];
  /** Whose sale it is that the server has not taken; null when the customer is not stored. */
  customerName: string | null;
  /** Who recorded what is left to the owner now; null when his name is not stored. */
  authorName: string | null;
};

/** What has not reached the server yet, newest first. Pending changes can be many, so they are read on request. */
export async function loadUnresolvedMutationsForDisplay(
  includePendingChanges: boolean,
): Promise<UnresolvedMutationView[]> {
  const mutations = (await loadUnresolvedMutations()).reverse();
  const [customerNames, authorNames, changes] = await Promise.all([
    loadCustomerNames(mutations),
    loadAuthorNames(mutations),
    includePendingChanges ? loadPendingChangesByMutation(mutations) : new Map<string, LocalPendingChange[]>(),
  ]);
  return mutations.map((mutation) => ({
    ...mutation,
    pendingChanges: changes.get(mutation.id) ?? [],
    customerName: customerNames.get(customerIdOfShown(mutation)) ?? null,
    authorName: (isLeftByColleague(mutation) && authorNames.get(mutation.userId)) || null,
  }));
}

async function loadAuthorNames(mutations: readonly SyncMutation[]): Promise<Map<string | null, string>> {
  if (!mutations.some(isLeftByColleague)) return new Map();
  const profiles = await posDatabase.businessStaffProfiles.toArray();
  return new Map(profiles.map(({ userId, displayName }) => [userId, displayName]));
}

function customerIdOfShown(mutation: SyncMutation): string | null {
  if (!needsDecision(mutation) && !isNotTakenYet(mutation)) return null;
  const { command } = mutation;
  return readSalePayloadSummary(command)?.customerId ?? readCommandSubject(command).customerId;
}

async function loadCustomerNames(mutations: readonly SyncMutation[]): Promise<Map<string | null, string>> {
  const ids = new Set(mutations.map(customerIdOfShown).filter((id) => id !== null));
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
