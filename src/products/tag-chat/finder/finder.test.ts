import { expect, test } from 'vitest';
import { normalizeForSearch } from '../../../domain/records/names';
import type { FinderItem } from './finder-items';
import { continueFinder, openFinder, parseFinderCommand, rejectFinderMatches } from './finder-talk';

function item(modelName: string, { isConfirmed = false, category = 'Брюки' } = {}): FinderItem {
  const name = normalizeForSearch(modelName);
  return {
    id: modelName,
    modelName,
    category,
    onHand: 5,
    isConfirmed,
    texts: { modelName: name, all: `${name} ${normalizeForSearch(category)}` },
  };
}

test.each([
  ['другой товар', null],
  [' Boshqasi ', null],
  ['найди', null],
  ['Найди  3114 Барби ', '3114 Барби'],
  ['покажи товар 25', '25'],
])('«%s» opens the finder', (typed, query) => {
  expect(parseFinderCommand(typed)).toEqual({ query });
});

test.each(['найдите 25', 'открытые', 'topla', 'другой фасон', 'зима'])('«%s» is an answer', (typed) => {
  expect(parseFinderCommand(typed)).toBeNull();
});

test('matches come by how well they fit, untagged ones first', () => {
  const items = [
    item('Барби 3114'),
    item('3114 Классик', { isConfirmed: true }),
    item('3114 Люкс'),
    item('3114 Барби', { isConfirmed: true }),
    item('Жилет', { category: 'Верх 3114' }),
  ];
  const find = (text: string) =>
    openFinder({ items, upcoming: [], typed: { text, query: text } }).matches?.map(({ id }) => id);
  expect(find('3114')).toEqual(['3114 Люкс', '3114 Барби', '3114 Классик', 'Барби 3114', 'Жилет']);
  expect(find('барби 31')).toEqual(['Барби 3114', '3114 Барби']);
});

test('the finder asks until the right product is there', () => {
  const items = Array.from({ length: 9 }, (_, index) => item(`Клёш ${index}`));
  const start = openFinder({ items, upcoming: items });
  expect(start).toMatchObject({ matches: null, log: [{ type: 'start' }, { type: 'ask', suggest: true }] });
  expect(start.suggestions).toHaveLength(5);

  const many = continueFinder(start, items, 'клёш');
  expect(many.log.at(-1)).toEqual({ from: 'bot', type: 'many', count: 9, shown: 6 });
  expect(many.matches).toHaveLength(6);
  const refused = rejectFinderMatches(many);
  expect(refused.matches).toBeNull();
  expect(refused.log.slice(-2)).toMatchObject([{ type: 'reject', many: true }, { type: 'ask' }]);

  expect(continueFinder(refused, items, 'юбка')).toMatchObject({
    matches: null,
    suggestions: start.suggestions,
  });
  const one = continueFinder(refused, items, 'клёш 7');
  expect(one.matches).toEqual([items[7]]);
  expect(rejectFinderMatches(one).log.at(-2)).toMatchObject({ type: 'reject', many: false });
});
