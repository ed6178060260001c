// Sends what the server has refused once more, as a new command.
import type {
  CommandPayload,
  CommandPayloadInput,
  CommandType,
} from '../../domain/commands/command-payloads';
import { hashCommandPayload } from '../../domain/commands/payload-hash';
import type { LocalPendingChange, SyncMutation } from '../../domain/commands/sync-records';
import { type SyncCommand, syncCommandSchema } from '../../domain/commands/wire';
import { generateUuid } from '../../domain/records/ids';
import { customerDebtProjectionSchema } from '../../domain/records/projections';
import { withCrossTabLock } from '../../platform/locks';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { readAllRows } from '../../store/rows';
import { syncTransitionLockName, writeTurnLockName } from '../queue/lock-names';
import {
  loadUnresolvedMutations,
  pendingChangeKey,
  pendingChangesOf,
  storeWithoutPendingChanges,
} from '../queue/mutation-store';
import { buildQueuedMutation, markSuperseded } from '../queue/mutations';
import { commandsBehindRefused } from '../queue/push-batch';
import { startSyncRun } from '../queue/queue';
import { canResendManually, isRenewable, type RenewableCommandType } from '../queue/situation';
import { loadAuthSession, loadOrCreateSyncState } from '../queue/sync-state';
import { followBalances } from '../queue/waiting-balances';
import { pullChanges } from './pull';
import { OperationSettledError, requireFailed } from './recovery';

/** A command as it was made, with what its form had been opened over. */
export interface MadeCommand<Type extends CommandType> {
  payload: CommandPayload<Type>;
  baseUpdatedAt: number | null;
  basis?: unknown;
}

/** The same command over the data of today. It fails with what stands against it now. */
export type RenewCommand<Type extends CommandType> = (
  made: MadeCommand<Type>,
  pendingChanges: readonly LocalPendingChange[],
) => Promise<Omit<MadeCommand<Type>, 'payload'> & { payload: CommandPayloadInput<Type> }>;

/** The areas check by their own rules; all other commands go out as they were. */
export type CommandRenewals = { readonly [Type in RenewableCommandType]: RenewCommand<Type> };

/**
 * Sends a refused command anew, in the old one's place in the queue. What was made after it over the same records, and
 * waits for it, is renewed with it: the server would refuse each of them in turn.
 */
export async function resendRejectedMutation(mutationId: string, renewals: CommandRenewals): Promise<void> {
  const { command } = await requireResendable(mutationId);
  if (isRenewable(command.type)) await withCrossTabLock(syncTransitionLockName, () => pullChanges());
  await withCrossTabLock(writeTurnLockName, async () => {
    const refused = await requireResendable(mutationId);
    const waiting = await loadCommandsBehind(refused);
    await replaceByNewCommand(refused, renewals);
    for (const mutation of waiting.filter(({ command: { type } }) => isRenewable(type))) {
      // What no longer fits goes out as it was: refused, it gets a card of its own.
      await replaceByNewCommand(mutation, renewals).catch(() => undefined);
    }
  });
  await startSyncRun({ forceFullRefresh: true, resetRetryTimers: true });
}

async function requireResendable(mutationId: string): Promise<SyncMutation> {
  const refused = await requireFailed(mutationId);
  if (refused.restoreReplayRequired) {
    throw new Error('После восстановления эту команду нельзя заменять новой. Требуется ручная сверка.');
  }
  if (!canResendManually(refused)) throw new Error('Эту ошибку сейчас нельзя переотправить вручную.');
  return refused;
}

async function loadCommandsBehind({ id }: SyncMutation): Promise<SyncMutation[]> {
  const mutations = await loadUnresolvedMutations();
  const pendingChanges = await readAllRows(posDatabase.localPendingChanges);
  return commandsBehindRefused(mutations, pendingChanges).get(id) ?? [];
}

async function replaceByNewCommand(replaced: SyncMutation, renewals: CommandRenewals): Promise<void> {
  const renewed = await renew(replaced, renewals);
  const { authSession, syncState, syncMutations, localPendingChanges, customerDebtProjections } = posDatabase;
  const tables = [authSession, syncState, syncMutations, localPendingChanges, customerDebtProjections];
  await posDatabase.transaction('rw', tables, async () => {
    const current = await syncMutations.get(replaced.id);
    if (current?.updatedAt !== replaced.updatedAt) throw new OperationSettledError();
    const resent = await buildReplacement(renewed);
    const changes = pendingChangesOf(resent, await carriedChanges(replaced, resent));
    await storeWithoutPendingChanges([
      markSuperseded(
        replaced,
        Date.now(),
        replaced.lastErrorCode,
        'Повторно отправлено после обновления данных.',
      ),
    ]);
    await syncMutations.add(resent);
    await localPendingChanges.bulkAdd(changes);
    await followBalances();
  });
}

/** It stands where it stood, so what was made after it does not count yet. */
async function renew(mutation: SyncMutation, renewals: CommandRenewals): Promise<SyncMutation> {
  const { command, basis, createdAt } = mutation;
  if (!isRenewable(command.type)) return mutation;
  const renewCommand = renewals[command.type] as RenewCommand<CommandType>;
  const pendingChanges = await loadOverlayPendingChanges();
  const renewed = await renewCommand(
    { payload: command.payload, baseUpdatedAt: command.baseUpdatedAt, basis },
    pendingChanges.filter((change) => change.createdAt < createdAt),
  );
  const { payload, baseUpdatedAt } = renewed;
  return {
    ...mutation,
    command: { ...command, payload, baseUpdatedAt } as SyncCommand,
    basis: renewed.basis,
  };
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
