import {
  addVariantToSaleDraft,
  createSaleDraft,
  updateSaleDraftDetails,
} from '../../src/accounting/drafts/draft-store';
import { finalizeSale } from '../../src/accounting/finalize/finalize-sale';
import { soldGoods } from '../../src/accounting/report/sold-goods';
import { generateUuid } from '../../src/domain/records/ids';
import { defaultStoreLocationId } from '../../src/domain/records/locations';
import { phoneDemoStorageKey } from '../../src/platform/run-mode';
import { onboardingIdentity, storeOnboardingOutcome } from '../../src/shell/onboarding/onboarding-identity';
import { posDatabase } from '../../src/store/database';
import { readPack } from '../../src/store/row-packs';
import { beginSnapshotStaging, stageSnapshotPage } from '../../src/store/snapshot-staging';
import { storeSignIn, testDeviceId, testSession, testStore } from '../../src/store/test-device';
import { applyStagedSnapshot } from '../../src/sync/exchange/snapshot';
import { loadUnresolvedMutations } from '../../src/sync/queue/mutation-store';
import { buildYear } from './year';
import { buildWarehouseMap } from './year-of-map';
import { buildYearOfPurchases } from './year-of-purchases';

// Runs on a page of the app's own origin. Every function answers with milliseconds.

async function timed(work: () => PromiseLike<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

export function beginDemo(): void {
  localStorage.setItem(phoneDemoStorageKey, '1');
}

/** Year by year: ten of them do not fit into a page. */
export async function fillYear(yearsAgo: number): Promise<void> {
  const now = Date.now();
  const newest = { ...buildYearOfPurchases(now), ...buildWarehouseMap(now) };
  const tables = { ...buildYear(now, yearsAgo), ...(yearsAgo === 0 ? newest : {}) };
  for (const [name, rows] of Object.entries(tables)) {
    for (let from = 0; from < rows.length; from += 10_000) {
      await posDatabase.table(name).bulkPut(rows.slice(from, from + 10_000));
    }
  }
}

/** The same shop with a server, in the one store that its rows belong to. */
export async function signIn(): Promise<void> {
  localStorage.removeItem(phoneDemoStorageKey);
  const session = testSession();
  await storeSignIn(session);
  const identity = onboardingIdentity(session, true);
  // The offered tour would lie over the screen.
  if (identity) storeOnboardingOutcome(identity, 'skipped');
  await posDatabase.stores.put(testStore({ primaryStockLocationId: defaultStoreLocationId }));
}

/** Sells once, and lets as many copies of that sale wait as are still lacking. */
export async function fillQueue(count: number): Promise<void> {
  const { localPendingChanges, syncMutations } = posDatabase;
  const waiting = (await loadUnresolvedMutations()).length;
  if (waiting >= count) return;
  // Copies take their pieces too, so each queue sells goods of its own.
  const variants = await posDatabase.productVariants.offset(count).limit(3).toArray();
  const draftId = await createSaleDraft('wholesale');
  for (const { id } of variants) await addVariantToSaleDraft({ draftId, variantId: id, quantity: 1 });
  const customer = await posDatabase.customers.limit(1).first();
  await updateSaleDraftDetails({ draftId, customerId: customer?.id ?? null });
  await finalizeSale({ draftId, paymentAmountNow: 10_000, paymentMethod: 'cash', additionalDebtAmount: 0 });
  const sold = (await loadUnresolvedMutations()).at(-1);
  if (!sold) throw new Error('The sale does not wait.');
  const changes = await localPendingChanges.where('mutationId').equals(sold.id).toArray();
  const ids = [sold.id, ...changes.map(({ recordId }) => recordId)];
  const copies = Array.from({ length: count - waiting - 1 }, () => {
    const text = ids.reduce(
      (json, id) => json.replaceAll(id, generateUuid()),
      JSON.stringify({ mutation: sold, changes }),
    );
    return JSON.parse(text) as { mutation: typeof sold; changes: typeof changes };
  });
  await syncMutations.bulkAdd(copies.map(({ mutation }) => mutation));
  await localPendingChanges.bulkAdd(copies.flatMap((copy) => copy.changes));
}

export async function countUnsent(): Promise<number> {
  return (await loadUnresolvedMutations()).length;
}

/** The app counts what its lists and reports show while nobody waits, and this last. */
export async function isEverythingCounted(): Promise<boolean> {
  return (await readPack(soldGoods.name, `${posDatabase.verno} ${soldGoods.version}`)) !== null;
}

/** What the database itself needs for whole tables. */
export function readPlainly(tables: readonly string[]): Promise<number> {
  return timed(async () => {
    for (const name of tables) await posDatabase.table(name).toArray();
  });
}

const snapshotRows = 20_000;

function snapshotMovements() {
  return (buildYear(Date.now(), 0).stockMovements ?? []).slice(0, snapshotRows);
}

/** Clears the business's data first, as a full snapshot does. */
export async function writeSnapshot(): Promise<number> {
  const session = testSession();
  const noCheck = async () => undefined;
  await posDatabase.authSession.put(session);
  const movements = snapshotMovements();
  const { snapshotId } = await beginSnapshotStaging(session, noCheck);
  await stageSnapshotPage({
    snapshotId,
    session,
    expectedContinuation: null,
    response: {
      changes: movements.map((payload, index) => ({
        version: index + 1,
        table: 'stockMovements' as const,
        recordId: payload.id,
        operation: 'upsert' as const,
        payload,
        changedAt: 1,
      })),
      latestCursor: movements.length,
      cacheShapeVersion: 7,
    },
    assertSessionIdentity: noCheck,
  });
  return timed(() => applyStagedSnapshot(snapshotId, session, testDeviceId, () => undefined));
}

export async function putPlainly(): Promise<number> {
  const movements = snapshotMovements();
  await posDatabase.stockMovements.clear();
  return timed(() => posDatabase.stockMovements.bulkPut(movements));
}
