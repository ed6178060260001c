// A new customer was refused and stands in his form again: what he has bought meanwhile waits until he is saved.
import type { SyncedTable } from '../../domain/commands/change-records';
import { takenBackRecordId } from '../../domain/commands/joined-entries';
import { isRecordEdit } from '../../domain/commands/record-edits';
import type { RecordKey } from '../../domain/commands/record-keys';
import type { LocalPendingChange, SyncMutation } from '../../domain/commands/sync-records';
import { readTextField } from '../../domain/unchecked-fields';
import { posDatabase } from '../../store/database';
import { collectCreatedRecordKeys, collectTouchedRecordKeys } from '../../store/implied-changes';
import { isNeverSent } from '../../store/overlay';
import { readAllRows } from '../../store/rows';
import { loadRecordsWhere } from '../../store/table-readers';
import { holdUntilSaved } from './awaited-edits';
import {
  loadUnresolvedMutations,
  pendingChangeKey,
  pendingChangesOf,
  storeMutations,
  storeWithoutPendingChanges,
} from './mutation-store';
import {
  awaitsEdit,
  awaitsGround,
  isWaiting,
  markAwaitingGround,
  markReplaced,
  sendableMutationStatuses,
} from './mutations';
import { commandsBehindRefused } from './push-batch';
import { changedBeforeMessage, joinWithLaterChanges } from './refused-entries';
import { isRenewable } from './situation';
import { followBalances } from './waiting-balances';

/** What is entered anew in its form keeps its id in these. */
const groundTables = [
  'customers',
  'products',
  'productVariants',
  'purchases',
] as const satisfies readonly SyncedTable[];

/**
 * The refused command is settled; what needs its records waits until they are entered anew. Runs inside the caller's
 * transaction.
 */
export async function giveUp(settled: SyncMutation, isInForm: boolean): Promise<void> {
  const rows = pendingChangesOf(settled);
  if (isInForm) await holdUntilSaved(settled, namesOf(rows));
  // Without its void, a sale that waits would no longer show, and the pieces would come back twice.
  await joinWithLaterChanges((await loadWhatNeeds(settled)).filter(isNeverSent));
  const now = Date.now();
  const held = (await loadWhatNeeds(settled)).map((mutation) => ({
    ...markAwaitingGround(mutation, now, namesOf(rows)),
    basis: refusedBasisOf(mutation, settled),
  }));
  await storeMutations(held);
  await storeWithoutPendingChanges([settled, ...(await loadVoidsOf(settled, now))]);
  await followBalances();
}

/** A receipt of new goods stays for their sake when it is taken back. Given up, it leaves nothing to take back. */
async function loadVoidsOf({ command }: SyncMutation, now: number): Promise<SyncMutation[]> {
  if (command.type !== 'purchase.receive') return [];
  const { id } = command.payload.receipt;
  if (await posDatabase.purchaseReceipts.get(id)) return [];
  return (await loadUnresolvedMutations())
    .filter((mutation) => isWaiting(mutation) && takenBackRecordId(mutation.command) === id)
    .map((mutation) => markReplaced(mutation, now, changedBeforeMessage));
}

/** An edit is made over what was refused: what is typed anew differs from that. */
function refusedBasisOf({ command, basis }: SyncMutation, refused: SyncMutation): unknown {
  if (isRecordEdit(command)) {
    return pendingChangesOf(refused)
      .filter(isOfGround)
      .map(({ payload }) => payload);
  }
  if (command.type !== 'purchase.save' || refused.command.type !== 'purchase.save') return basis;
  const { purchase, lines } = refused.command.payload;
  return { ...purchase, lines };
}

async function loadWhatNeeds(refused: SyncMutation): Promise<SyncMutation[]> {
  const created = new Set(collectCreatedRecordKeys(refused.command).map(pendingChangeKey));
  const behind = commandsBehindRefused(
    await loadUnresolvedMutations(),
    await readAllRows(posDatabase.localPendingChanges),
  ).get(refused.id);
  return (behind ?? []).filter(
    (mutation) =>
      sendableMutationStatuses.includes(mutation.status) &&
      groundsOf(mutation).some((ground) => created.has(pendingChangeKey(ground))),
  );
}

/** What can be made anew over other goods has a button for it, and would keep the refused receipt from being opened. */
function isWaitedFor({ table }: Ground, { command }: SyncMutation): boolean {
  return table === 'purchases' || !isRenewable(command.type);
}

/** What can go out now, because the server has what it needs. */
export async function loadGrounded(unresolved: readonly SyncMutation[]): Promise<SyncMutation[]> {
  const grounded: SyncMutation[] = [];
  for (const mutation of unresolved.filter(awaitsGround)) {
    if (!awaitsEdit(mutation) && (await areStored(groundsOf(mutation)))) grounded.push(mutation);
  }
  return grounded;
}

interface Ground extends RecordKey {
  table: (typeof groundTables)[number];
}

/** What has to be there before the command. */
function groundsOf(mutation: SyncMutation): Ground[] {
  const own = new Set(collectCreatedRecordKeys(mutation.command).map(pendingChangeKey));
  const changed = pendingChangesOf(mutation);
  return [
    ...collectTouchedRecordKeys(mutation.command),
    // The tags of a product do not wait for a colour that it no longer has.
    ...(isRecordEdit(mutation.command) ? changed.slice(0, 1) : changed),
  ]
    .filter(isOfGround)
    .filter((ground) => isWaitedFor(ground, mutation) && !own.has(pendingChangeKey(ground)));
}

function isOfGround(key: RecordKey): key is Ground {
  return groundTables.some((name) => name === key.table);
}

async function areStored(grounds: readonly Ground[]): Promise<boolean> {
  for (const { table, recordId } of grounds) {
    if ((await loadRecordsWhere(table, 'id', [recordId], [])).length === 0) return false;
  }
  return true;
}

function namesOf(changes: readonly LocalPendingChange[]): string {
  const names = changes.map(
    ({ payload }) =>
      readTextField(payload, 'name') ??
      readTextField(payload, 'modelName') ??
      readTextField(payload, 'label'),
  );
  return [...new Set(names.filter((name) => name !== null))].slice(0, 3).join(', ');
}
