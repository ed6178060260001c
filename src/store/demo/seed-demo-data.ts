import { posDatabase } from '../database';
import { buildDemoDataSet } from './demo-data-set';
import { isDemoUpToDate } from './demo-version';
import { upgradeDemoData } from './upgrade-demo-data';

/** Fills an empty database with the demo shop; demo data that are already there are brought up to date. */
export async function seedDemoData(): Promise<void> {
  if (isDemoUpToDate(await posDatabase.appSettings.get('app'))) return;
  await posDatabase.transaction('rw', demoTables(), async () => {
    const settings = await posDatabase.appSettings.get('app');
    if (isDemoUpToDate(settings)) return;
    if (await hasBusinessData()) {
      await upgradeDemoData(settings);
    } else {
      await insertDemoDataSet();
    }
  });
}

function demoTables() {
  return [
    posDatabase.products,
    posDatabase.productVariants,
    posDatabase.customers,
    posDatabase.stockLocations,
    posDatabase.stockLots,
    posDatabase.saleDrafts,
    posDatabase.sales,
    posDatabase.saleLines,
    posDatabase.saleLineLotAllocations,
    posDatabase.payments,
    posDatabase.paymentAllocations,
    posDatabase.stockMovements,
    posDatabase.suppliers,
    posDatabase.purchases,
    posDatabase.purchaseLines,
    posDatabase.purchaseReceipts,
    posDatabase.purchaseShortages,
    posDatabase.supplierPayments,
    posDatabase.appSettings,
  ];
}

async function hasBusinessData(): Promise<boolean> {
  const { products, productVariants, customers, sales, stockMovements } = posDatabase;
  for (const table of [products, productVariants, customers, sales, stockMovements]) {
    if ((await table.count()) > 0) return true;
  }
  return false;
}

async function insertDemoDataSet(): Promise<void> {
  const { appSettings, ...records } = buildDemoDataSet();
  await posDatabase.products.bulkAdd(records.products);
  await posDatabase.productVariants.bulkAdd(records.productVariants);
  await posDatabase.customers.bulkAdd(records.customers);
  await posDatabase.stockLocations.bulkAdd(records.stockLocations);
  await posDatabase.stockLots.bulkAdd(records.stockLots);
  await posDatabase.saleDrafts.bulkAdd(records.saleDrafts);
  await posDatabase.sales.bulkAdd(records.sales);
  await posDatabase.saleLines.bulkAdd(records.saleLines);
  await posDatabase.saleLineLotAllocations.bulkAdd(records.saleLineLotAllocations);
  await posDatabase.payments.bulkAdd(records.payments);
  await posDatabase.paymentAllocations.bulkAdd(records.paymentAllocations);
  await posDatabase.stockMovements.bulkAdd(records.stockMovements);
  await posDatabase.suppliers.bulkAdd(records.suppliers);
  await posDatabase.purchases.bulkAdd(records.purchases);
  await posDatabase.purchaseLines.bulkAdd(records.purchaseLines);
  await posDatabase.purchaseReceipts.bulkAdd(records.purchaseReceipts);
  await posDatabase.purchaseShortages.bulkAdd(records.purchaseShortages);
  await posDatabase.supplierPayments.bulkAdd(records.supplierPayments);
  await posDatabase.appSettings.put(appSettings);
}
