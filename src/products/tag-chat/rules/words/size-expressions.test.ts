import { expect, test } from 'vitest';
import { parseTagChatMessage } from './parse-message';
import { sizeRunsFromAnswer } from './size-expressions';

const sizesIn = (text: string, expected: 'size' | null = null) =>
  parseTagChatMessage(text, { expect: expected })
    .changes.filter(({ group }) => group === 'size')
    .map(({ value }) => value)
    .join(', ');

test.each([
  ['42-44-46-48', '42–48'],
  ['42 44 46', '42–46'],
  ['42, 44, 46', '42–46'],
  ['s m l', 'S–L'],
  ['xl, s, m', 'S–XL'],
  ['m/l/xl', 'M–XL'],
  ['от 42 до 50', '42–50'],
  ['с m по xxl', 'M–XXL'],
  ['50-42', '50–42'],
  ['42-58', '42–58'],
  ['44-46 и 48-50', '44–46, 48–50'],
  ['xl xxl', 'XL–XXL'],
  ['размер 44', '44'],
  ['44 размер', '44'],
  ['р.46', '46'],
  ['хл', 'XL'],
  ['м-хл', 'XL'],
  ['m', ''],
  ['44', ''],
  ['44 46', ''],
  ['50 р.', ''],
  ['42до56', '42–56'],
  ['42 dan 56 gacha', '42–56'],
  ['хлопок 80/20', ''],
  ['хлопок 60/35/5', ''],
  ['хлопок 80/20, 42-56', '42–56'],
  ['размеры 42 56', '42–56'],
  ['42 56 размеры', '42–56'],
  ['42 и 56 размер', '42–56'],
  ['р. 42, 56', '42–56'],
  ['размеры 56 42', '56'],
  ['42-44 46-48 50-52 54-56', '42–56'],
])('%s → %s', (text, expected) => {
  expect(sizesIn(text)).toBe(expected);
});

test.each([
  ['m', 'M'],
  ['3 x l', '3XL'],
  ['44', '44'],
  ['44 46', '44–46'],
  ['25', ''],
  ['80/20', '80–20'],
])('asked for sizes: %s → %s', (text, expected) => {
  expect(sizesIn(text, 'size')).toBe(expected);
});

test('what was understood as a size is no word any more', () => {
  expect(parseTagChatMessage('хлопок 80/20, 44 размеров').unknown).toEqual([]);
});

test.each([
  ['  до   колена ', ['до колена']],
  ['42 44 46 48 50', ['42–50']],
  ['42-56 и 58-62', ['42–56', '58–62']],
  ['  ', []],
])('a size of his own: %s', (text, expected) => {
  expect(sizeRunsFromAnswer(text)).toEqual(expected);
});
