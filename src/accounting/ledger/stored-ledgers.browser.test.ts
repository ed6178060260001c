import { expect, test } from 'vitest';
import { posDatabase } from '../../store/database';
import { oneOf, upTo } from '../../store/kept-counts-in-test';
import { inOrderOfIds } from '../../store/sums';
import { testId } from '../../store/test-device';
import { someLedgerRow } from './random-ledger-in-test';
import { readStoredLedger } from './stored-ledgers';

test('the rows in memory are those on disk, whosever a changed one was before', async () => {
  const tables = ['sales', 'payments', 'paymentAllocations'] as const;
  const read = async (customerId: string) =>
    Object.values(await readStoredLedger(customerId)).map((rows) => inOrderOfIds<{ id: string }>(rows));
  for (let step = 0; step < 400; step += 1) {
    const name = oneOf(tables);
    const rows = Array.from({ length: 1 + upTo(4) }, () => someLedgerRow[name]());
    const table = posDatabase.table(name);
    if (upTo(3) > 0) await table.bulkPut(rows);
    else await table.bulkDelete(rows.map(({ id }) => id));
    const customerId = testId(901 + upTo(5));
    const stored = await posDatabase.transaction('r', tables, () => read(customerId));
    expect(await read(customerId), `step ${step}`).toEqual(stored);
  }
});
