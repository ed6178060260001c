// Commands that are made anew over the data of today, in their old place in the queue.
import type {
  CommandPayload,
  CommandPayloadInput,
  CommandType,
} from '../../domain/commands/command-payloads';
import { hashCommandPayload } from '../../domain/commands/payload-hash';
import { type ChangedRow, type EditedRow, renewEdit } from '../../domain/commands/record-edits';
import type { LocalPendingChange, SyncMutation } from '../../domain/commands/sync-records';
import { type SyncCommand, syncCommandSchema } from '../../domain/commands/wire';
import { generateUuid } from '../../domain/records/ids';
import { customerDebtProjectionSchema } from '../../domain/records/projections';
import { waitMs } from '../../platform/idle';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { readAllRows } from '../../store/rows';
import { loadRecordsWhere } from '../../store/table-readers';
import {
  addWithPendingChanges,
  loadUnresolvedMutations,
  OperationSettledError,
  pendingChangeKey,
  pendingChangesOf,
  storeWithoutPendingChanges,
} from '../queue/mutation-store';
import { awaitsGround, buildQueuedMutation, markSuperseded } from '../queue/mutations';
import { commandsBehindRefused } from '../queue/push-batch';
import { recoveryRefusal } from '../queue/recovery-refusals';
import {
  isMadeAnew,
  isRenewable,
  isRenewableEdit,
  type RenewableCommandType,
  type RenewableEdit,
} from '../queue/situation';
import { loadAuthSession, loadOrCreateSyncState } from '../queue/sync-state';
import { followBalances } from '../queue/waiting-balances';

const longestFetchMs = 5_000;

/** A command as it was made, with what its form had been opened over. */
export interface MadeCommand<Type extends CommandType> {
  payload: CommandPayload<Type>;
  baseUpdatedAt: number | null;
  basis?: unknown;
  /** What it was made over had been refused, and was typed anew since. */
  isReentered?: boolean;
  /** It waits behind another one: what there is to ask about it is asked once the server has refused it. */
  isBehindAnother?: boolean;
}

/** The same command over the data of today. It fails with what stands against it now. */
export type RenewCommand<Type extends CommandType> = (
  made: MadeCommand<Type>,
  pendingChanges: readonly LocalPendingChange[],
) => Promise<Pick<MadeCommand<Type>, 'baseUpdatedAt' | 'basis'> & { payload: CommandPayloadInput<Type> }>;

/** The areas check by their own rules; all other commands go out as they were. */
export type CommandRenewals = { readonly [Type in RenewableCommandType]: RenewCommand<Type> };

let loadRenewals = async (): Promise<CommandRenewals | null> => null;

/** The rules of purchases and maps are there when they are needed, not at every start. */
export function renewCommandsBy(load: () => Promise<CommandRenewals>): void {
  loadRenewals = load;
}

/** Before a turn is taken: the code may come over a bad line, and whoever sells must not wait for it. */
export async function fetchRenewals(): Promise<void> {
  await loadRenewals();
}

/** For what must not fail, nor take long, for want of them. */
export function areRenewalsAtHand(): Promise<boolean> {
  const fetched = fetchRenewals().then(
    () => true,
    () => false,
  );
  return Promise.race([fetched, waitMs(longestFetchMs).then(() => false)]);
}

/**
 * What was made after it over the same records, and waits for it, is renewed with it: the server would refuse each of them
 * in turn. It fails with what stands against it now.
 */
export async function replaceWithWhatWaits(replaced: SyncMutation): Promise<void> {
  const waiting = await loadCommandsBehind(replaced);
  await replaceByNewCommand(replaced);
  await renewEach(waiting.filter(isMadeAnew));
}

export async function loadCommandsBehind({ id }: SyncMutation): Promise<SyncMutation[]> {
  const pendingChanges = await readAllRows(posDatabase.localPendingChanges);
  return commandsBehindRefused(await loadUnresolvedMutations(), pendingChanges).get(id) ?? [];
}

/** What no longer fits goes out as it was: refused, it gets a card of its own. */
export async function renewEach(mutations: readonly SyncMutation[]): Promise<void> {
  for (const mutation of mutations) await replaceByNewCommand(mutation, true).catch(() => undefined);
}

async function replaceByNewCommand(replaced: SyncMutation, isBehindAnother = false): Promise<void> {
  const renewed = await renew(replaced, isBehindAnother);
  const { authSession, syncState, syncMutations, localPendingChanges, customerDebtProjections } = posDatabase;
  const tables = [authSession, syncState, syncMutations, localPendingChanges, customerDebtProjections];
  await posDatabase.transaction('rw', tables, async () => {
    const current = await syncMutations.get(replaced.id);
    if (current?.updatedAt !== replaced.updatedAt || current.status !== replaced.status)
      throw new OperationSettledError();
    const resent = await buildReplacement(renewed);
    const carried = await carriedChanges(replaced, resent);
    await storeWithoutPendingChanges([
      markSuperseded(
        replaced,
        Date.now(),
        replaced.lastErrorCode,
        'Повторно отправлено после обновления данных.',
      ),
    ]);
    await addWithPendingChanges(resent, carried);
    await followBalances();
  });
}

/** It stands where it stood, so what was made after it does not count yet. */
async function renew(mutation: SyncMutation, isBehindAnother: boolean): Promise<SyncMutation> {
  const { command, basis, createdAt } = mutation;
  const pendingChanges = (await loadOverlayPendingChanges()).filter((change) => change.createdAt < createdAt);
  if (isRenewableEdit(mutation)) return renewRecordEdit(mutation, pendingChanges);
  const renewals = isRenewable(command.type) ? await loadRenewals() : null;
  if (!isRenewable(command.type) || !renewals) return mutation;
  const renewCommand = renewals[command.type] as RenewCommand<CommandType>;
  const { payload: made, baseUpdatedAt: madeOver } = command;
  const isReentered = awaitsGround(mutation);
  const renewed = await renewCommand(
    { payload: made, baseUpdatedAt: madeOver, basis, isReentered, isBehindAnother },
    pendingChanges,
  );
  const { payload, baseUpdatedAt } = renewed;
  return {
    ...mutation,
    command: { ...command, payload, baseUpdatedAt } as SyncCommand,
    basis: renewed.basis,
  };
}

/** Others may have changed the same records: over what they are now it writes only what it had changed. */
async function renewRecordEdit(
  mutation: RenewableEdit,
  earlierChanges: readonly LocalPendingChange[],
): Promise<SyncMutation> {
  const { command, basis } = mutation;
  const isReentered = awaitsGround(mutation);
  const changed = pendingChangesOf(mutation);
  const rows = new Map<string, ChangedRow>();
  const storedRows: EditedRow[] = [];
  for (const { table, recordId } of changed) {
    const load = (changes: readonly LocalPendingChange[]) =>
      loadRecordsWhere(table, 'id', [recordId], changes) as Promise<EditedRow[]>;
    const [stored] = await load(earlierChanges);
    const [reentered] = isReentered ? await load([]) : [];
    const opened = basis.find(({ id }) => id === recordId);
    if (!opened || !stored) continue;
    rows.set(recordId, { opened, reentered, stored });
    storedRows.push(stored);
  }
  if (isGone(rows.get(changed[0]?.recordId ?? '')?.stored)) throw recoveryRefusal('recordGone');
  return {
    ...mutation,
    command: { ...command, ...renewEdit(command, rows) },
    basis: storedRows,
  };
}

/** Deleted, hidden or merged with another. */
function isGone(row: object | undefined): boolean {
  const marks = ['deletedAt', 'mergedIntoProductId', 'mergedIntoVariantId'];
  return !row || Object.entries(row).some(([name, value]) => marks.includes(name) && Boolean(value));
}

async function buildReplacement({
  command,
  userId,
  businessId,
  createdAt,
  basis,
}: SyncMutation): Promise<SyncMutation> {
  const session = await loadAuthSession();
  const resent = buildQueuedMutation(
    await rebuildCommandForResend(command),
    session?.user.id ?? userId,
    session?.user.businessId ?? businessId ?? null,
  );
  return { ...resent, createdAt, basis };
}

async function rebuildCommandForResend(command: SyncCommand): Promise<SyncCommand> {
  const { deviceId } = await loadOrCreateSyncState();
  const rebuilt = syncCommandSchema.parse({
    ...command,
    commandId: generateUuid(),
    deviceId,
    createdAt: Date.now(),
  });
  return { ...rebuilt, payloadHash: hashCommandPayload(rebuilt) };
}

/** What the old mutator had added, such as the customer's new balance, unless something newer has replaced it. */
async function carriedChanges(replaced: SyncMutation, resent: SyncMutation): Promise<LocalPendingChange[]> {
  const implied = new Set(
    [replaced, resent].flatMap((mutation) => pendingChangesOf(mutation)).map(pendingChangeKey),
  );
  const previous = await posDatabase.localPendingChanges
    .where('mutationId')
    .equals(replaced.id)
    .sortBy('changeIndex');
  const carried: LocalPendingChange[] = [];
  for (const change of previous) {
    if (!implied.has(pendingChangeKey(change)) && !(await isStaleDebtProjectionChange(change)))
      carried.push(change);
  }
  return carried;
}

async function isStaleDebtProjectionChange(change: LocalPendingChange): Promise<boolean> {
  if (change.table !== 'customerDebtProjections' || change.operation !== 'upsert') return false;
  // One that tells what it adds follows the newer balance.
  if (change.balanceChange !== undefined) return false;
  const { customerId, updatedAt } = customerDebtProjectionSchema.parse(change.payload);
  const stored = await posDatabase.customerDebtProjections.where('customerId').equals(customerId).toArray();
  return stored.some((projection) => projection.updatedAt > updatedAt);
}
