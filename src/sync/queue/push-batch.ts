import { z } from 'zod';
import { groupBy } from '../../domain/collections';
import { keys } from '../../domain/commands/record-keys';
import type { LocalPendingChange, SyncMutation } from '../../domain/commands/sync-records';
import { maxCommandsPerPush, maxPushBodyBytes } from '../../domain/commands/wire';
import { purchaseShortageSchema } from '../../domain/records/procurement';
import type { StockMovement } from '../../domain/records/stock';
import { posDatabase } from '../../store/database';
import { collectCreatedRecordKeys, collectTouchedRecordKeys } from '../../store/implied-changes';
import { readAllRows } from '../../store/rows';
import { loadUnresolvedMutations, pendingChangeKey } from './mutation-store';
import {
  attemptsUntilStuck,
  awaitsEdit,
  isFailed,
  isRestoreReplay,
  isSendableNow,
  orderingBlockingStatuses,
  requestFailureCodes,
} from './mutations';
import { editedRecordKey } from './situation';

const textEncoder = new TextEncoder();
const loadedCargoSchema = z.object({ items: z.array(z.object({ purchaseLineId: z.string() })) });
const failedRequestCodes: readonly string[] = Object.values(requestFailureCodes);
/** Once so many have got through one after another the fault was the server's: a day's sales cannot all travel alone. */
const enoughClearedSuspects = 3;

/**
 * The commands that may go out together now. A command waits while an earlier one is unsettled that changes
 * the same records, creates what it needs, brings the pieces that it takes or was made over the records that it changes.
 * A count also keeps its place among all that moves the same goods: the server compares it with its own stock.
 */
export function selectPushBatch(
  mutations: readonly SyncMutation[],
  pendingChanges: readonly LocalPendingChange[],
  now: number,
  clearedSuspects = 0,
): SyncMutation[] {
  const batch: SyncMutation[] = [];
  let suspect: SyncMutation | undefined;
  let bodyBytes = byteLength(JSON.stringify({ commands: [] }));

  for (const { mutation, isHeldBack } of inTheirOrder(mutations, pendingChanges)) {
    if (isHeldBack || !isSendableNow(mutation, now)) continue;
    if (isSuspect(mutation) && (mutation.attemptCount > 1 || clearedSuspects < enoughClearedSuspects)) {
      if (!suspect || mutation.attemptCount < suspect.attemptCount) suspect = mutation;
      continue;
    }
    const separatorBytes = batch.length > 0 ? 1 : 0;
    bodyBytes += separatorBytes + byteLength(JSON.stringify(mutation.command));
    if (batch.length > 0 && bodyBytes > maxPushBodyBytes) break;
    batch.push(mutation);
    if (batch.length === maxCommandsPerPush) break;
  }
  return batch.length === 0 && suspect ? [suspect] : batch;
}

/** Whether something waits that could go out now. */
export async function isAnythingToSend(): Promise<boolean> {
  const mutations = await loadUnresolvedMutations();
  const pendingChanges = await readAllRows(posDatabase.localPendingChanges);
  return selectPushBatch(mutations, pendingChanges, Date.now()).length > 0;
}

/** What goes nowhere before a refused command is settled, by the id of that one. */
export function commandsBehindRefused(
  mutations: readonly SyncMutation[],
  pendingChanges: readonly LocalPendingChange[],
): Map<string, SyncMutation[]> {
  const behind = new Map<string, SyncMutation[]>();
  for (const { mutation, stuckBehind } of inTheirOrder(mutations, pendingChanges)) {
    if (isFailed(mutation)) continue;
    for (const id of stuckBehind) behind.set(id, [...(behind.get(id) ?? []), mutation]);
  }
  return behind;
}

interface QueuedCommand {
  mutation: SyncMutation;
  /** It has to wait for an earlier one. */
  isHeldBack: boolean;
  /** The ids of those among them that no longer get through by themselves. */
  stuckBehind: readonly string[];
}

function* inTheirOrder(
  mutations: readonly SyncMutation[],
  pendingChanges: readonly LocalPendingChange[],
): Generator<QueuedCommand> {
  const changesOf = groupBy(pendingChanges, ({ mutationId }) => mutationId);
  const earlier: EarlierCommands = {
    changed: new Map(),
    created: new Map(),
    moved: new Map(),
    refusedMoves: new Map(),
    awaitedStock: new Set(),
    awaitedCounts: new Set(),
    awaitedReaders: new Set(),
    awaitingEdit: new Set(mutations.filter(awaitsEdit).map(({ id }) => id)),
  };
  for (const mutation of mutations) {
    const effects = effectsOf(mutation, changesOf.get(mutation.id) ?? []);
    yield { mutation, ...followEarlier(mutation, effects, earlier) };
  }
}

/** It travels alone: it must not hold up others a second time. */
export function isSuspect({ lastErrorCode }: SyncMutation): boolean {
  return lastErrorCode !== null && failedRequestCodes.includes(lastErrorCode);
}

/** What a restored server gets again it had taken before, and what was paid or voided later rests on it. */
function isNeverTaken(mutation: SyncMutation): boolean {
  return isSuspect(mutation) && mutation.attemptCount >= attemptsUntilStuck && !isRestoreReplay(mutation);
}

interface CommandEffects {
  changes: string[];
  /** What was refused and is entered anew in its form must go out before whatever was refused for want of it. */
  creates: ReadonlySet<string>;
  /** What customers owe by now: all that one of them buys changes the same record. */
  balances: string[];
  touched: string[];
  /** What it was made over and doesn't change: the server refuses it once somebody has changed them. */
  comparedWith: string[];
  /** Variants at places, from which pieces go and to which they come. */
  takesFrom: string[];
  bringsTo: string[];
  isCount: boolean;
}

function effectsOf({ command }: SyncMutation, pendingChanges: readonly LocalPendingChange[]): CommandEffects {
  const movements = pendingChanges.flatMap(({ table, payload }) =>
    table === 'stockMovements' && payload ? [payload as StockMovement] : [],
  );
  const placesOf = (isMeant: (quantityDelta: number) => boolean) =>
    movements
      .filter(({ quantityDelta }) => isMeant(quantityDelta))
      .map(({ variantId, locationId }) => `${variantId}@${locationId}`);
  const isBalance = ({ table }: LocalPendingChange) => table === 'customerDebtProjections';
  return {
    changes: pendingChanges.filter((change) => !isBalance(change)).map(pendingChangeKey),
    creates: new Set(
      (command.baseUpdatedAt ?? null) === null ? collectCreatedRecordKeys(command).map(pendingChangeKey) : [],
    ),
    balances: pendingChanges.filter(isBalance).map(pendingChangeKey),
    touched: collectTouchedRecordKeys(command).map(pendingChangeKey),
    comparedWith:
      command.type === 'purchase.save' && command.payload.supplierBaseUpdatedAt
        ? [pendingChangeKey({ table: 'suppliers', recordId: command.payload.purchase.supplierId })]
        : [],
    takesFrom: placesOf((quantity) => quantity < 0),
    bringsTo: placesOf((quantity) => quantity > 0),
    isCount: command.type === 'inventory.adjust',
  };
}

/** What the unsettled commands so far change, create and move, and whether they still have a way to the server. */
interface EarlierCommands {
  changed: Map<string, Prospect>;
  created: Map<string, Prospect>;
  moved: Map<string, Prospect>;
  /** Of refused commands. */
  refusedMoves: Map<string, SyncMutation[]>;
  awaitedStock: Set<string>;
  awaitedCounts: Set<string>;
  /** Records over which they were made. */
  awaitedReaders: Set<string>;
  /** The ids of those that let an edit pass. */
  awaitingEdit: ReadonlySet<string>;
}

/** The ids of the commands without which it goes nowhere; none while it is on its way. */
type Prospect = readonly string[];

const isOnItsWay = (prospect: Prospect | undefined) => prospect?.length === 0;

/** Tells whether the command has to wait for one of them, and joins it to them. */
function followEarlier(
  mutation: SyncMutation,
  effects: CommandEffects,
  earlier: EarlierCommands,
): Omit<QueuedCommand, 'mutation'> {
  const { changed, created, moved, refusedMoves, awaitedStock, awaitedCounts, awaitedReaders } = earlier;
  const places = [...effects.takesFrom, ...effects.bringsTo];
  // A purchase may also have got another day meanwhile, over which the edit is made then.
  const isEdit =
    editedRecordKey(mutation) !== null || mutation.command.type === 'purchase.set-estimated-arrival';
  const letsPass = (prospect: Prospect) =>
    isEdit && !isOnItsWay(prospect) && prospect.every((id) => earlier.awaitingEdit.has(id));
  const blockers = [
    ...[...effects.changes, ...effects.balances]
      .filter((key) => !effects.creates.has(key) || isOnItsWay(changed.get(key)))
      .map((key) => changed.get(key)),
    ...effects.touched.map((key) => created.get(key)),
    ...(effects.isCount ? movesBeforeCount(mutation, places, earlier) : []),
  ]
    .filter((prospect) => prospect !== undefined)
    .filter((prospect) => !letsPass(prospect));
  const isHeldBack =
    blockers.length > 0 ||
    effects.takesFrom.some((place) => awaitedStock.has(place)) ||
    places.some((place) => awaitedCounts.has(place)) ||
    effects.changes.some((key) => awaitedReaders.has(key));
  const follows = { isHeldBack, stuckBehind: [...new Set(blockers.flat())] };
  if (!orderingBlockingStatuses.includes(mutation.status)) return follows;

  const isStuckItself = isFailed(mutation) || isNeverTaken(mutation);
  const prospect = isStuckItself ? [mutation.id] : follows.stuckBehind;
  const isStuck = prospect.length > 0;
  for (const key of effects.changes) changed.set(key, prospect);
  for (const key of awaitedKeysOf(mutation)) created.set(key, prospect);
  for (const place of places) {
    if (isFailed(mutation)) refusedMoves.set(place, [...(refusedMoves.get(place) ?? []), mutation]);
    else if (!moved.get(place)?.length) moved.set(place, prospect);
  }
  // What no longer gets through brings nothing, nor does what waits for it: they must not hold up the shop, nor what
  // their customer buys next.
  if (isStuck) return follows;
  for (const key of effects.balances) changed.set(key, prospect);
  for (const place of effects.bringsTo) awaitedStock.add(place);
  if (effects.isCount) for (const place of places) awaitedCounts.add(place);
  for (const key of effects.comparedWith) awaitedReaders.add(key);
  return follows;
}

/** Neither the deletion of a shortage nor a cargo names the line whose pieces are free then: what it was made over does. */
export function awaitedKeysOf({ command, basis }: SyncMutation): string[] {
  const isDeletion = command.type === 'purchase.delete-shortage';
  const shortage = isDeletion ? purchaseShortageSchema.safeParse(basis).data : undefined;
  const loaded = command.type === 'cargo.save' ? loadedCargoSchema.safeParse(basis).data : undefined;
  const lineIds = [shortage, ...(loaded?.items ?? [])].map((row) => row?.purchaseLineId);
  const ofLines = keys('procurementCargoItems', lineIds);
  return [...collectCreatedRecordKeys(command), ...ofLines].map(pendingChangeKey);
}

/** Of refused ones only those whose pieces were still shown to him who counted: now he sees what the server has. */
function movesBeforeCount(
  { createdAt }: SyncMutation,
  places: readonly string[],
  { moved, refusedMoves }: EarlierCommands,
): (Prospect | undefined)[] {
  const refused = places
    .flatMap((place) => refusedMoves.get(place) ?? [])
    .filter(({ authoritativeRefreshAt }) => createdAt <= (authoritativeRefreshAt ?? Infinity));
  return [...places.map((place) => moved.get(place)), ...refused.map(({ id }) => [id])];
}

function byteLength(text: string): number {
  return textEncoder.encode(text).byteLength;
}
