import { expect, test } from 'vitest';
import { blankBulkProductRow, summarizeBulkProductRow } from './bulk-rows';
import { addPendingColor, blankNewProductForm, colorStockTotal, newColorEntry } from './single-product';
import { pickAvailableLocation } from './stock-entry-location';

test.each([
  ['shelf', ['store', 'shelf'], 'shelf'],
  ['gone', ['shelf', 'store'], 'store'],
  ['gone', ['shelf', 'cellar'], 'shelf'],
  ['store', [], null],
])('asked for %s among %j, pieces go to %s', (requestedLocationId, ids, location) => {
  const activeLocations = ids.map((id) => ({ id, label: id }));
  expect(pickAvailableLocation({ requestedLocationId, storeLocationId: 'store', activeLocations })).toBe(
    location,
  );
});

test.each([
  ['  Тёмно   синий ', ['Белый', 'Тёмно синий'], ''],
  ['БЕЛЫЙ ', ['Белый'], 'БЕЛЫЙ '],
  ['   ', ['Белый'], '   '],
])('the typed colour %j leaves %j', (pendingColor, names, left) => {
  const form = { ...blankNewProductForm(), colors: [newColorEntry('Белый')], pendingColor };
  const added = addPendingColor(form);
  expect(added.colors.map(({ name }) => name)).toEqual(names);
  expect(added.pendingColor).toBe(left);
});

test.each([
  [['48', '', '36'], 84],
  [['48', 'двенадцать'], null],
  [[String(Number.MAX_SAFE_INTEGER), '1'], null],
])('the quantities %j are %s pieces', (quantities, total) => {
  expect(colorStockTotal(quantities.map((quantity) => ({ ...newColorEntry('Белый'), quantity })))).toBe(
    total,
  );
});

test('a row says in short what was typed into it', () => {
  const row = {
    ...blankBulkProductRow('store'),
    category: ' Куртки ',
    sizeRangeText: '48-52',
    piecesPerPack: '12',
    defaultWholesalePrice: '175000',
    initialQuantity: '24',
    colorsText: 'чёрный, белый ',
  };
  const labels = new Map([['store', 'Магазин']]);
  expect(summarizeBulkProductRow(row, labels, 'ru')).toEqual([
    ...['Куртки', 'Размер 48-52', 'Пачка 12 шт.', 'Опт 175000', '24 шт.', 'чёрный, белый', 'Магазин'],
  ]);
  expect(summarizeBulkProductRow(blankBulkProductRow('other', row), labels, 'ru')).toHaveLength(7);
  expect(summarizeBulkProductRow(blankBulkProductRow('other'), labels, 'ru')).toEqual([]);
});
