import { expect, test, vi } from 'vitest';
import { posDatabase } from '../../store/database';
import { oneOf, upTo } from '../../store/figures/kept-counts-in-test';
import { inOrderOfIds } from '../../store/figures/sums';
import { startNewRun } from '../../store/new-run-in-test';
import { readPack } from '../../store/row-packs';
import { rowsOfCustomer } from '../../store/rows-of-customers';
import { testId } from '../../store/test-device';
import { allocation, payment, sale } from '../accounting-fixtures';
import { someLedgerRow } from './random-ledger-in-test';
import { customerLedgers, readStoredLedger } from './stored-ledgers';

const tables = ['sales', 'payments', 'paymentAllocations'] as const;
const inOrder = (rows: readonly (readonly { id: string }[])[]) => rows.map(inOrderOfIds);
const read = async (customerId: string) => inOrder(Object.values(await readStoredLedger(customerId)));
/** Inside a transaction everything comes from the tables. */
const readPlainly = (customerId: string) =>
  posDatabase.transaction('r', tables, async () => read(customerId));

test('the rows in memory are those on disk, whosever a changed one was before', async () => {
  for (let step = 0; step < 400; step += 1) {
    const name = oneOf(tables);
    const rows = Array.from({ length: 1 + upTo(4) }, () => someLedgerRow[name]());
    const table = posDatabase.table(name);
    if (upTo(3) > 0) await table.bulkPut(rows);
    else await table.bulkDelete(rows.map(({ id }) => id));
    const customerId = testId(901 + upTo(5));
    expect(await read(customerId), `step ${step}`).toEqual(await readPlainly(customerId));
  }
});

test('after a start a regular is not looked for sale by sale again, and what has changed since is in it', async () => {
  const [customerId, other] = [testId(801), testId(802)];
  const numbers = Array.from({ length: 350 }, (_none, index) => 1_000 + index);
  const paidWith = (number: number) =>
    payment(5_000 + number, 'sale-time', 40, 1, { saleId: testId(number), customerId: null });
  await posDatabase.sales.bulkPut(numbers.map((number) => sale(number, 100, 1, { customerId })));
  await posDatabase.payments.bulkPut(numbers.map(paidWith));
  await posDatabase.paymentAllocations.bulkPut(
    numbers.map((number) => allocation(5_000 + number, number, 40, 1)),
  );
  await readStoredLedger(customerId);
  const kept = rowsOfCustomer(customerLedgers, customerId);
  const packed = async () => expect((await readPack(kept.name, posDatabase.verno))?.rows).toHaveLength(1_050);
  await vi.waitFor(packed, { timeout: 10_000 });

  // One sale goes to another customer, one comes from there with what was paid for it, and one payment is taken back.
  await posDatabase.sales.bulkPut([
    sale(1_000, 100, 1, { customerId: other }),
    sale(3_000, 100, 1, { customerId: other }),
  ]);
  await posDatabase.payments.put(paidWith(3_000));
  await posDatabase.sales.put(sale(3_000, 100, 1, { customerId }));
  await posDatabase.payments.delete(paidWith(1_001).id);

  const lookUps = vi.spyOn(IDBIndex.prototype, 'getAll');
  const { rows } = await (await startNewRun()).readKept(kept, undefined);
  expect(lookUps.mock.calls.length).toBeLessThan(10);
  lookUps.mockRestore();
  expect(inOrder(rows)).toEqual(await readPlainly(customerId));
});

test('a new customer is found while others go on buying', async () => {
  const sellToOthers = (at: number) =>
    posDatabase.sales.bulkPut(Array.from({ length: 20 }, (_none, index) => sale(4_000 + index, 100, at)));
  await sellToOthers(1);
  let isFound = false;
  const found = readStoredLedger(testId(803)).then(() => {
    isFound = true;
  });
  for (let round = 2; round < 50 && !isFound; round += 1) await sellToOthers(round);
  expect(isFound).toBe(true);
  await found;
});
