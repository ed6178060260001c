import { describe, expect, test } from 'vitest';
import { sampleId, sampleLot, sampleMovement } from '../../domain/commands/sample-records';
import { int32Max } from '../../domain/records/fields';
import { mergeTransferLinesByRoute, mergeTransferLinesByVariant, type RoutedGoods } from './transfer-lines';
import { buildRoutedTransferMovements } from './transfer-movements';

const [jacket, jeans] = [sampleId(4), sampleId(14)] as const;
const [shop, otherShop, c1, c2] = [sampleId(21), sampleId(22), sampleId(23), sampleId(24)] as const;
const [shopStore, otherStore] = [sampleId(31), sampleId(32)] as const;
const transferGroupId = sampleId(41);

const lots = [3, 1, 2].map((createdAt) => sampleLot({ id: sampleId(50 + createdAt), createdAt }));
const piecesOf = (lot: number, quantityDelta: number, locationId: string = c1) =>
  sampleMovement({ lotId: sampleId(50 + lot), locationId, quantityDelta });

const carry = (
  lines: readonly Partial<RoutedGoods>[],
  stockMovements = [piecesOf(1, 4), piecesOf(2, 5), piecesOf(3, 6)],
) =>
  buildRoutedTransferMovements({
    lines: lines.map((line) => ({
      variantId: jacket,
      fromLocationId: c1,
      toLocationId: shop,
      quantity: 1,
      ...line,
    })),
    stores: [
      { id: shopStore, primaryStockLocationId: shop },
      { id: otherStore, primaryStockLocationId: otherShop },
    ].map((store) => ({ ...store, name: '', color: null, status: 'active', sortOrder: 0 })),
    transferGroupId,
    initiatingStoreId: shopStore,
    note: null,
    now: 9_000,
    stockLots: lots,
    stockMovements,
  });
const told = (movements: ReturnType<typeof carry>) =>
  movements.map(({ lotId, locationId, quantityDelta }) => [
    Number(lotId?.slice(-2)) - 50,
    locationId,
    quantityDelta,
  ]);

describe('what is carried', () => {
  test('the oldest lots go first, each as a pair, all in one group', () => {
    const movements = carry([{ quantity: 6 }]);
    expect(told(movements)).toEqual([
      [1, c1, -4],
      [1, shop, 4],
      [2, c1, -2],
      [2, shop, 2],
    ]);
    expect(movements.every((movement) => movement.transferGroupId === transferGroupId)).toBe(true);
  });

  test('a second line from the same place goes on where the first one stopped', () => {
    expect(told(carry([{ quantity: 5 }, { quantity: 5, toLocationId: c2 }]))).toEqual([
      [1, c1, -4],
      [1, shop, 4],
      [2, c1, -1],
      [2, shop, 1],
      [2, c1, -4],
      [2, c2, 4],
      [3, c1, -1],
      [3, c2, 1],
    ]);
  });

  test.each([
    ['more than lies there', [{ quantity: 16 }], undefined],
    ['what a line before only brings there', [{ toLocationId: c2 }, { fromLocationId: c2 }], undefined],
    ['more than lots below 0 leave', [{ quantity: 3 }], [piecesOf(1, -5), piecesOf(2, 7)]],
  ])('not %s', (_name, lines, movements) => {
    expect(() => carry(lines, movements)).toThrow('Недостаточно остатка в выбранной локации.');
  });

  test("pieces in a store's own place are booked to it, others to the store that moves them", () => {
    const stores = (fromLocationId: string, toLocationId: string) =>
      carry([{ fromLocationId, toLocationId }], [piecesOf(1, 1, fromLocationId)]).map(
        ({ storeId }) => storeId,
      );
    expect(stores(otherShop, c1)).toEqual([otherStore, shopStore]);
    expect(stores(c1, c2)).toEqual([shopStore, shopStore]);
  });
});

describe('lines', () => {
  test('of the same goods and route become one, in the place of the first', () => {
    const line = { fromLocationId: c1, toLocationId: shop };
    expect(
      mergeTransferLinesByRoute([
        { ...line, variantId: jacket, quantity: 3, id: 'a' },
        { ...line, variantId: jeans, quantity: 1, id: 'b' },
        { ...line, variantId: jacket, quantity: 4, id: 'c' },
        { ...line, variantId: jacket, toLocationId: c2, quantity: 2, id: 'd' },
      ]).map(({ id, quantity }) => [id, quantity]),
    ).toEqual([
      ['c', 7],
      ['b', 1],
      ['d', 2],
    ]);
  });

  const most = { variantId: jacket, quantity: int32Max };
  test.each([
    [[], 'Добавьте хотя бы один товар для переноса.'],
    [[{ variantId: '', quantity: 1 }], 'Выберите товар для каждой строки переноса.'],
    [[{ variantId: jacket, quantity: 0 }], 'целым числом больше нуля'],
    [[{ variantId: jacket, quantity: 1.5 }], 'целым числом больше нуля'],
    [[{ variantId: jacket, quantity: int32Max + 1 }], 'целым числом больше нуля'],
    [[most, { variantId: jacket, quantity: 1 }], 'Общее количество переноса слишком велико.'],
  ])('%j is refused', (lines, message) => {
    expect(() => mergeTransferLinesByVariant(lines)).toThrow(message);
  });

  test('one line may carry as much as a movement holds', () => {
    expect(mergeTransferLinesByVariant([most])).toEqual([most]);
  });

  test.each([
    [{ toLocationId: '' }, 'Выберите товар, источник и назначение'],
    [{ toLocationId: c1 }, 'должны отличаться'],
  ])('a route of %j is refused', (route, message) => {
    expect(() => carry([route])).toThrow(message);
  });
});
