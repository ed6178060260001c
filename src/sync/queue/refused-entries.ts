// What was taken back or corrected here before the server refused it leaves nothing to decide. Alone, a void would bring
// back pieces that never left, and money that never came: in the place of both stands what they come to.
import { sumByKey } from '../../domain/collections';
import {
  type CommandContent,
  deliveryChargeOf,
  enteredRecordId,
  joinEntries,
  takenBackRecordId,
} from '../../domain/commands/joined-entries';
import type { LocalPendingChange, SyncMutation } from '../../domain/commands/sync-records';
import type { SyncCommand } from '../../domain/commands/wire';
import { subtractSafeIntegers } from '../../domain/format/integers';
import { generateUuid } from '../../domain/records/ids';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import type { Sale } from '../../domain/records/sales';
import { posDatabase } from '../../store/database';
import { isNeverSent } from '../../store/overlay';
import { readRowsByIndex } from '../../store/rows';
import { loadMutationsWithStatus, pendingChangesOf, storeWithoutPendingChanges } from './mutation-store';
import {
  buildQueuedMutation,
  duplicateSaleCode,
  isFailed,
  markSuperseded,
  needsManualReconciliation,
} from './mutations';

const changedBeforeMessage =
  'Сервер не принял запись, которую на этом устройстве уже отменили или исправили.';

/** Runs inside the transaction that notes the refusals. The server must have none of their records. */
export async function joinRefusedEntries(refused: readonly SyncMutation[]): Promise<void> {
  const open = refused.filter(
    (mutation) =>
      isFailed(mutation) &&
      !needsManualReconciliation(mutation) &&
      mutation.lastErrorCode !== duplicateSaleCode,
  );
  await joinWithLaterChanges(open);
}

/** Runs inside the caller's transaction. The server must have none of these records. */
export async function joinWithLaterChanges(entries: readonly SyncMutation[]): Promise<void> {
  if (entries.length === 0) return;
  const unsent = (await loadMutationsWithStatus(['queued'])).filter(isNeverSent);
  const changes = new Map(unsent.map((mutation) => [takenBackRecordId(mutation.command), mutation]));
  // The newest first: what it comes to may in turn change the one before.
  for (const entered of entries.toReversed()) {
    const recordId = enteredRecordId(entered.command);
    const change = recordId === null ? undefined : changes.get(recordId);
    const joined = change && (await joinInTheirPlace(entered, change));
    if (joined) changes.set(takenBackRecordId(joined.command), joined);
  }
}

async function joinInTheirPlace(entered: SyncMutation, change: SyncMutation): Promise<SyncMutation | null> {
  const both = [entered, change];
  const ids = both.map(({ id }) => id);
  const shown = await readRowsByIndex(posDatabase.localPendingChanges, 'mutationId', ids);
  const delivery = deliveryChargeOf(entered.command);
  const balances = shareBalances(shown, delivery);
  const now = Date.now();
  await storeWithoutPendingChanges(
    both.map((mutation) =>
      markSuperseded(
        mutation,
        now,
        mutation.lastErrorCode ?? 'superseded',
        [mutation.lastErrorMessage, changedBeforeMessage].filter(Boolean).join(' '),
      ),
    ),
  );
  if (delivery) {
    const debt = { type: 'customer.add-debt', payload: { sale: delivery }, baseUpdatedAt: null } as const;
    await enterInPlaceOf(entered, debt, balances.ofDelivery);
  }
  const joined = joinEntries(entered.command, change.command);
  return joined && enterInPlaceOf(change, joined, balances.ofRest);
}

/** What the two change of their customers' balances, with the delivery apart. */
function shareBalances(
  shown: readonly LocalPendingChange[],
  delivery: Sale | null,
): Record<'ofDelivery' | 'ofRest', LocalPendingChange[]> {
  // Commands of older versions don't tell it.
  const told = shown.filter(({ balanceChange }) => balanceChange !== undefined);
  const sums = sumByKey(
    told,
    ({ recordId }) => recordId,
    ({ balanceChange = 0 }) => balanceChange,
    'Joined balance change',
  );
  const owedForDelivery = ({ payload }: LocalPendingChange) =>
    delivery && delivery.customerId === (payload as CustomerDebtProjection).customerId
      ? delivery.debtRemaining
      : 0;
  const ofEach = [...new Map(told.map((change) => [change.recordId, change])).values()];
  return {
    ofDelivery: ofEach
      .filter((change) => owedForDelivery(change) > 0)
      .map((change) => ({ ...change, balanceChange: owedForDelivery(change) })),
    ofRest: ofEach.map((change) => ({
      ...change,
      balanceChange: subtractSafeIntegers(sums.get(change.recordId) ?? 0, owedForDelivery(change)),
    })),
  };
}

async function enterInPlaceOf(
  { command, userId, businessId = null, createdAt }: SyncMutation,
  content: CommandContent,
  balances: readonly LocalPendingChange[],
): Promise<SyncMutation> {
  const anew = { ...command, ...content, commandId: generateUuid(), payloadHash: null } as SyncCommand;
  const mutation = { ...buildQueuedMutation(anew, userId, businessId), createdAt };
  await posDatabase.syncMutations.add(mutation);
  await posDatabase.localPendingChanges.bulkAdd(pendingChangesOf(mutation, balances));
  return mutation;
}
