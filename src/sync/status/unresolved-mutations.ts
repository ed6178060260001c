import { groupBy } from '../../domain/collections';
import type { LocalPendingChange, SyncMutation } from '../../domain/commands/sync-records';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { comparePendingChanges } from '../../store/pending-changes';
import { readAllRows } from '../../store/rows';
import { computeStoreContextAhead } from '../../store/store-context';
import { loadRecordsWhere } from '../../store/table-readers';
import { loadUnresolvedMutations } from '../queue/mutation-store';
import { isFailed, isLeftByColleague, needsDecision } from '../queue/mutations';
import { commandsBehindRefused } from '../queue/push-batch';
import { type CartCommand, isCart } from '../queue/situation';
import type { RecordLookup } from './card-writer';
import { loadNamedRecords } from './named-records';
import { isNotTakenYet } from './sync-overview';

export type UnresolvedMutationView = SyncMutation & {
  pendingChanges: LocalPendingChange[];
  /** Those that its card names. */
  recordOf: RecordLookup;
  /** Who recorded what is left to the owner now; null when his name is not stored. */
  authorName: string | null;
  /** What goes nowhere before this one is settled. */
  waiting: readonly SyncMutation[];
  /** It corrects a sale that is no longer there: somebody else was faster. */
  isSourceGone: boolean;
  /** Its goods left a store in which this seller no longer works: as his cart it would be sold out of another one. */
  isOfFormerStore: boolean;
};

/** What has not reached the server yet, newest first. Pending changes can be many, so they are read on request. */
export async function loadUnresolvedMutationsForDisplay(
  includePendingChanges: boolean,
): Promise<UnresolvedMutationView[]> {
  const mutations = await loadUnresolvedMutations();
  const behind = await loadCommandsBehind(mutations);
  const shown = mutations.filter((mutation) => needsDecision(mutation) || isNotTakenYet(mutation));
  const [recordOf, authorNames, lateCorrections, soldElsewhere, changes] = await Promise.all([
    loadNamedRecords([...shown, ...[...behind.values()].flat()]),
    loadAuthorNames(mutations),
    loadLateCorrections(mutations),
    loadSoldElsewhere(mutations),
    includePendingChanges ? loadPendingChangesByMutation(mutations) : new Map<string, LocalPendingChange[]>(),
  ]);
  return mutations.reverse().map((mutation) => ({
    ...mutation,
    pendingChanges: changes.get(mutation.id) ?? [],
    recordOf,
    authorName: (isLeftByColleague(mutation) && authorNames.get(mutation.userId)) || null,
    waiting: behind.get(mutation.id) ?? [],
    isSourceGone: lateCorrections.has(mutation),
    isOfFormerStore: soldElsewhere.has(mutation),
  }));
}

/** Mostly nothing is refused, and this is asked for after every sale. */
async function loadCommandsBehind(mutations: readonly SyncMutation[]): Promise<Map<string, SyncMutation[]>> {
  if (!mutations.some(isFailed)) return new Map();
  return commandsBehindRefused(mutations, await readAllRows(posDatabase.localPendingChanges));
}

async function loadAuthorNames(mutations: readonly SyncMutation[]): Promise<Map<string | null, string>> {
  if (!mutations.some(isLeftByColleague)) return new Map();
  const profiles = await posDatabase.businessStaffProfiles.toArray();
  return new Map(profiles.map(({ userId, displayName }) => [userId, displayName]));
}

const correctedSaleId = ({ command }: SyncMutation) =>
  command.type === 'sale.replace' ? command.payload.sourceSaleId : null;

async function loadLateCorrections(mutations: readonly SyncMutation[]): Promise<Set<SyncMutation>> {
  const corrections = mutations.filter((mutation) => isFailed(mutation) && correctedSaleId(mutation));
  if (corrections.length === 0) return new Set();
  const pendingChanges = await loadOverlayPendingChanges();
  const sales = await loadRecordsWhere('sales', 'id', corrections.map(correctedSaleId), pendingChanges);
  const isThere = (saleId: string | null) =>
    sales.some(({ id, status }) => id === saleId && status === 'finalized');
  return new Set(corrections.filter((mutation) => !isThere(correctedSaleId(mutation))));
}

async function loadSoldElsewhere(mutations: readonly SyncMutation[]): Promise<Set<SyncMutation>> {
  const carts = mutations.filter(isFailed).filter(isCart);
  const context = carts.length > 0 ? await computeStoreContextAhead() : null;
  // An owner works in all of them.
  if (!context || context.source.startsWith('owner')) return new Set();
  return new Set(carts.filter(({ command }) => soldIn(command) && soldIn(command) !== context.storeId));
}

const soldIn = ({ type, payload }: CartCommand) =>
  (type === 'sale.replace' ? payload.replacementRecords : payload).sale.storeId;

async function loadPendingChangesByMutation(
  mutations: readonly SyncMutation[],
): Promise<Map<string, LocalPendingChange[]>> {
  if (mutations.length === 0) return new Map();
  const ids = mutations.map(({ id }) => id);
  const changes = await posDatabase.localPendingChanges.where('mutationId').anyOf(ids).toArray();
  return groupBy(changes.sort(comparePendingChanges), ({ mutationId }) => mutationId);
}
