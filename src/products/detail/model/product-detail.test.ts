import { expect, test } from 'vitest';
import { buildProductHistory } from '../../../catalog/summary/product-history';
import {
  sampleId,
  sampleMovement,
  sampleProduct,
  sampleVariant,
} from '../../../domain/commands/sample-records';
import { buildStoreLocation } from '../../../domain/records/locations';
import { emptyStockOverview } from '../../../inventory/stock-overview';
import { capabilitiesForRole } from '../../../session/roles';
import { testStore, testStoreId } from '../../../store/test-device';
import type { ProductDetailRecords } from './load-product-detail';
import { buildLocationChartRows, groupLocationRows, stockShareRingFill } from './location-chart';
import { movementDetails } from './movement-labels';
import { buildProductDetail } from './product-detail';
import { productPrimaryAction, productStockStatus } from './stock-advice';
import { variantAvailability } from './variant-availability';

const shop = buildStoreLocation(1, { id: sampleId(21), key: 'shop', label: 'Зал' });
const warehouse = { ...shop, id: sampleId(22), key: 'c1', label: 'C1', kind: 'warehouse-container' as const };
const variant = sampleVariant({ id: sampleId(11) });

function recordsWith(inShop: number, inWarehouse: number): ProductDetailRecords {
  const movement = (number: number, locationId: string, quantityDelta: number) =>
    sampleMovement({
      id: sampleId(number),
      storeId: testStoreId,
      variantId: variant.id,
      locationId,
      quantityDelta,
    });
  return {
    product: sampleProduct(),
    variants: [variant],
    locations: [shop, warehouse],
    stores: [testStore({ name: 'Чорсу', primaryStockLocationId: shop.id })],
    currentStoreContext: { storeId: testStoreId, source: 'seller-assignment' },
    movements: [movement(31, shop.id, inShop), movement(32, warehouse.id, inWarehouse)],
    stockAvailabilityProjections: [],
    overview: emptyStockOverview,
  };
}

const owner = capabilitiesForRole('owner');
const adviceFor = (inShop: number, inWarehouse: number, capabilities = owner) => {
  const { summary } = buildProductDetail(recordsWith(inShop, inWarehouse), new Map(), true, 'ru');
  const urgent = productPrimaryAction(summary, capabilities);
  return [productStockStatus(summary), urgent && `${urgent.action} ${urgent.need}`];
};

test.each([
  [0, 0, 'out', 'receive empty'],
  [3, -4, 'out', 'receive empty'],
  [0, 4, 'storeOut', 'transfer empty'],
  [-1, 4, 'storeOut', 'transfer empty'],
  [5, 15, 'low', 'transfer low'],
  [3, 0, 'low', 'receive low'],
  [6, 0, 'available', null],
  [6, 20, 'available', null],
])('with %d in the shop and %d in the warehouse: %s, %s', (inShop, inWarehouse, status, action) => {
  expect(adviceFor(inShop, inWarehouse)).toEqual([status, action]);
});

test('who may not do the urgent thing is told of no other', () => {
  const receivesOnly = { ...owner, canDirectTransferInventory: false };
  expect(adviceFor(3, 2, receivesOnly)).toEqual(['low', null]);
  expect(adviceFor(0, 0, capabilitiesForRole('seller'))).toEqual(['out', null]);
});

test("a seller's figures count other stores too, what he can do follows his own", () => {
  const elsewhere = { id: sampleId(23), label: 'Зал', kind: 'store' as const, isActive: true, sortOrder: 1 };
  const otherStore = testStore({ id: sampleId(24), name: 'Ипподром', primaryStockLocationId: elsewhere.id });
  const level = { id: sampleId(25), storeId: otherStore.id, locationId: elsewhere.id, variantId: variant.id };
  const overview = {
    stores: [otherStore],
    locations: [elsewhere],
    levels: [{ ...level, quantityOnHand: 30 }],
    unsent: [],
  };
  const detail = buildProductDetail({ ...recordsWith(0, 2), overview }, new Map(), false, 'ru');
  expect(detail.summary.totalOnHand).toBe(2);
  expect(detail.stock).toMatchObject({ totalOnHand: 32, warehouseOnHand: 2 });
  expect(detail.stock.locationRows.map(({ quantity }) => quantity)).toEqual([0, 2, 30]);
  const [row] = detail.stock.variantRows;
  expect(row && [row.storeOnHand, variantAvailability(row, 0)]).toEqual([30, 'otherStore']);
});

test('the bars show shares, and a few pieces still show; below nothing there is no bar', () => {
  const { stock, historyScope } = buildProductDetail(recordsWith(1, 99), new Map(), true, 'ru');
  const chart = buildLocationChartRows(stock.locationRows, stock.totalOnHand);
  expect(chart.map(({ name, barPercent }) => [name, barPercent])).toEqual([
    ['Чорсу', 8],
    ['C1', 99],
  ]);
  const movements = [shop, warehouse].map(({ id }) => sampleMovement({ id, locationId: id }));
  const { recentMovementRows } = buildProductHistory({ ...historyScope, movements, purchaseReceipts: [] });
  expect(recentMovementRows[0]?.locationLabels).toEqual(['Чорсу', 'C1']);
  expect(stockShareRingFill(chart)).toContain('1% 100%');
  const oversold = buildProductDetail(recordsWith(-1, 0), new Map(), true, 'ru').stock;
  const rows = buildLocationChartRows(oversold.locationRows, oversold.totalOnHand);
  expect(rows.map(({ barPercent }) => barPercent)).toEqual([0, 0]);
  expect(groupLocationRows(rows).map(({ kind, total }) => [kind, total])).toEqual([
    ['stores', -1],
    ['warehouses', 0],
  ]);
});

const movementRow = {
  id: '2026-01-05:receive',
  dayKey: '2026-01-05' as const,
  movementType: 'receive' as const,
  latestCreatedAt: 1,
  movementCount: 1,
  quantityDelta: 5,
  locationLabels: ['Склад'],
  countedOnHand: null,
  note: null,
};

test.each([
  [{ note: 'новая партия' }, 'Склад, новая партия'],
  [{ movementType: 'adjustment' as const, countedOnHand: 7 }, 'факт: 7 шт., Склад'],
  [{ countedOnHand: 7 }, 'Склад'],
  [{ locationLabels: [] }, '05.01.2026'],
  [{ movementCount: 3, note: 'третья' }, 'Склад • 3 движения'],
  [{ movementCount: 3, locationLabels: ['Склад', 'Зал'] }, '2 точки • 3 движения'],
  [{ movementCount: 2, locationLabels: [] }, 'Локация • 2 движения'],
])('of a movement with %o one reads "%s"', (fields, details) => {
  expect(movementDetails({ ...movementRow, ...fields }, 'ru')).toBe(details);
});
