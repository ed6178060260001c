import { expect, test } from 'vitest';
import { sumSoldGoods } from '../../accounting/report/sold-goods';
import {
  sampleId,
  sampleMovement,
  sampleProduct,
  sampleSale,
  sampleSaleLine,
  sampleVariant,
} from '../../domain/commands/sample-records';
import { buildStoreLocation } from '../../domain/records/locations';
import type { PurchaseReceipt } from '../../domain/records/procurement';
import { testStore, testStoreId } from '../../store/test-device';
import { buildProductDetailSummary, type ProductDetailSources } from './product-detail-summary';
import { computeProductEarnings } from './product-earnings';
import { buildProductHistory } from './product-history';

const product = sampleProduct({ id: sampleId(1) });
const black = sampleVariant({ id: sampleId(11), productId: product.id, color: 'Чёрный', isActive: false });
const grey = sampleVariant({ id: sampleId(12), productId: product.id, color: 'Серый' });
const merged = sampleVariant({ id: sampleId(13), productId: sampleId(2), mergedIntoVariantId: grey.id });
const shop = buildStoreLocation(1, { id: sampleId(21), key: 'shop', label: 'Зал' });
const warehouse = {
  ...shop,
  id: sampleId(22),
  key: 'c1',
  label: 'C1',
  kind: 'warehouse-container' as const,
  isActive: false,
};

const sources: ProductDetailSources = {
  product,
  variants: [black, grey, merged],
  locations: [shop, warehouse],
  stores: [testStore({ name: 'Чорсу', primaryStockLocationId: shop.id })],
  currentStoreContext: { storeId: testStoreId, source: 'owner-selected' },
  stockScope: 'all-visible',
  movements: [],
  stockAvailabilityProjections: [],
};

test('money follows the discount of the whole sale; a return takes it back, but was sold all the same', () => {
  const line = (number: number, saleId: string, variantId: string, lineTotal: number) =>
    sampleSaleLine({ id: sampleId(number), saleId, variantId, lineTotal, quantity: 2, costTotal: 30 });
  const sales = [
    sampleSale({ id: sampleId(31), total: 150 }),
    sampleSale({ id: sampleId(32), total: 40, saleType: 'return', originType: 'return' }),
    sampleSale({ id: sampleId(33), total: 999, status: 'voided' }),
  ];
  const saleLines = [
    line(41, sampleId(31), merged.id, 100),
    line(42, sampleId(31), sampleId(99), 100),
    line(43, sampleId(32), grey.id, 40),
    line(44, sampleId(33), grey.id, 999),
  ];
  const variantIds = new Set([grey.id, merged.id]);
  expect(computeProductEarnings(variantIds, sumSoldGoods(sales, saleLines))).toEqual({
    revenue: 75 - 40,
    cost: 0,
    profit: 35,
    soldQuantity: 2,
  });
});

test('stock counts what was merged into the product; a voided receipt has not come', () => {
  const movement = (number: number, fields: Parameters<typeof sampleMovement>[0]) =>
    sampleMovement({ id: sampleId(number), variantId: grey.id, locationId: shop.id, ...fields });
  const movements = [
    movement(51, { quantityDelta: 10, createdAt: 1, note: 'первый' }),
    movement(52, {
      quantityDelta: 5,
      createdAt: 2,
      note: 'второй',
      variantId: merged.id,
      locationId: warehouse.id,
    }),
    movement(53, { quantityDelta: -4, createdAt: 3, movementType: 'sale' }),
  ];
  // The first is from before receipts could be voided.
  const purchaseReceipts = [
    { stockMovementId: sampleId(51) },
    { stockMovementId: sampleId(52), voidedAt: 1 },
  ] as PurchaseReceipt[];
  expect(buildProductDetailSummary({ ...sources, movements })).toMatchObject({
    isArchived: false,
    totalOnHand: 11,
    storeOnHand: 6,
    warehouseOnHand: 5,
    variantRows: [
      { variantLabel: 'Серый', isActive: true, totalOnHand: 6 },
      { variantLabel: 'Чёрный', isActive: false, totalOnHand: 0 },
    ],
    locationRows: [
      { locationLabel: 'Зал', storeName: 'Чорсу', isCurrentStore: true, isHidden: false, quantity: 6 },
      { locationLabel: 'C1', storeName: null, isCurrentStore: false, isHidden: true, quantity: 5 },
    ],
  });
  const history = buildProductHistory({ ...sources, movements, purchaseReceipts });
  expect(history.receivedQuantity).toBe(10);
  expect(history.recentMovementRows).toMatchObject([
    { movementType: 'sale', quantityDelta: -4, movementCount: 1 },
    {
      movementType: 'receive',
      quantityDelta: 15,
      movementCount: 2,
      locationLabels: ['C1', 'Зал'],
      note: 'второй',
    },
  ]);
});
