import { expect, test } from 'vitest';
import {
  type Described,
  mergeAttributes,
  type ProductAttributeSet,
  withProposals,
} from './product-attributes';

const opened: ProductAttributeSet = {
  seasons: ['winter', 'summer'],
  garmentType: 'pants',
  sizeRuns: ['42–56'],
  tags: ['cut:трубы', 'details:карман', 'details:пояс', 'Новинка'],
  tagsConfirmedAt: 5,
};

test.each<[string, Described, Described, Described]>([
  ['nobody changed anything', {}, {}, {}],
  [
    'each has answered another question',
    { garmentType: 'jeans', tagsConfirmedAt: 9 },
    { sizeRuns: ['42–56', '58–62'], tagsConfirmedAt: 8 },
    { garmentType: 'jeans', sizeRuns: ['42–56', '58–62'], tagsConfirmedAt: 9 },
  ],
  [
    'to lists each adds and takes away his own',
    {
      seasons: ['winter', 'demi', 'summer'],
      tags: ['cut:трубы', 'details:пояс', 'details:замок', 'Новинка'],
    },
    { seasons: ['summer'], tags: ['cut:трубы', 'details:карман', 'details:пояс', 'details:Шнур'] },
    { seasons: ['demi', 'summer'], tags: ['cut:трубы', 'details:пояс', 'details:Шнур', 'details:замок'] },
  ],
  [
    'of two answers where there is one, the typed one holds',
    { garmentType: 'jeans', tags: ['cut:клёш'] },
    { garmentType: 'shorts', tags: ['cut:бананы', 'fabric:лён'] },
    { garmentType: 'jeans', tags: ['cut:клёш', 'fabric:лён'] },
  ],
  [
    'what was taken away here has another answer by now',
    { garmentType: null, tags: opened.tags.slice(1) },
    { garmentType: 'shorts', tags: ['cut:клёш', ...opened.tags.slice(1)] },
    { garmentType: 'shorts', tags: ['cut:клёш', ...opened.tags.slice(1)] },
  ],
  [
    'all seasons and one of them contradict each other',
    { seasons: ['all-season'] },
    { seasons: ['winter', 'demi'] },
    { seasons: ['all-season'] },
  ],
  [
    'of too many size runs the typed ones stay',
    { sizeRuns: ['42–56', 'S–L', 'XL'] },
    { sizeRuns: ['42–56', '58–62'] },
    { sizeRuns: ['58–62', 'S–L', 'XL'] },
  ],
  [
    'a word was only written anew',
    { tags: [...opened.tags.slice(0, 3), 'новинка'] },
    {},
    { tags: [...opened.tags.slice(0, 3), 'новинка'] },
  ],
  [
    'together they have taken away every season',
    { seasons: ['winter'], tagsConfirmedAt: 9 },
    { seasons: ['summer'], tagsConfirmedAt: 8 },
    { seasons: [], tagsConfirmedAt: null },
  ],
])('two tag the same goods: %s', (_, typed, stored, expected) => {
  const states = { typed: { ...opened, ...typed }, opened, stored: { ...opened, ...stored } };
  expect(mergeAttributes(states)).toEqual({ ...opened, ...expected });
});

test('taken back, a change leaves its place to what was there, but not what was answered since', () => {
  const after = { ...opened, tags: ['fabric:лён', 'details:пояс', 'Новинка'], tagsConfirmedAt: 9 };
  const undo = (now: Described) =>
    mergeAttributes({ typed: { ...after, ...now }, opened: after, stored: opened });
  expect(undo({})).toEqual(opened);
  const since = { tags: ['cut:клёш', ...after.tags, 'details:замок'], tagsConfirmedAt: 10 };
  expect(undo(since)).toEqual({
    ...opened,
    tags: ['cut:клёш', 'details:карман', 'details:пояс', 'details:замок', 'Новинка'],
    tagsConfirmedAt: 10,
  });
});

test('a proposal gives way to an answer, and counts while nobody has given one', () => {
  const proposed = { garmentType: 'pants', sizeRuns: ['42–56'] } as const;
  const typed = { ...proposed, seasons: ['winter'], tagsConfirmedAt: 9 } as const;
  const merge = (stored: Described) =>
    mergeAttributes({ typed, opened: proposed, stored: withProposals(stored, proposed) });
  expect(merge({ tags: ['fabric:лён'] })).toEqual({ ...typed, tags: ['fabric:лён'] });
  const answered = { seasons: ['summer'], garmentType: 'jeans', sizeRuns: [], tags: [] } as const;
  expect(merge({ ...answered, tagsConfirmedAt: 8 })).toEqual({
    ...answered,
    seasons: ['winter', 'summer'],
    tagsConfirmedAt: 9,
  });
});
