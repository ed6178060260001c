import { expect, test } from 'vitest';
import {
  applyTransferVariantChange,
  chosenVariant,
  defaultTransferRoute,
  type StockChoices,
  type StockVariant,
} from './stock-choices';

const variant = (onHandByLocationId: Record<string, number>): StockVariant => ({
  id: JSON.stringify(onHandByLocationId),
  color: null,
  sizeRangeText: null,
  variantLabel: '',
  onHandByLocationId,
});

const choicesOf = (...variants: StockVariant[]): StockChoices => {
  const allPlaces = [
    { id: 'shop', label: 'Чорсу', kind: 'store' as const },
    { id: 'A', label: 'A', kind: 'warehouse-container' as const },
    { id: 'B', label: 'B', kind: 'warehouse-container' as const },
  ];
  return { variants, ownPlaces: allPlaces, allPlaces, storePlaceId: 'shop' };
};

test.each([
  ['from the warehouse that has some', { shop: 3, B: 2 }, { fromId: 'B', toId: 'shop' }],
  ['from the shop when the warehouses are empty', { shop: 3 }, { fromId: 'shop', toId: 'A' }],
  ['with no stock at all', {}, { fromId: 'A', toId: 'shop' }],
])('goods are carried %s', (_case, onHand, route) => {
  expect(defaultTransferRoute(choicesOf(variant(onHand)), null)).toEqual(route);
});

test.each([
  ['lies there too', { A: 1, B: 5 }, { fromId: 'A', toId: 'B' }],
  ['lies elsewhere', { B: 5 }, { fromId: 'B', toId: 'shop' }],
  ['lies nowhere', {}, { fromId: 'A', toId: 'B' }],
])('the chosen route stays unless the next variant has nothing there: it %s', (_case, onHand, route) => {
  const next = variant(onHand);
  const chosen = { fromId: 'A', toId: 'B' };
  expect(applyTransferVariantChange(chosen, choicesOf(variant({ A: 1 }), next), next)).toEqual(route);
});

test('the goods of a variant that was hidden meanwhile are not booked to the one that is left', () => {
  const [red, blue] = [variant({ A: 1 }), variant({ B: 1 })];
  expect(chosenVariant([blue], red.id)).toBeNull();
  expect(chosenVariant([blue], null)).toBe(blue);
  expect(chosenVariant([red, blue], null)).toBeNull();
});
