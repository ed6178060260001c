import { expect, test } from 'vitest';
import { sampleMovement } from '../domain/commands/sample-records';
import { posDatabase } from '../store/database';
import { readPack } from '../store/row-packs';
import { stockSums } from '../store/stock-sums';
import { countApart } from './count-apart';

test('a thread of its own counts the stock into its pack, and says so where it cannot', async () => {
  await posDatabase.stockMovements.put(sampleMovement({ quantityDelta: 7 }));
  expect(await countApart('stockSums')).toBe(true);
  const pack = await readPack('stockSums', `${posDatabase.verno} ${stockSums.version}`);
  expect(pack?.rows).toMatchObject([{ quantityDelta: 7, rowCount: 1 }]);
  expect(await countApart('no such count')).toBe(false);
});
