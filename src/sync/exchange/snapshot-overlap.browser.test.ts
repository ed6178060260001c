import { afterEach, expect, test, vi } from 'vitest';
import { randomSource } from '../../../tests/random';
import type { ChangeRecord } from '../../domain/commands/change-records';
import { sampleMovement, sampleSaleLine } from '../../domain/commands/sample-records';
import { posDatabase } from '../../store/database';
import { readAllRows } from '../../store/rows';
import { signInOnDevice, testId, testNow, testStore } from '../../store/test-device';
import { pullPage, serve, upsert } from '../test-server';
import { pullChanges } from './pull';

const binding = { businessGeneration: testId(100), databaseEpoch: testId(101) };
const random = randomSource(1);
const byId = (rows: readonly { id: string }[]) => new Map(rows.map((row) => [row.id, row]));

afterEach(() => vi.restoreAllMocks());

/** Few rows with few versions each, so that most come as they are stored, and some again or as deleted. */
function anyChange(): ChangeRecord {
  const [id, quantity] = [testId(500 + random.upTo(12)), 1 + random.upTo(2)];
  const change = random.chance(0.5)
    ? upsert('saleLines', sampleSaleLine({ id, quantity }))
    : upsert('stockMovements', sampleMovement({ id, quantityDelta: quantity }));
  return random.chance(0.15) ? { ...change, operation: 'delete', payload: null } : change;
}

test('whatever a snapshot repeats, changes back or deletes, the device ends with exactly its rows', async () => {
  await signInOnDevice();
  for (let round = 0; round < 30; round += 1) {
    const pages = Array.from({ length: 1 + random.upTo(4) }, () =>
      Array.from({ length: random.upTo(12) }, anyChange),
    );
    const expected = { saleLines: new Map<string, unknown>(), stockMovements: new Map<string, unknown>() };
    for (const { table, recordId, operation, payload } of pages.flat()) {
      const rows = expected[table as keyof typeof expected];
      if (operation === 'delete') rows.delete(recordId);
      else rows.set(recordId, payload);
    }
    let page = 0;
    serve({
      pull: () => {
        const changes = [...(page === 0 ? [upsert('stores', testStore())] : []), ...(pages[page] ?? [])];
        page += 1;
        const hasMore = page < pages.length;
        const phase = page === 1 ? 'tables' : 'catch-up';
        return pullPage({
          ...binding,
          changes,
          latestCursor: 10 + page,
          hasMore,
          snapshotPhase: phase,
          serverTime: testNow,
          ...(hasMore && { snapshotContinuation: `v1.a.${page}.c` }),
        });
      },
    });
    await pullChanges({ forceFullRefresh: true });
    for (const [name, rows] of Object.entries(expected)) {
      expect(byId(await posDatabase.table(name).toArray()), `round ${round}: ${name}`).toEqual(rows);
      expect(byId(await readAllRows(posDatabase.table(name))), `round ${round}: ${name} in memory`).toEqual(
        rows,
      );
    }
  }
});
