import { groupBy } from '../domain/collections';
import { maxCommandsPerPush, maxPushBodyBytes } from '../domain/commands/wire';
import type { LocalPendingChange, SyncMutation } from '../domain/records/sync';
import { collectCreatedRecordKeys, collectTouchedRecordKeys } from '../store/command-record-keys';
import { pendingChangeKey } from './mutation-store';
import { isSendableNow, orderingBlockingStatuses } from './mutations';

const textEncoder = new TextEncoder();

/**
 * The commands that may go out together now. A command waits while an earlier one is unsettled that changes
 * the same records or creates what it needs.
 */
export function selectPushBatch(
  mutations: readonly SyncMutation[],
  pendingChanges: readonly LocalPendingChange[],
  now: number,
): SyncMutation[] {
  const changedKeys = groupBy(pendingChanges, ({ mutationId }) => mutationId);
  const unsettledChanges = new Set<string>();
  const unsettledCreations = new Set<string>();
  const batch: SyncMutation[] = [];
  let bodyBytes = byteLength(JSON.stringify({ commands: [] }));

  for (const mutation of mutations) {
    const changes = (changedKeys.get(mutation.id) ?? []).map(pendingChangeKey);
    const isHeldBack =
      changes.some((key) => unsettledChanges.has(key)) ||
      collectTouchedRecordKeys(mutation.command).some((key) => unsettledCreations.has(pendingChangeKey(key)));
    if (isSendableNow(mutation, now) && !isHeldBack) {
      const separatorBytes = batch.length > 0 ? 1 : 0;
      bodyBytes += separatorBytes + byteLength(JSON.stringify(mutation.command));
      if (batch.length > 0 && bodyBytes > maxPushBodyBytes) break;
      batch.push(mutation);
      if (batch.length === maxCommandsPerPush) break;
    }
    if (orderingBlockingStatuses.includes(mutation.status)) {
      for (const key of changes) unsettledChanges.add(key);
      for (const key of collectCreatedRecordKeys(mutation.command)) {
        unsettledCreations.add(pendingChangeKey(key));
      }
    }
  }
  return batch;
}

function byteLength(text: string): number {
  return textEncoder.encode(text).byteLength;
}
