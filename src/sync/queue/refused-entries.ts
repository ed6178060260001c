// What was taken back or corrected here before the server refused it leaves nothing to decide. Alone, a void would bring
// back pieces that never left, and money that never came: in the place of both stands what they come to.
import type { Table } from 'dexie';
import { sumByKey } from '../../domain/collections';
import {
  type CommandContent,
  deliveryChargeOf,
  enteredRecordId,
  joinDeliveryCharge,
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
import { addWithPendingChanges, loadMutationsWithStatus, storeWithoutPendingChanges } from './mutation-store';
import { buildQueuedMutation, duplicateSaleCode, isFailed, isRestoreReplay, markReplaced } from './mutations';
import { balanceTables } from './waiting-balances';

export const changedBeforeMessage =
  'Сервер не принял запись, которую на этом устройстве уже отменили или исправили.';

const { sales, payments, supplierPayments, purchaseReceipts } = posDatabase;
const entryTables: readonly Table[] = [sales, payments, supplierPayments, purchaseReceipts];

/** What noting a refusal needs beside the queue. */
export const refusalTables: readonly Table[] = [...entryTables, ...balanceTables];

/**
 * Runs inside the transaction that notes the refusals. What was sent again, or after a restore, can be among the
 * server's rows all the same: its void then stays.
 */
export async function joinRefusedEntries(refused: readonly SyncMutation[]): Promise<void> {
  const open = refused.filter(
    (mutation) => isFailed(mutation) && mutation.lastErrorCode !== duplicateSaleCode,
  );
  if (open.length > 0) await joinWithLaterChanges(await notOnServer(open));
}

async function notOnServer(entered: readonly SyncMutation[]): Promise<SyncMutation[]> {
  const ids = entered.map(({ command }) => enteredRecordId(command) ?? '');
  const stored = await Promise.all(entryTables.map((table) => table.bulkGet(ids)));
  return entered.filter((_, index) => stored.every((rows) => !rows[index]));
}

/** Runs inside the caller's transaction. The server must have none of these records. */
export async function joinWithLaterChanges(entries: readonly SyncMutation[]): Promise<void> {
  if (entries.length === 0) return;
  const unsent = (await loadMutationsWithStatus(['queued'])).filter(isNeverSent);
  const changes: LaterChanges = new Map(
    unsent.map((mutation) => [takenBackRecordId(mutation.command), mutation]),
  );
  // The newest first: what it comes to may in turn change the one before.
  for (const entry of entries.toReversed()) {
    const entered = await joinDelivery(entry, changes);
    const recordId = enteredRecordId(entered.command);
    const change = recordId === null ? null : changes.get(recordId);
    if (change) changes.set(takenBackRecordId(entered.command), await joinInTheirPlace(entered, change));
  }
}

/** By the id of the record that they take back. */
type LaterChanges = Map<string | null, SyncMutation | null>;

/** The charge for the delivery is decided together with its sale, as it was last meant. */
async function joinDelivery(entered: SyncMutation, changes: LaterChanges): Promise<SyncMutation> {
  const { command } = entered;
  const delivery = command.type === 'sale.finalize' && command.payload.additionalDebtSale;
  const change = delivery && changes.get(delivery.id);
  if (!change) return entered;
  const { ofRest } = shareBalances(await takeOut(entered, change), null);
  const joined = await enterInPlaceOf(entered, joinDeliveryCharge(command, change.command), ofRest);
  return joinDelivery(joined, changes);
}

async function joinInTheirPlace(entered: SyncMutation, change: SyncMutation): Promise<SyncMutation | null> {
  const joined = joinEntries(entered.command, change.command);
  const charge = deliveryChargeOf(entered.command);
  const delivery = joined && deliveryChargeOf(joined)?.id === charge?.id ? null : charge;
  const balances = shareBalances(await takeOut(entered, change), delivery);
  if (delivery) {
    const debt = { type: 'customer.add-debt', payload: { sale: delivery }, baseUpdatedAt: null } as const;
    const place = { ...change, command: entered.command, createdAt: entered.createdAt };
    await enterInPlaceOf(place, debt, balances.ofDelivery);
  }
  return joined && enterInPlaceOf(change, joined, balances.ofRest);
}

/** Returns what the two had changed. */
async function takeOut(entered: SyncMutation, change: SyncMutation): Promise<LocalPendingChange[]> {
  const both = [entered, change];
  const ids = both.map(({ id }) => id);
  const shown = await readRowsByIndex(posDatabase.localPendingChanges, 'mutationId', ids);
  const now = Date.now();
  await storeWithoutPendingChanges(
    both.map((mutation) => ({
      ...markReplaced(mutation, now, changedBeforeMessage),
      restoreReplayRequired: false,
    })),
  );
  // An older build has not kept what an entry changes of balances, and the change to it says nothing alone.
  return isRestoreReplay(entered) && !entered.balances ? [] : shown;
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

/** With what has become of that one, but as a command that the server has never heard of. */
async function enterInPlaceOf(
  replaced: SyncMutation,
  content: CommandContent,
  balances: readonly LocalPendingChange[],
): Promise<SyncMutation> {
  const anew = {
    ...replaced.command,
    ...content,
    commandId: generateUuid(),
    payloadHash: null,
  } as SyncCommand;
  const { id, command, payloadHash } = buildQueuedMutation(
    anew,
    replaced.userId,
    replaced.businessId ?? null,
  );
  const mutation = { ...replaced, id, command, payloadHash, restoreReplayRequired: false };
  await addWithPendingChanges(mutation, balances);
  return mutation;
}
