import type { Table } from 'dexie';
import { byId } from '../../domain/collections';
import { typedCommandPayloadSchema } from '../../domain/commands/command-payloads';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { SyncCommand } from '../../domain/commands/wire';
import { subtractSafeIntegers } from '../../domain/format/integers';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import type { AuthSession } from '../../domain/records/session';
import { withCrossTabLock } from '../../platform/locks';
import { applyChangeRecordsInBatches } from '../../store/change-writer';
import { posDatabase } from '../../store/database';
import { owedBy } from '../../store/debt-projections';
import { buildPendingChangesForCommand, projectCommandChanges } from '../../store/implied-changes';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { writeWithRoom } from '../../store/row-packs';
import { loadRecordsWhere } from '../../store/table-readers';
import { writeTurnLockName } from './lock-names';
import type { ExtraPendingChange } from './mutation-store';
import {
  buildSyncCommand,
  type CommandOrigin,
  type CommandRequest,
  loadCommandOrigin,
  submitSyncCommand,
} from './sync-command';
import { isSameSessionIdentity, loadAuthSession, SessionChangedError } from './sync-state';

/** What a mutator answers once it has read and checked. */
export interface Change<Result> {
  /** Mostly one. All are written or none, and they reach the server in this order. None: nothing to change. */
  commands: readonly CommandRequest[];
  /** What customers owe and hold afterwards, shown until the server sends its own word; the demo has only its rows. */
  balances?: readonly (CustomerDebtProjection | null)[];
  /** Rows that only the server can make for good; these are shown until it has. The demo never needs them. */
  expectedRows?: readonly ExtraPendingChange[];
  /**
   * What the commands change or are made for, of customers and products a list of their rows: refused, they can then be
   * made anew over newer data. Without it he decides anew, such as whether somebody owes nothing and can be hidden.
   */
  basis?: object | undefined;
  /**
   * Runs in the transaction that takes the commands, before anything is written: a last check, and what changes
   * on this device only. When it fails, nothing is changed.
   */
  inTransaction?: { tables: readonly Table[]; run: (commandTime: number) => Promise<void> };
  result: Result;
}

/** Reads with the changes that still wait for the server. Who writes, and where, it knows from `beginWrite`. */
type Prepare<Result> = (pendingChanges: readonly LocalPendingChange[]) => Promise<Change<Result>>;

/**
 * The one way to change the business's records. One change is read, checked and written after another, in whatever
 * window: the second of two equal taps sees what the first has done. A change inside another would wait for itself, so
 * join what prepares them.
 */
export function writeChange<Result>(session: AuthSession | null, prepare: Prepare<Result>): Promise<Result> {
  return writeWithRoom(() =>
    session === null
      ? writeIntoTables(prepare)
      : withCrossTabLock(writeTurnLockName, () => queueForServer(session, prepare)),
  );
}

/** The rows of a step that nobody has written yet, for the next step of the same turn, which must see them already. */
export function impliedChangesOf(request: CommandRequest): LocalPendingChange[] {
  const command = typedCommandPayloadSchema.parse(request);
  return buildPendingChangesForCommand('new', { ...command, createdAt: Date.now() });
}

/** A run renews the session's tokens while he writes: that is no reason to refuse him. */
async function queueForServer<Result>(session: AuthSession, prepare: Prepare<Result>): Promise<Result> {
  try {
    return await queueChange(session, prepare);
  } catch (error) {
    const renewed = error instanceof SessionChangedError ? await loadAuthSession() : null;
    if (!renewed || !isSameSessionIdentity(renewed, session)) throw error;
    return queueChange(renewed, prepare);
  }
}

async function queueChange<Result>(session: AuthSession, prepare: Prepare<Result>): Promise<Result> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [change, origin] = await Promise.all([prepare(pendingChanges), loadCommandOrigin()]);
  const [[command, ...followedBy], balances] = await Promise.all([
    buildCommands(change.commands, origin),
    balanceChanges(change.balances, pendingChanges),
  ]);
  if (command) {
    const { tables = [], run } = change.inTransaction ?? {};
    await submitSyncCommand({
      command,
      basis: change.basis,
      followedBy,
      expectedSession: session,
      tables,
      applyLocal: async () => run?.(command.createdAt),
      additionalPendingChanges: [...balances, ...(change.expectedRows ?? [])],
    });
  }
  return change.result;
}

/** One after the other, as their times tell the order in which they go out. */
async function buildCommands(
  requests: readonly CommandRequest[],
  origin: CommandOrigin,
): Promise<SyncCommand[]> {
  const commands = [];
  for (const request of requests) commands.push(await buildSyncCommand(request, origin));
  return commands;
}

async function balanceChanges(
  balances: Change<unknown>['balances'] = [],
  pendingChanges: readonly LocalPendingChange[],
): Promise<ExtraPendingChange[]> {
  const known = balances.filter((balance) => balance !== null);
  const ids = known.map(({ id }) => id);
  const before = byId(await loadRecordsWhere('customerDebtProjections', 'id', ids, pendingChanges));
  return known.map((payload) => ({
    table: 'customerDebtProjections',
    recordId: payload.id,
    operation: 'upsert',
    payload,
    balanceChange: subtractSafeIntegers(owedBy(payload), owedBy(before.get(payload.id))),
  }));
}

/** The demo: the rows that the commands imply count at once, all or none. */
function writeIntoTables<Result>(prepare: Prepare<Result>): Promise<Result> {
  return posDatabase.transaction('rw', posDatabase.tables, async () => {
    const { commands, inTransaction, result } = await prepare([]);
    const createdAt = Date.now();
    if (commands.length > 0) await inTransaction?.run(createdAt);
    const changes = commands.flatMap((request) =>
      projectCommandChanges({ ...typedCommandPayloadSchema.parse(request), createdAt }),
    );
    await applyChangeRecordsInBatches(changes);
    return result;
  });
}
