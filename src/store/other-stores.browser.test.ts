import { beforeEach, expect, it } from 'vitest';
import {
  samplePayment,
  samplePaymentAllocation,
  sampleSale,
  sampleSaleLine,
} from '../domain/commands/sample-records';
import { posDatabase } from './database';
import { loadOtherStorePurchases, loadStockOverview } from './other-stores';
import { clearDevice, testId } from './test-device';

const idsOf = (rows: readonly { id: string }[]) => rows.map(({ id }) => id).sort();

beforeEach(clearDevice);

it('finds what a customer bought and paid elsewhere, without what this device holds itself', async () => {
  const customerId = testId(1);
  const [ownSale, otherSale, hiddenSale, strangersSale] = [11, 12, 13, 14].map(testId);
  const [ownPayment, otherPayment] = [21, 22].map(testId);
  const summary = { storeId: null, customerId, status: 'finalized', saleType: 'retail', finalizedAt: 1 };
  await posDatabase
    .table('customerPurchaseSales')
    .bulkAdd([
      sampleSale({ id: ownSale, customerId }),
      sampleSale({ id: otherSale, customerId }),
      { ...summary, id: hiddenSale },
      sampleSale({ id: strangersSale, customerId: testId(2) }),
    ]);
  await posDatabase
    .table('customerPurchaseLines')
    .bulkAdd([
      sampleSaleLine({ id: testId(31), saleId: otherSale }),
      { id: testId(32), storeId: null, saleId: otherSale, variantId: testId(5), quantity: 1 },
      sampleSaleLine({ id: testId(33), saleId: ownSale }),
    ]);
  await posDatabase.customerPurchasePayments.bulkAdd([
    samplePayment({ id: ownPayment, customerId }),
    samplePayment({ id: otherPayment, customerId }),
  ]);
  await posDatabase.customerPurchasePaymentAllocations.bulkAdd([
    samplePaymentAllocation({ id: testId(41), saleId: ownSale, paymentId: ownPayment }),
    samplePaymentAllocation({ id: testId(42), saleId: ownSale, paymentId: otherPayment }),
    samplePaymentAllocation({ id: testId(43), saleId: strangersSale, paymentId: ownPayment }),
    samplePaymentAllocation({ id: testId(44), saleId: strangersSale, paymentId: testId(23) }),
  ]);

  const found = await loadOtherStorePurchases({
    customerId,
    sales: [sampleSale({ id: ownSale, customerId })],
    payments: [samplePayment({ id: ownPayment, customerId })],
    paymentAllocations: [samplePaymentAllocation({ id: testId(41) })],
  });
  expect(idsOf(found.sales)).toEqual([otherSale]);
  expect(idsOf(found.saleLines)).toEqual([testId(31)]);
  expect(idsOf(found.payments)).toEqual([otherPayment]);
  expect(idsOf(found.paymentAllocations)).toEqual([testId(42), testId(43)]);
});

it.each([
  ['all variants', undefined, [61, 62]],
  ['some variants', [testId(52)], [62]],
  ['no variant', [], []],
])('gives the stock levels of %s with every store and location', async (_name, variantIds, levels) => {
  await posDatabase.table('stockOverviewStores').add({ id: testId(1) });
  await posDatabase.table('stockOverviewLocations').add({ id: testId(2) });
  await posDatabase.table('stockOverviewLevels').bulkAdd([
    { id: testId(61), variantId: testId(51) },
    { id: testId(62), variantId: testId(52) },
  ]);
  const overview = await loadStockOverview(variantIds);
  expect(idsOf(overview.levels)).toEqual(levels.map(testId));
  expect([overview.stores.length, overview.locations.length]).toEqual([1, 1]);
});
