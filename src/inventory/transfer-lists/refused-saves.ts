// A list that two phones changed at once: the server refuses the later save, and what was typed must not be lost with it.
import { groupBy } from '../../domain/collections';
import type { LocalPendingChange, SyncMutation } from '../../domain/commands/sync-records';
import type { TransferDraft } from '../../domain/records/transfer-drafts';
import { readMutationsInStatuses, unresolvedMutationStatuses } from '../../store/overlay';
import { storeWithoutPendingChanges } from '../../sync/queue/mutation-store';
import {
  isFailed,
  isLeftByColleague,
  markSuperseded,
  needsManualReconciliation,
  sortMutationsByCreation,
} from '../../sync/queue/mutations';

export interface RefusedSaves {
  /** The refused save and those of the same list that wait behind it, for good. */
  mutations: SyncMutation[];
  /** The list as this phone left it. */
  draft: TransferDraft;
}

/** By the id of the list. */
export async function loadRefusedSaves(): Promise<Map<string, RefusedSaves>> {
  const unresolved = await readMutationsInStatuses(unresolvedMutationStatuses);
  const saves = sortMutationsByCreation(unresolved).flatMap((mutation) => {
    const { type, payload } = mutation.command;
    // Goods that were carried over with a refused list have not been moved either.
    const isOfList = type === 'transferDraft.upsert' || type === 'transferDraft.execute';
    return isOfList ? [{ mutation, draft: payload.draft }] : [];
  });
  const refused = new Map<string, RefusedSaves>();
  for (const [listId, ofList] of groupBy(saves, ({ draft }) => draft.id)) {
    const first = ofList.findIndex(({ mutation }) => isRefused(mutation));
    const last = ofList.at(-1);
    if (first < 0 || last === undefined) continue;
    refused.set(listId, {
      mutations: ofList.slice(first).map(({ mutation }) => mutation),
      draft: last.draft,
    });
  }
  return refused;
}

function isRefused(mutation: SyncMutation): boolean {
  return isFailed(mutation) && !needsManualReconciliation(mutation) && !isLeftByColleague(mutation);
}

/** What waits behind a refused save would hide the server's list. */
export function withoutRefusedSaves(
  pendingChanges: readonly LocalPendingChange[],
  refused: ReadonlyMap<string, RefusedSaves>,
): readonly LocalPendingChange[] {
  if (refused.size === 0) return pendingChanges;
  const ids = new Set([...refused.values()].flatMap(({ mutations }) => mutations.map(({ id }) => id)));
  return pendingChanges.filter(({ mutationId }) => !ids.has(mutationId));
}

/** Runs in the transaction that stores their lines anew. */
export async function giveUpRefusedSaves(refused: RefusedSaves | undefined): Promise<void> {
  if (!refused) return;
  const now = Date.now();
  await storeWithoutPendingChanges(
    refused.mutations.map((mutation) =>
      markSuperseded(mutation, now, mutation.lastErrorCode, 'Строки этого списка сохранены в новом списке.'),
    ),
  );
}
