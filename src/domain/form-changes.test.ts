import { expect, test } from 'vitest';
import { mergeTypedRows, mergeTypedValues } from './form-changes';

interface Product {
  name: string;
  note: string | null;
  price?: number;
  sizes: string[];
}
const opened: Product = { name: '2512', note: null, price: 250, sizes: ['48', '50'] };

test.each<[string, Partial<Product>, Partial<Product>, Partial<Product>]>([
  ['what nobody touched stays', {}, {}, {}],
  ['what was typed is written', { name: '2512 Классик' }, {}, { name: '2512 Классик' }],
  ['another phone’s change survives', {}, { price: 260, note: 'мало' }, { price: 260, note: 'мало' }],
  ['both keep their own field', { note: 'новый' }, { price: 260 }, { note: 'новый', price: 260 }],
  ['in the same field the typed value wins', { price: 240 }, { price: 260 }, { price: 240 }],
  ['emptied is typed too', { price: undefined }, { price: 260 }, { price: undefined }],
  [
    'a list without keys counts as one value',
    { sizes: ['50'] },
    { sizes: ['48', '50', '52'] },
    { sizes: ['50'] },
  ],
  ['an untouched list is the stored one', { sizes: ['48', '50'] }, { sizes: [] }, { sizes: [] }],
])('%s', (_, typed, storedMeanwhile, expected) => {
  const stored = { ...opened, ...storedMeanwhile };
  expect(mergeTypedValues({ typed: { ...opened, ...typed }, opened, stored })).toEqual({
    ...opened,
    ...expected,
  });
});

test('without the opened record, or for a new one, everything typed is written', () => {
  const typed = { ...opened, price: 250 };
  const stored = { ...opened, price: 260, note: 'мало' };
  expect(mergeTypedValues({ typed, opened: undefined, stored })).toEqual(typed);
  expect(mergeTypedValues({ typed, opened, stored: undefined })).toEqual(typed);
  const names = { typed: ['a'], opened: ['a'], stored: ['b'] };
  expect(mergeTypedRows({ ...names, opened: undefined }, (name) => name)).toEqual(['a']);
  expect(mergeTypedRows({ ...names, stored: undefined }, (name) => name)).toEqual(['a']);
});

// A row is written as its id with its pieces and its note: a12 has the id a, the pieces 1 and the note 2.
test.each([
  ['untouched rows are the stored ones', 'a11 b11', 'a11 b11', 'a21 b12', 'a21 b12'],
  ['each field of a row counts for itself', 'a31 b11', 'a11 b11', 'a12 b11', 'a32 b11'],
  ['a row that the form never showed stays', 'a31', 'a11', 'a11 c11', 'a31 c11'],
  ['a new row joins', 'a11 n11', 'a11', 'a21 c11', 'a21 n11 c11'],
  ['a row taken out is gone, whatever became of it', 'b11', 'a11 b11', 'a21 b11', 'b11'],
  ['a row removed elsewhere stays away', 'a11 b11', 'a11 b11', 'b11', 'b11'],
  ['unless something was typed into it', 'a31 b11', 'a11 b11', 'b11', 'a31 b11'],
  ['the same new row on both sides is one', 'a11 n31', 'a11', 'a11 n11', 'a11 n31'],
])('rows: %s', (_, typed, openedRows, stored, expected) => {
  const rows = (text: string) => text.split(' ').map(([id = '', pieces, note]) => ({ id, pieces, note }));
  const merged = mergeTypedRows(
    { typed: rows(typed), opened: rows(openedRows), stored: rows(stored) },
    ({ id }) => id,
  );
  expect(merged.map(({ id, pieces, note }) => `${id}${pieces}${note}`).join(' ')).toBe(expected);
});

test('names are their own keys', () => {
  const states = {
    typed: ['белый', 'синий'],
    opened: ['белый', 'чёрный'],
    stored: ['белый', 'чёрный', 'хаки'],
  };
  expect(mergeTypedRows(states, (name) => name)).toEqual(['белый', 'синий', 'хаки']);
});
