import { expect, test } from 'vitest';
import {
  sampleProduct,
  sampleSale,
  sampleSaleLine,
  sampleVariant,
} from '../../domain/commands/sample-records';
import { defaultSeasonSellingMonths } from '../../domain/records/app-settings';
import type { Product, ProductVariant } from '../../domain/records/products';
import type { Sale } from '../../domain/records/sales';
import { lastSales } from '../../store/figures/last-sales';
import { countSoldInTest, tablesInTest } from '../../store/figures/tables-in-test';
import { testId } from '../../store/test-device';
import { recommendProducts } from './customer-recommendations';
import type { RecommendationRecords } from './load-recommendation-records';
import { buildRecommendationBasis } from './recommendation-basis';
import { recommendationReasonText, usualPurchasesSummary } from './recommendation-labels';
import { pickSaleSelection } from './sale-selection';
import type { RecommendationReason } from './score-candidate';

const january = Date.UTC(2026, 0, 15, 6);
const dayMs = 86_400_000;
const customerId = testId(31);

interface Goods extends Partial<Product> {
  number: number;
  stock?: number;
  price?: number;
  /** Pieces that the customer got, and days ago. */
  bought?: number;
  returned?: number;
  /** Days since another customer bought it. */
  soldBefore?: number;
}

/** A shop in which every product is tagged, sold all year, and in stock, unless told otherwise. */
async function shopOf(goods: readonly Goods[]): Promise<RecommendationRecords> {
  const products: Product[] = [];
  const variants: ProductVariant[] = [];
  const movements: RecommendationRecords['movements'][number][] = [];
  const sales: Sale[] = [];
  const saleLines: RecommendationRecords['saleLines'][number][] = [];
  let nextId = 5_000;
  for (const { number, stock = 5, price = 100, bought = 0, returned = 0, soldBefore, ...product } of goods) {
    const variantId = testId(1_000 + number);
    products.push(
      sampleProduct({
        id: testId(number),
        modelName: `Товар ${number}`,
        category: null,
        seasons: ['all-season'],
        tagsConfirmedAt: 1,
        colors: [],
        ...product,
      }),
    );
    variants.push(
      sampleVariant({ id: variantId, productId: testId(number), color: null, defaultWholesalePrice: price }),
    );
    movements.push({ variantId, locationId: testId(9), quantityDelta: stock } as (typeof movements)[number]);
    const sell = (fields: Partial<Sale>, quantity: number, daysAgo: number) => {
      const finalizedAt = january - daysAgo * dayMs;
      const dayKey = new Date(finalizedAt).toISOString().slice(0, 10);
      const sale = sampleSale({ id: testId(nextId++), finalizedAt, dayKey, customerId, ...fields });
      sales.push(sale);
      saleLines.push(sampleSaleLine({ id: testId(nextId++), saleId: sale.id, variantId, quantity }));
    };
    if (bought > 0) sell({}, bought, 40);
    if (returned > 0) sell({ saleType: 'return' }, returned, 35);
    if (soldBefore !== undefined) sell({ customerId: testId(32) }, 1, soldBefore);
  }
  const today = '2026-01-15';
  return {
    request: { customerId, forSale: false, isOwner: true, currentStore: null },
    stockScope: 'all-visible',
    today,
    products,
    variants,
    movements,
    sales,
    saleLines,
    sold: await countSoldInTest({ sales, saleLines }, today),
    lastSales: await lastSales.countAll(tablesInTest({ sales, saleLines })),
    locations: [],
    stores: [],
    currentStoreContext: null,
    stockAvailabilityProjections: [],
    elsewhere: { sales: [], saleLines: [] },
    seasonSellingMonths: defaultSeasonSellingMonths,
  };
}

async function offer(goods: readonly Goods[], saleProducts: readonly number[] = []) {
  const basis = await buildRecommendationBasis(await shopOf(goods));
  const saleProductIds = saleProducts.map(testId);
  const { items, ...found } = recommendProducts(basis, { saleProductIds, now: january });
  return { ...found, items, numbers: items.map(({ productId }) => Number(productId.slice(-4))) };
}

const jeans = { garmentType: 'jeans', tags: ['cut:трубы'] } as const satisfies Partial<Product>;
const bought = { number: 1, bought: 6, ...jeans, tags: [...jeans.tags] };
const like = (number: number, fields: Partial<Goods> = {}): Goods => ({
  ...bought,
  number,
  bought: 0,
  ...fields,
});

test('what resembles the purchases is offered, never what he knows, what is gone or what fits him not', async () => {
  const { status, numbers, untaggedInStockCount } = await offer([
    bought,
    like(2),
    like(3, { stock: 0 }),
    like(4, { garmentType: 'shorts' }),
    like(5, { seasons: ['summer'] }),
    like(6, { tagsConfirmedAt: null }),
    like(7, { bought: 2, returned: 2 }),
    like(8, { tags: [], garmentType: 'jeans', seasons: ['winter'] }),
  ]);
  expect({ status, numbers, untaggedInStockCount }).toEqual({
    status: 'ok',
    numbers: [2, 8],
    untaggedInStockCount: 1,
  });
});

test('what was never sold comes first, then what nobody has bought for 90 days', async () => {
  const { items, numbers } = await offer([
    bought,
    like(2, { soldBefore: 3 }),
    like(3, { soldBefore: 89 }),
    like(4, { soldBefore: 90 }),
    like(5),
  ]);
  expect(numbers).toEqual([5, 4, 3, 2]);
  const stale = items.map(({ reasons }) => reasons.find(({ kind }) => kind === 'stale'));
  expect(stale).toEqual([
    { kind: 'stale', daysWithoutSales: null },
    { kind: 'stale', daysWithoutSales: 90 },
    { kind: 'stale', daysWithoutSales: 89 },
    undefined,
  ]);
});

test.each([
  { name: 'nothing bought', goods: [like(2)], status: 'noPurchases' },
  { name: 'all brought back', goods: [{ ...bought, returned: 6 }, like(2)], status: 'noPurchases' },
  {
    name: 'nothing known of the goods',
    goods: [{ number: 1, bought: 3, tagsConfirmedAt: null }, like(2)],
    status: 'noProfile',
  },
  { name: 'nothing like it', goods: [bought, like(2, { garmentType: 'dress' })], status: 'nothingFits' },
])('$name: $status', async ({ goods, status }) => {
  expect(await offer(goods)).toMatchObject({ status, items: [] });
});

test('sizes decide where both sides have any', async () => {
  const sized = { ...bought, sizeRuns: ['42–48'] };
  const { items } = await offer([
    sized,
    like(2, { sizeRuns: ['46–52'] }),
    like(3, { sizeRuns: ['M–XL'] }),
    like(4),
  ]);
  expect(items.map(({ productId }) => productId)).toEqual([testId(2), testId(4)]);
  expect(items[0]?.reasons).toContainEqual({ kind: 'size', sizeRun: '46–52' });
});

test('what lies in the cart is offered no more, and things like it are', async () => {
  const goods = [like(1), like(2), like(3, { garmentType: 'dress', tags: ['style:офис'] })];
  expect(await offer(goods, [1])).toMatchObject({ status: 'ok', numbers: [2] });
  expect(await offer(goods, [1, 3])).toMatchObject({ numbers: [2] });
});

test('purchases of a merged product count for the one that it became, which is not offered', async () => {
  const merged = { ...bought, mergedIntoProductId: testId(2) };
  expect(await offer([merged, like(2), like(3)])).toMatchObject({ status: 'ok', numbers: [3] });
});

const variant = (number: number, fields: Partial<ProductVariant> = {}) =>
  sampleVariant({ id: testId(number), color: null, createdAt: number, ...fields });

test.each([
  { name: 'one colour', colors: [], variants: [variant(1, { color: ' Синий ' })], colorNote: 'Синий' },
  {
    name: 'two coloured variants',
    colors: [],
    variants: [variant(1, { color: 'Синий' }), variant(2, { color: 'Белый' })],
    colorNote: undefined,
  },
  { name: 'no colours at all', colors: [], variants: [variant(1), variant(2)], colorNote: null },
  {
    name: 'two sizes that are counted apart',
    colors: [],
    variants: [variant(1, { sizeRangeText: '48' }), variant(2, { sizeRangeText: '50' })],
    colorNote: undefined,
  },
  {
    name: 'colours of the product',
    colors: ['Белый', 'Чёрный'],
    variants: [variant(1)],
    colorNote: undefined,
  },
  { name: 'nothing on sale', colors: [], variants: [variant(1, { isActive: false })], colorNote: undefined },
])('$name: one tap adds $colorNote', ({ colors, variants, colorNote }) => {
  const selection = pickSaleSelection(sampleProduct({ colors }), variants);
  if (colorNote === undefined) expect(selection).toBeNull();
  else expect(selection).toMatchObject({ variantId: testId(1), colorNote });
});

const reasons: RecommendationReason[] = [
  { kind: 'category', value: 'Штаны' },
  { kind: 'garmentType', value: 'jeans' },
  { kind: 'size', sizeRun: 'S–L' },
  { kind: 'price' },
  { kind: 'stale', daysWithoutSales: 21 },
  { kind: 'season', seasons: ['winter', 'all-season'] },
];

test('the reasons are told in few words, and a tag makes the type needless', async () => {
  const ending = 'размер S–L · 21 день без продаж · зима и всесезон';
  expect(recommendationReasonText('ru', reasons)).toBe(`джинсы · ${ending}`);
  expect(recommendationReasonText('ru', reasons, { withCategory: true })).toBe(`Штаны · ${ending}`);
  const withCut = [...reasons, { kind: 'cut', value: 'трубы' } as const];
  expect(recommendationReasonText('ru', withCut, { withCategory: true })).toBe(`трубы · ${ending}`);
  expect(usualPurchasesSummary('ru', (await offer([bought])).profile)).toBe('джинсы, трубы');
});
