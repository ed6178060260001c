import { afterEach, expect, test } from 'vitest';
import { randomSource } from '../../../tests/random';
import { sampleLot, sampleMovement } from '../../domain/commands/sample-records';
import { defaultStoreLocationId } from '../../domain/records/locations';
import { beginWrite } from '../../session/begin-write';
import { posDatabase } from '../../store/database';
import { loadStockSums } from '../../store/figures/stock-sums';
import { loadVariantStock } from '../../store/figures/variant-stock';
import { testId } from '../../store/test-device';
import { closeShop, fillDraft, openShop, shopVariant } from '../accounting-fixtures';
import { prepareFinalizeRecords } from './prepare-finalize';

afterEach(closeShop);

const { upTo } = randomSource(3);

/** What the sale takes from which lot, at which cost, or why it is refused. */
async function sell(quantity: number): Promise<unknown> {
  const writer = await beginWrite('everyone');
  const request = { draftId: await fillDraft({ quantity }), paymentAmountNow: 0, paymentMethod: null };
  return prepareFinalizeRecords(request, { writer, pendingChanges: [] }).then(
    ({ saleLines, saleLineLotAllocations, stockMovements }) => ({
      costs: saleLines.map(({ costTotal, profitTotal }) => [costTotal, profitTotal]),
      takes: saleLineLotAllocations.map((take) => [take.lotId, take.quantity, take.unitCost]),
      moved: stockMovements.map(({ lotId, quantityDelta }) => [lotId, quantityDelta]),
    }),
    (error: Error) => error.message,
  );
}

test('a best seller is sold from the same lots at the same cost, whether its movements are read or their sums', async () => {
  await openShop('owner');
  await posDatabase.stockMovements.clear();
  const lots = Array.from({ length: 12 }, (_none, index) =>
    sampleLot({
      id: testId(200 + index),
      unitCost: index === 11 ? 0 : 50 + index,
      createdAt: index === 11 ? 9 : upTo(5),
    }),
  );
  await posDatabase.stockLots.bulkAdd(lots);
  const movements = lots.flatMap(({ id: lotId }, lot) => {
    const sold = Array.from({ length: 30 }, () => -1 - upTo(3));
    const left = lot % 3 === 0 ? 0 : 7 * lot;
    const received = left - sold.reduce((sum, pieces) => sum + pieces, 0);
    return [received, ...sold].map((quantityDelta, index) =>
      sampleMovement({
        id: testId(1_000 + 100 * lot + index),
        lotId,
        locationId: lot === 4 ? testId(30) : defaultStoreLocationId,
        quantityDelta,
      }),
    );
  });
  await posDatabase.stockMovements.bulkAdd(movements);
  const sellAll = async () => {
    const sales: unknown[] = [];
    for (const quantity of [1, 7, 8, 30, 100, 250, 300, 5_000]) sales.push(await sell(quantity));
    return sales;
  };
  const countRead = async () => (await loadVariantStock([shopVariant.id], [])).stockMovements.length;

  const soldByMovements = await sellAll();
  expect(await countRead()).toBe(movements.length);
  await loadStockSums([]);
  expect(await countRead()).toBeLessThan(20);
  expect(await sellAll()).toEqual(soldByMovements);
  const refusals = soldByMovements.filter((sale) => typeof sale === 'string');
  expect(new Set(refusals).size, 'a lot without a cost, and too few pieces').toBe(2);
});
