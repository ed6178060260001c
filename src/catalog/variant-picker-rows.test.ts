import { expect, test } from 'vitest';
import { sampleId, sampleProduct, sampleVariant } from '../domain/commands/sample-records';
import { formatMoneyAmount } from '../domain/format/money';
import {
  buildVariantPickerRows,
  indexVariantRows,
  searchVariantRows,
  type VariantPickerSources,
} from './variant-picker-rows';

const classic = sampleProduct({ id: sampleId(1), modelName: 'Классик 10', searchText: 'классик 10 рубашки' });
const classicOlder = sampleProduct({ id: sampleId(2), modelName: 'классик 9', searchText: 'классик 9' });
const linen = sampleProduct({
  id: sampleId(3),
  modelName: 'Лён',
  searchText: 'лён',
  colors: ['Белый', 'Синий'],
});
const black = sampleVariant({ id: sampleId(11), productId: classic.id, color: 'Чёрный', piecesPerPack: 6 });
const plain = sampleVariant({
  id: sampleId(12),
  productId: classic.id,
  createdAt: 5_000,
  searchText: 'классик 46',
});
const older = sampleVariant({ id: sampleId(13), productId: classicOlder.id });
const linenOnly = sampleVariant({ id: sampleId(14), productId: linen.id, searchText: 'лён классика' });

const sources: VariantPickerSources = {
  products: [linen, classic, classicOlder],
  variants: [black, plain, older, linenOnly],
  storeStockByVariant: new Map([
    [black.id, 4],
    [linenOnly.id, 7],
  ]),
  warehouseStockByVariant: new Map([[older.id, 2]]),
  saleType: 'wholesale',
};

function rowsFor(query: string, changes: Partial<VariantPickerSources> = {}) {
  return buildVariantPickerRows({ ...sources, ...changes, variantQuery: query });
}
const labels = (rows: ReturnType<typeof rowsFor>) => rows.map(({ productLabel }) => productLabel);

test('names that match come before goods found by their sizes and colours', () => {
  expect(labels(rowsFor(''))).toEqual(['классик 9', 'Классик 10', 'Лён']);
  expect(labels(rowsFor(' КЛАССИК '))).toEqual(['классик 9', 'Классик 10', 'Лён']);
  expect(labels(rowsFor('рубаш'))).toEqual(['Классик 10']);
  expect(labels(rowsFor('46'))).toEqual(['Классик 10']);
  expect(rowsFor('брюки')).toEqual([]);
});

test('colours that are variants have stock of their own; other colours share that of the product', () => {
  const [, coloured, shared] = rowsFor('');
  expect(coloured).toMatchObject({ variantId: black.id, storeOnHand: 4, piecesPerPack: 6 });
  expect(coloured?.colorOptions).toMatchObject([
    { label: 'Чёрный', colorNote: 'Чёрный', storeOnHand: 4, isAvailable: true, isTrackedStock: true },
    { label: 'Без цвета', colorNote: null, usesNoColorFallback: true, storeOnHand: 0, isAvailable: false },
  ]);
  expect(shared?.colorOptions).toMatchObject([
    { id: `${linenOnly.id}:Белый`, variantId: linenOnly.id, colorNote: 'Белый', storeOnHand: 7 },
    { id: `${linenOnly.id}:Синий`, variantId: linenOnly.id, colorNote: 'Синий', storeOnHand: 7 },
  ]);
});

test('where old books count each size, sizes are chosen, in each colour that the product has', () => {
  const small = { ...linenOnly, sizeRangeText: '48' };
  const large = { ...linenOnly, id: sampleId(15), sizeRangeText: '50' };
  const plainLinen = { ...linen, colors: [] };
  const optionsOf = (product: typeof linen, variants: (typeof linenOnly)[]) => {
    const [row] = rowsFor('лён', { products: [product], variants });
    return row?.colorOptions.map(({ variantId, label, colorNote, storeOnHand, isAvailable }) => [
      variantId,
      label,
      colorNote,
      storeOnHand,
      isAvailable,
    ]);
  };
  expect(optionsOf(plainLinen, [small, large])).toEqual([
    [small.id, '48', '48', 7, true],
    [large.id, '50', '50', 0, false],
  ]);
  expect(optionsOf(plainLinen, [small, { ...large, sizeRangeText: null }])?.[1]).toEqual([
    large.id,
    'Без размера',
    null,
    0,
    false,
  ]);
  expect(optionsOf(linen, [small, large])?.map(([, label]) => label)).toEqual([
    'Белый / 48',
    'Синий / 48',
    'Белый / 50',
    'Синий / 50',
  ]);
  expect(optionsOf(plainLinen, [small, { ...large, sizeRangeText: ' 48' }])).toEqual([]);
  expect(optionsOf(plainLinen, [small, { ...large, isActive: false }])).toEqual([]);
});

test('a colour with another price than its product says so, in the kind of sale that is open', () => {
  const variants = [black, { ...plain, defaultWholesalePrice: black.defaultWholesalePrice + 5_000 }];
  const pricesIn = (saleType: VariantPickerSources['saleType']) =>
    rowsFor('рубаш', { variants, saleType })[0]?.colorOptions.map(({ ownPriceLabel }) => ownPriceLabel);
  const dearer = formatMoneyAmount(black.defaultWholesalePrice + 5_000, 'ru');
  expect(pricesIn('wholesale')).toEqual([undefined, dearer]);
  expect(pricesIn('retail')).toEqual([undefined, undefined]);
});

test('only a return offers goods that are out of stock, and nothing offers retired ones', () => {
  const soldOut = { storeStockByVariant: new Map(), warehouseStockByVariant: new Map() };
  expect(rowsFor('', soldOut)).toEqual([]);
  const returned = rowsFor('', { ...soldOut, saleType: 'return' });
  expect(returned).toHaveLength(3);
  expect(returned.flatMap(({ colorOptions }) => colorOptions).every(({ isAvailable }) => isAvailable)).toBe(
    true,
  );

  const retired = [
    { ...older, isActive: false },
    { ...linenOnly, mergedIntoVariantId: black.id },
  ];
  expect(rowsFor('', { variants: retired, saleType: 'return' })).toEqual([]);
});

test('typing keeps the rows themselves, so that cards that stay are not drawn again', () => {
  const index = indexVariantRows(sources);
  const [all, found] = [searchVariantRows(index, ''), searchVariantRows(index, 'лён')];
  expect(found).toHaveLength(1);
  expect(found[0]).toBe(all[2]);
});
