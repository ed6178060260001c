import { expect, test } from 'vitest';
import { someLedgerRow } from '../../accounting/ledger/random-ledger-in-test';
import { sampleSaleLine } from '../../domain/commands/sample-records';
import { posDatabase } from '../../store/database';
import { upTo } from '../../store/figures/kept-counts-in-test';
import { testId } from '../../store/test-device';
import { loadBoughtLines } from './bought-lines';

test('a customer has bought what the tables say, whosever a sale or a line was before', async () => {
  const { sales, saleLines } = posDatabase;
  for (let step = 0; step < 300; step += 1) {
    const line = sampleSaleLine({
      id: testId(200 + upTo(90)),
      saleId: testId(upTo(60)),
      quantity: 1 + upTo(9),
    });
    await [
      () => sales.put(someLedgerRow.sales()),
      () => saleLines.put(line),
      () => sales.delete(testId(upTo(60))),
      () => saleLines.delete(line.id),
    ][upTo(4)]?.();
    const customerId = testId(901 + upTo(5));
    const own = await sales.where('customerId').equals(customerId).toArray();
    const lines = await saleLines
      .where('saleId')
      .anyOf(own.map(({ id }) => id))
      .toArray();
    const bought = await loadBoughtLines(customerId, own, []);
    expect(new Set(bought), `step ${step}`).toEqual(new Set(lines));
  }
});
