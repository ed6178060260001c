import { expect, test } from 'vitest';
import type { TransferDraftLine } from '../../domain/records/transfer-drafts';
import type { WarehouseMapLevel } from '../../domain/records/warehouse-map';
import type { TransferRow } from '../transfer-rows';
import { findTransferCandidates, type TransferCandidate } from './candidates';
import { buildTransferMapPlaces, groupTransferLinesByRoute } from './route-groups';
import { transferStockShortageMessage } from './stock-shortage';
import { formatPacksAndPieces, packAndLooseQuantity, transferLineShownQuantity } from './transfer-quantities';

const line = (variantId: string, fields: Partial<TransferDraftLine> = {}): TransferDraftLine => ({
  id: `${variantId} line`,
  variantId,
  fromLocationId: 'C1',
  toLocationId: 'shop',
  quantity: 5,
  pickedQuantity: 0,
  status: 'planned',
  note: null,
  ...fields,
});

test.each([
  [0, 4, '0 шт.'],
  [8, 4, '2 пач.'],
  [9, 4, '2 пач. + 1 шт.'],
  [3, 4, '3 шт.'],
  [9, 1, '9 шт.'],
])('%i pieces in packs of %i read «%s»', (quantity, pack, text) => {
  expect(formatPacksAndPieces(quantity, pack, 'ru')).toBe(text);
});

test('what can’t be counted is no quantity', () => {
  expect(packAndLooseQuantity({ packs: '2', pieces: '' }, 12)).toBe(24);
  expect(packAndLooseQuantity({ packs: '2', pieces: '1' }, null)).toBe(1);
  expect(packAndLooseQuantity({ packs: '9007199254740991', pieces: '' }, 2)).toBeNull();
});

test('a model is found with its colour, whatever stands between them', () => {
  const shirt = { searchText: '2512 классик черный / 2xl-5xl' } as TransferCandidate;
  expect(findTransferCandidates([shirt], '2512 Чёрный')).toEqual([shirt]);
  expect(findTransferCandidates([shirt], '2512 синий')).toEqual([]);
});

test('a closed list shows what was really moved', () => {
  const shown = (status: TransferDraftLine['status'], pickedQuantity = 0) =>
    transferLineShownQuantity(line('a', { status, pickedQuantity }), 'completed');
  expect([shown('picked'), shown('short', 2), shown('missing', 5), shown('planned')]).toEqual([5, 2, 0, 5]);
});

test('goods are fetched shelf by shelf, and what stands nowhere last', () => {
  const shelf = (row: number, column: number, variantIds: string[]) => ({
    kind: 'storage',
    row,
    column,
    variantIds,
  });
  const level = (id: string, sortOrder: number, cells: object[]) =>
    ({ id, locationId: 'C1', label: id, sortOrder, cells }) as WarehouseMapLevel;
  const mapPlaces = buildTransferMapPlaces(
    [
      level('upper', 2, [shelf(0, 0, ['b', 'c'])]),
      level('lower', 1, [shelf(1, 0, ['a']), shelf(0, 2, ['b'])]),
    ],
    'ru',
  );
  const order = (sortByMap: boolean) =>
    groupTransferLinesByRoute({
      lines: [line('d'), line('c'), line('x', { fromLocationId: 'C2' }), line('a'), line('b')],
      mapPlaces,
      locationLabels: new Map([['C1', 'Склад']]),
      productLabelOf: () => undefined,
      sortByMap,
      locale: 'ru',
    }).map(({ fromLabel, lines }) => [fromLabel, ...lines.map(({ line: { variantId } }) => variantId)]);
  expect(order(true)).toEqual([
    ['Склад', 'b', 'a', 'c', 'd'],
    ['Источник', 'x'],
  ]);
  expect(order(false)[0]).toEqual(['Склад', 'd', 'c', 'a', 'b']);
  expect(mapPlaces.get('C1 b')?.label).toBe('Р1 · М3');
});

test('a shortage names three goods and counts the rest, also what has all gone', () => {
  const ids = ['a', 'b', 'c', 'd'];
  const labels = [...ids, 'gone'].map((variantId) => ({
    variantId,
    productLabel: variantId,
    variantLabel: '',
    piecesPerPack: null,
  }));
  const rows = labels.slice(0, -1).map((label) => ({ ...label, onHandByLocationId: { C1: 6 } }));
  const message = (...lines: TransferDraftLine[]) =>
    transferStockShortageMessage(lines, {
      rows: rows as unknown as TransferRow[],
      lineLabels: labels,
      locationLabels: new Map([['C1', 'Склад']]),
      locale: 'ru',
    });
  const twice = (quantity: number) => ids.flatMap((id) => [line(id), line(id, { quantity })]);
  expect(message(...twice(1))).toBeNull();
  expect(message(...twice(2))).toContain('a — в списке 7, в «Склад» есть 6; b —');
  expect(message(...twice(2))).toContain('; и ещё позиций: 1.');
  expect(message(line('a'), line('gone'))).toContain('gone — в списке 5, в «Склад» есть 0.');
  expect(message(line('gone', { fromLocationId: 'not shown here' }))).toBeNull();
});
