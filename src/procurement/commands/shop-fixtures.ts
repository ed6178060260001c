import {
  sampleLot,
  sampleMovement,
  sampleProduct,
  sampleVariant,
} from '../../domain/commands/sample-records';
import { toDayKey } from '../../domain/format/days';
import { buildStoreLocation, defaultStoreLocationId } from '../../domain/records/locations';
import { posDatabase } from '../../store/database';
import { loadLocalStockLots, loadLocalStockMovements } from '../../store/large-tables-in-test';
import { stockBalanceByLot, stockBalanceByVariant } from '../../store/stock-balances';
import {
  loadLocalProcurementCargoItems,
  loadLocalProcurementCorrections,
  loadLocalProducts,
  loadLocalProductVariants,
  loadLocalPurchaseLines,
  loadLocalPurchaseReceipts,
  loadLocalPurchaseShortages,
  loadLocalPurchases,
  loadLocalSupplierPayments,
  loadLocalSuppliers,
} from '../../store/table-readers';
import { testId, testStore } from '../../store/test-device';
import { type DeviceMode, openDevice } from '../../sync/test-modes';
import { answerRequests } from '../../sync/test-network';
import type { PurchaseLineInput } from '../rules/purchase-lines';
import { correctProcurement, type ProcurementCorrectionInput } from './corrections';
import { savePurchase } from './purchases';
import { receivePurchaseLine } from './receipts';
import type { PurchaseReceiveInput } from './receive-input';

export const shopProduct = sampleProduct({ modelName: '2512 Классик', searchText: '2512 классик' });
export const shopVariant = sampleVariant({ searchText: '2512 классик' });
export const startingStock = 6;
export const supplierId = testId(101);
export const locationId = defaultStoreLocationId;

/** A shop with a few pieces of one shirt, and a supplier in China. */
export async function openProcurementShop(mode: DeviceMode, oldPieces = startingStock): Promise<void> {
  await openDevice(mode);
  if (mode !== 'demo') {
    answerAppVersion({ versionCode: 200, minSupportedAppVersionCode: 200 });
    await posDatabase.stores.put(testStore({ primaryStockLocationId: locationId }));
  }
  const lot = sampleLot();
  await posDatabase.products.add(shopProduct);
  await posDatabase.productVariants.add(shopVariant);
  await posDatabase.stockLocations.add(buildStoreLocation());
  await posDatabase.stockLots.add(lot);
  await posDatabase.stockMovements.add(
    sampleMovement({ lotId: lot.id, locationId, quantityDelta: oldPieces }),
  );
  await posDatabase.suppliers.add({
    id: supplierId,
    businessId: mode === 'demo' ? null : testId(1),
    name: 'Ли Вэй',
    searchText: 'ли вэй',
    region: 'china',
    currency: 'CNY',
    isActive: true,
    note: null,
    createdAt: 1,
    updatedAt: 1,
  });
}

/** The server tells which builds it serves, and can't be reached for anything else. Null: not even for that. */
export function answerAppVersion(version: object | null) {
  return answerRequests(({ path }) =>
    version && path === '/api/app-version'
      ? Response.json(version)
      : Promise.reject(new TypeError('Failed to fetch')),
  );
}

export const today = () => toDayKey(Date.now());

export const lineInput = (fields: Partial<PurchaseLineInput> = {}): PurchaseLineInput => ({
  modelName: shopProduct.modelName,
  category: null,
  color: null,
  sizeRangeText: null,
  piecesPerPack: 10,
  orderedQuantityPieces: 30,
  orderedUnitPriceLocal: 100_000,
  note: null,
  ...fields,
});

/** Answers with what every other command asks for. */
export async function order(
  fields: Partial<PurchaseLineInput> = {},
  mode: 'operational' | 'historical' = 'operational',
): Promise<{ purchaseId: string; purchaseLineId: string }> {
  const lines = [lineInput(fields)];
  const purchaseId = await savePurchase({ supplierId, mode, orderedDayKey: today(), note: null, lines });
  const line = (await readBooks()).lines.find((stored) => stored.purchaseId === purchaseId);
  return { purchaseId, purchaseLineId: line?.id ?? '' };
}

/** 10 CNY a piece at 7.2 for a dollar and 12 650 for that: 17 570, which is rounded up to 20 000. */
export function receive(
  line: { purchaseId: string; purchaseLineId: string },
  receivedQuantityPieces: number,
  fields: Partial<PurchaseReceiveInput> = {},
): Promise<string> {
  return receivePurchaseLine({
    ...line,
    receivedDayKey: today(),
    receivedQuantityPieces,
    receivedPackCount: 0,
    receivedLooseQuantity: receivedQuantityPieces,
    actualUnitPriceLocal: 100_000,
    cargoUsdPerUnit: 0,
    usdToLocalRate: 72_000,
    usdToUzsRate: 126_500_000,
    wholesalePriceUzs: 30_000,
    retailPriceUzs: 40_000,
    locationId,
    note: null,
    ...fields,
  });
}

export function correct(
  line: { purchaseId: string; purchaseLineId: string },
  fields: Partial<ProcurementCorrectionInput>,
): Promise<string> {
  return correctProcurement({
    ...line,
    quantityDeltaPieces: 0,
    amountLocalDelta: 0,
    locationId,
    dayKey: today(),
    note: null,
    ...fields,
  });
}

async function inOrder<Row extends { createdAt: number }>(rows: Promise<readonly Row[]>): Promise<Row[]> {
  return (await rows).toSorted((a, b) => a.createdAt - b.createdAt);
}

/**
 * As the screens see it, the oldest first. In one transaction, because the copies of the large tables in memory don't notice that a test
 * has emptied the device.
 */
export function readBooks() {
  return posDatabase.transaction('r', posDatabase.tables, async () => {
    const stockMovements = await inOrder(loadLocalStockMovements());
    return {
      suppliers: await inOrder(loadLocalSuppliers()),
      purchases: await inOrder(loadLocalPurchases()),
      lines: await inOrder(loadLocalPurchaseLines()),
      receipts: await inOrder(loadLocalPurchaseReceipts()),
      shortages: await inOrder(loadLocalPurchaseShortages()),
      corrections: await inOrder(loadLocalProcurementCorrections()),
      cargoItems: await inOrder(loadLocalProcurementCargoItems()),
      payments: await inOrder(loadLocalSupplierPayments()),
      products: await inOrder(loadLocalProducts()),
      variants: await inOrder(loadLocalProductVariants()),
      lots: await inOrder(loadLocalStockLots()),
      stockMovements,
      onHand: stockBalanceByVariant(stockMovements),
      lotBalances: stockBalanceByLot(stockMovements),
    };
  });
}
