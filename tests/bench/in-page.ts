import { posDatabase } from '../../src/store/database';
import { readAllRows } from '../../src/store/rows';
import { beginSnapshotStaging, stageSnapshotPage } from '../../src/store/snapshot-staging';
import { testDeviceId, testSession } from '../../src/store/test-device';
import { applyStagedSnapshot } from '../../src/sync/exchange/snapshot';
import { buildYear } from './year';

// Runs on a page of the app's own origin. Every function answers with milliseconds.

async function timed(work: () => PromiseLike<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

export function fillDatabase(): Promise<number> {
  localStorage.setItem('quillet:phone-demo', '1');
  return timed(async () => {
    for (const [name, rows] of Object.entries(buildYear(Date.now()))) {
      for (let from = 0; from < rows.length; from += 10_000) {
        await posDatabase.table(name).bulkPut(rows.slice(from, from + 10_000));
      }
    }
  });
}

/** What the database itself needs for whole tables. */
export function readPlainly(tables: readonly string[]): Promise<number> {
  return timed(async () => {
    for (const name of tables) await posDatabase.table(name).toArray();
  });
}

export function readThroughStore(tables: readonly string[]): Promise<number> {
  return timed(async () => {
    for (const name of tables) await readAllRows(posDatabase.table(name));
  });
}

const snapshotRows = 20_000;

function snapshotMovements() {
  return (buildYear(Date.now()).stockMovements ?? []).slice(0, snapshotRows);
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
    scopeResetRequired: false,
    assertSessionIdentity: noCheck,
  });
  return timed(() => applyStagedSnapshot(snapshotId, session, testDeviceId, () => undefined));
}

export async function putPlainly(): Promise<number> {
  const movements = snapshotMovements();
  await posDatabase.stockMovements.clear();
  return timed(() => posDatabase.stockMovements.bulkPut(movements));
}
