// A new customer was refused and stands in his form again: what he has bought meanwhile waits until he is saved.

import type { SyncedTable } from '../../domain/commands/change-records';
import type { LocalPendingChange, SyncMutation } from '../../domain/commands/sync-records';
import { readTextField } from '../../domain/unchecked-fields';
import { posDatabase } from '../../store/database';
import { collectCreatedRecordKeys, collectTouchedRecordKeys } from '../../store/implied-changes';
import { readAllRows } from '../../store/rows';
import { loadRecordsWhere } from '../../store/table-readers';
import {
  changeQueue,
  loadUnresolvedMutations,
  pendingChangeKey,
  pendingChangesOf,
  storeMutations,
} from './mutation-store';
import { awaitsGround, markAwaitingGround, markRequeued, sendableMutationStatuses } from './mutations';
import { commandsBehindRefused } from './push-batch';
import { isRenewable } from './situation';

/** What is entered anew in its form keeps its id in these. */
const groundTables = [
  'customers',
  'products',
  'productVariants',
  'purchases',
] as const satisfies readonly SyncedTable[];
type GroundTable = (typeof groundTables)[number];

/** Runs inside the caller's transaction, while the refused command is still there. */
export async function holdWhatNeeds(givenUp: SyncMutation): Promise<void> {
  const created = new Set(collectCreatedRecordKeys(givenUp.command).map(pendingChangeKey));
  const behind = commandsBehindRefused(
    await loadUnresolvedMutations(),
    await readAllRows(posDatabase.localPendingChanges),
  ).get(givenUp.id);
  const held = (behind ?? []).filter(
    (mutation) =>
      sendableMutationStatuses.includes(mutation.status) &&
      groundsOf(mutation).some(
        (ground) => created.has(pendingChangeKey(ground)) && isWaitedFor(ground, mutation),
      ),
  );
  const names = namesOf(pendingChangesOf(givenUp));
  const now = Date.now();
  await storeMutations(held.map((mutation) => markAwaitingGround(mutation, now, names)));
}

/** What can be made anew over other goods has a button for it, and would keep the refused receipt from being opened. */
function isWaitedFor({ table }: Ground, { command }: SyncMutation): boolean {
  return table === 'purchases' || !isRenewable(command.type);
}

/** Once the server has what they need they go out by themselves. Answers whether there were any. */
export async function releaseWhatHasGround(unresolved: readonly SyncMutation[]): Promise<boolean> {
  const released: string[] = [];
  for (const mutation of unresolved.filter(awaitsGround)) {
    if (await areStored(groundsOf(mutation))) released.push(mutation.id);
  }
  if (released.length === 0) return false;
  await changeQueue(async () => {
    const current = await posDatabase.syncMutations.bulkGet(released);
    const held = current.filter((mutation) => mutation !== undefined).filter(awaitsGround);
    await storeMutations(held.map((mutation) => markRequeued(mutation, Date.now())));
  });
  return true;
}

interface Ground {
  table: GroundTable;
  recordId: string;
}

/** What has to be there before the command. */
function groundsOf(mutation: SyncMutation): Ground[] {
  const own = new Set(collectCreatedRecordKeys(mutation.command).map(pendingChangeKey));
  return [...collectTouchedRecordKeys(mutation.command), ...pendingChangesOf(mutation)].flatMap((key) => {
    const table = groundTables.find((name) => name === key.table);
    return table && !own.has(pendingChangeKey(key)) ? [{ table, recordId: key.recordId }] : [];
  });
}

async function areStored(grounds: readonly Ground[]): Promise<boolean> {
  for (const { table, recordId } of grounds) {
    if ((await loadRecordsWhere(table, 'id', [recordId], [])).length === 0) return false;
  }
  return true;
}

function namesOf(changes: readonly LocalPendingChange[]): string {
  const names = changes.map(
    ({ payload }) => readTextField(payload, 'name') ?? readTextField(payload, 'modelName'),
  );
  return [...new Set(names.filter((name) => name !== null))].slice(0, 3).join(', ');
}
