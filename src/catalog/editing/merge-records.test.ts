import { describe, expect, test } from 'vitest';
import {
  sampleId,
  sampleLot,
  sampleMovement,
  sampleProduct,
  sampleVariant,
} from '../../domain/commands/sample-records';
import { defaultStoreLocationId } from '../../domain/records/locations';
import type { ProductVariant } from '../../domain/records/products';
import type { StockMovement } from '../../domain/records/stock';
import type { TransferDraft } from '../../domain/records/transfer-drafts';
import {
  buildMergedProductRecords,
  type ProductMergeInputs,
  planProductMerge,
  repointMapLevelVariant,
} from './merge-records';
import { buildMergeStockMovements, hasStockBalance, mergeSourceLotBalances } from './merge-stock';

const sourceProduct = sampleProduct({
  id: sampleId(20),
  modelName: 'Kids Soft 2',
  colors: ['белый', 'Хаки'],
});
const targetProduct = sampleProduct({ modelName: 'Kids Soft', colors: ['Белый'], notes: 'Плотная' });
const sourceVariant = sampleVariant({
  id: sampleId(21),
  productId: sourceProduct.id,
  sizeRangeText: '42–56',
});
const targetVariant = sampleVariant();
const prices = (unitCost: number, wholesale: number, retail: number, updatedAt: number) => ({
  defaultUnitCost: unitCost,
  defaultWholesalePrice: wholesale,
  defaultRetailPrice: retail,
  updatedAt,
});

describe('the main product', () => {
  const merge = (source: Partial<ProductVariant>, target: Partial<ProductVariant>) =>
    buildMergedProductRecords({
      sourceProduct,
      sourceVariant: { ...sourceVariant, ...source },
      targetProduct,
      targetVariant: { ...targetVariant, ...target },
      now: 50,
    });

  test.each([
    ['a duplicate that was made in a hurry', prices(0, 0, 0, 20), [75, 110, 135]],
    ['a newer duplicate, as far as it has any', prices(80, 0, 140, 20), [80, 110, 140]],
    ['an older duplicate', prices(80, 100, 140, 5), [75, 110, 135]],
    ['a duplicate of the same time', prices(80, 100, 140, 10), [75, 110, 135]],
  ])('keeps or takes the prices of %s', (_, source, expected) => {
    const { variant } = merge(source, prices(75, 110, 135, 10));
    expect([variant.defaultUnitCost, variant.defaultWholesalePrice, variant.defaultRetailPrice]).toEqual(
      expected,
    );
  });

  test('is found by what both cards said, and the duplicate leads to it', () => {
    const merged = merge({}, { isActive: true });
    expect(merged.product).toMatchObject({
      modelName: 'Kids Soft',
      colors: ['Белый', 'Хаки'],
      notes: 'Плотная',
      searchText: 'kids soft белый хаки',
    });
    expect(merged.variant).toMatchObject({ sizeRangeText: '42–56', searchText: 'kids soft 42–56' });
    expect(merged.sourceProduct.mergedIntoProductId).toBe(targetProduct.id);
    expect(merged.sourceVariant).toMatchObject({ mergedIntoVariantId: targetVariant.id, isActive: false });
  });
});

describe('the duplicate’s stock', () => {
  const [hall, warehouse] = [sampleId(31), sampleId(32)];
  const lots = [
    sampleLot({ id: sampleId(41), variantId: sourceVariant.id, createdAt: 9, unitCost: 70 }),
    sampleLot({ id: sampleId(42), variantId: sourceVariant.id, createdAt: 3, unitCost: 60 }),
  ];
  const [newLot, oldLot] = lots.map(({ id }) => id);
  let lastId = 100;
  const moved = (quantityDelta: number, locationId: string, lotId: string | null | undefined, at = 1) =>
    sampleMovement({
      id: sampleId(lastId++),
      variantId: sourceVariant.id,
      quantityDelta,
      locationId,
      lotId: lotId ?? null,
      createdAt: at,
      storeId: sampleId(at),
    });

  test('moves lot by lot, place by place, with its cost and age', () => {
    const stockMovements = [
      moved(5, warehouse, newLot),
      moved(4, hall, newLot),
      moved(6, hall, oldLot, 7),
      moved(-6, warehouse, newLot, 2),
      moved(1, warehouse, newLot),
    ];
    const { createdStockLots, createdStockMovements } = buildMergeStockMovements({
      stockLots: lots,
      stockMovements,
      sourceVariant,
      targetVariant,
      now: 50,
    });
    expect(createdStockLots).toMatchObject([
      { variantId: targetVariant.id, unitCost: 60, createdAt: 3 },
      { variantId: targetVariant.id, unitCost: 70, createdAt: 9 },
    ]);
    const [oldCopy, newCopy] = createdStockLots.map(({ id }) => id);
    expect(
      createdStockMovements.map(({ movementType, variantId, lotId, quantityDelta }) => [
        movementType,
        variantId,
        lotId,
        quantityDelta,
      ]),
    ).toEqual([
      ['merge-out', sourceVariant.id, oldLot, -6],
      ['merge-in', targetVariant.id, oldCopy, 6],
      ['merge-out', sourceVariant.id, newLot, -4],
      ['merge-in', targetVariant.id, newCopy, 4],
    ]);
    expect(createdStockMovements.every((row) => row.locationId === hall && row.storeId === sampleId(7))).toBe(
      true,
    );
  });

  test.each<[string, StockMovement[], string]>([
    ['a lot below zero', [moved(9, hall, oldLot), moved(-2, hall, newLot)], 'отрицательный остаток партии'],
    ['a place below zero', [moved(-2, hall, null)], 'у дубля отрицательный остаток. '],
    ['pieces without a lot', [moved(2, hall, oldLot), moved(3, hall, null)], 'остаток без партии'],
    ['a lot that is not here', [moved(2, hall, sampleId(49))], 'Не найдена партия остатка дубля.'],
  ])('%s stops it', (_, stockMovements, message) => {
    expect(() => mergeSourceLotBalances({ stockLots: lots, stockMovements })).toThrow(message);
  });

  test('more lots than one command carries stop it', () => {
    const merge = (count: number) => {
      const stockLots = Array.from({ length: count }, (_, index) =>
        sampleLot({ id: sampleId(1_000 + index) }),
      );
      const stockMovements = stockLots.map(({ id }) => moved(1, hall, id));
      return mergeSourceLotBalances({ stockLots, stockMovements }).length;
    };
    expect(merge(2_000)).toBe(2_000);
    expect(() => merge(2_001)).toThrow('Слишком много партий остатка для одного объединения.');
  });

  test('counts as such also where one lot’s surplus hides another’s shortage', () => {
    expect(hasStockBalance([moved(5, hall, oldLot), moved(-5, hall, newLot)])).toBe(true);
    expect(hasStockBalance([moved(5, hall, oldLot), moved(-5, hall, oldLot)])).toBe(false);
    expect(hasStockBalance([moved(5, hall, null), moved(-5, warehouse, null)])).toBe(true);
  });
});

describe('a merge is refused', () => {
  const inputs: ProductMergeInputs = {
    sourceProduct,
    sourceProductAliases: [],
    sourceVariants: [sourceVariant],
    targetProduct,
    targetVariants: [targetVariant],
    openSaleDrafts: [],
    transferDrafts: [],
    warehouseMapLevels: [],
    stockLots: [],
    stockMovements: [],
  };
  const transferList = (changes: Partial<TransferDraft>) =>
    ({
      title: 'Утро',
      status: 'draft',
      deletedAt: null,
      lines: [{ variantId: sourceVariant.id }],
      ...changes,
    }) as TransferDraft;

  test.each<[string, Partial<ProductMergeInputs>, string]>([
    [
      'for a product that others were merged into',
      { sourceProductAliases: [targetProduct] },
      'цепочку объединений',
    ],
    [
      'for stock by colour',
      { targetVariants: [targetVariant, sourceVariant] },
      'Товар «Kids Soft» нельзя слить автоматически',
    ],
    [
      'for a merged variant',
      { sourceVariants: [{ ...sourceVariant, mergedIntoVariantId: sampleId(9) }] },
      'нет активной учетной позиции',
    ],
    [
      'for a merged product',
      { sourceProduct: { ...sourceProduct, mergedIntoProductId: sampleId(9) } },
      'уже объединён',
    ],
    [
      'into an archived one',
      { targetVariants: [{ ...targetVariant, isActive: false }] },
      'должна быть активной',
    ],
    [
      'while the duplicate is being fetched',
      { transferDrafts: [transferList({})] },
      'списке переноса «Утро»',
    ],
  ])('%s', (_, changes, message) => {
    expect(() => planProductMerge({ ...inputs, ...changes }, 50)).toThrow(message);
  });

  test('but not for a list that is done or deleted', () => {
    const transferDrafts = [transferList({ status: 'completed' }), transferList({ deletedAt: 5 })];
    expect(planProductMerge({ ...inputs, transferDrafts }, 50).deletedProductId).toBe(sourceProduct.id);
  });
});

test('a shelf that showed both shows the main product once', () => {
  const level = {
    id: sampleId(50),
    locationId: defaultStoreLocationId,
    label: '1',
    rows: 2,
    columns: 2,
    cells: [
      { row: 0, column: 0, kind: 'storage' as const, variantIds: [targetVariant.id, sourceVariant.id] },
      { row: 1, column: 0, kind: 'storage' as const, variantIds: [sampleId(9)] },
    ],
    sortOrder: 1,
    createdAt: 1,
    updatedAt: 1,
  };
  const repointed = repointMapLevelVariant(level, sourceVariant.id, targetVariant.id, 50);
  expect(repointed?.cells.map(({ variantIds }) => variantIds)).toEqual([[targetVariant.id], [sampleId(9)]]);
  expect(repointMapLevelVariant(level, sampleId(8), targetVariant.id, 50)).toBeNull();
});
