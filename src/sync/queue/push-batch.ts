import { groupBy } from '../../domain/collections';
import { maxCommandsPerPush, maxPushBodyBytes } from '../../domain/commands/wire';
import type { StockMovement } from '../../domain/records/stock';
import type { LocalPendingChange, SyncMutation } from '../../domain/records/sync';
import { collectCreatedRecordKeys, collectTouchedRecordKeys } from '../../store/command-record-keys';
import { pendingChangeKey } from './mutation-store';
import { isFailed, isSendableNow, orderingBlockingStatuses } from './mutations';

const textEncoder = new TextEncoder();

/**
 * The commands that may go out together now. A command waits while an earlier one is unsettled that changes
 * the same records, creates what it needs or brings the pieces that it takes.
 */
export function selectPushBatch(
  mutations: readonly SyncMutation[],
  pendingChanges: readonly LocalPendingChange[],
  now: number,
): SyncMutation[] {
  const changedKeys = groupBy(pendingChanges, ({ mutationId }) => mutationId);
  const unsettledChanges = new Set<string>();
  const unsettledCreations = new Set<string>();
  const awaitedStock = new Set<string>();
  const batch: SyncMutation[] = [];
  let bodyBytes = byteLength(JSON.stringify({ commands: [] }));

  for (const mutation of mutations) {
    const ownChanges = changedKeys.get(mutation.id) ?? [];
    const changes = ownChanges.map(pendingChangeKey);
    const movements = ownChanges.flatMap(({ table, payload }) =>
      table === 'stockMovements' && payload ? [payload as StockMovement] : [],
    );
    const isHeldBack =
      changes.some((key) => unsettledChanges.has(key)) ||
      movements.some((movement) => movement.quantityDelta < 0 && awaitedStock.has(placeOf(movement))) ||
      collectTouchedRecordKeys(mutation.command).some((key) => unsettledCreations.has(pendingChangeKey(key)));
    const travelsAlone =
      mutation.lastErrorCode === 'push-failed' ||
      (mutation.lastErrorCode === 'network-error' && mutation.attemptCount > 2);
    if (isSendableNow(mutation, now) && !isHeldBack && !(travelsAlone && batch.length > 0)) {
      const separatorBytes = batch.length > 0 ? 1 : 0;
      bodyBytes += separatorBytes + byteLength(JSON.stringify(mutation.command));
      if (batch.length > 0 && bodyBytes > maxPushBodyBytes) break;
      batch.push(mutation);
      if (travelsAlone || batch.length === maxCommandsPerPush) break;
    }
    if (orderingBlockingStatuses.includes(mutation.status)) {
      for (const key of changes) unsettledChanges.add(key);
      for (const key of collectCreatedRecordKeys(mutation.command)) {
        unsettledCreations.add(pendingChangeKey(key));
      }
      // A refused command brings nothing any more, and must not hold up the shop.
      if (!isFailed(mutation)) {
        for (const movement of movements) if (movement.quantityDelta > 0) awaitedStock.add(placeOf(movement));
      }
    }
  }
  return batch;
}

const placeOf = ({ variantId, locationId }: StockMovement) => `${variantId}@${locationId}`;

function byteLength(text: string): number {
  return textEncoder.encode(text).byteLength;
}
