import { expect, test } from 'vitest';
import { findPossibleDuplicates } from './possible-duplicates';

const known = [
  { name: 'Али', shopName: null, phone: null },
  { name: 'Али', shopName: null, phone: '+998 (90) 123-45-67' },
  { name: 'Вали', shopName: 'Ипподром', phone: '123456' },
  { name: 'Gʻulom aka', shopName: null, phone: null },
];

test.each([
  { name: ' али ', shopName: '', phone: '', found: [0] },
  { name: 'Гани', shopName: '', phone: '998901234567', found: [1] },
  { name: 'Гани', shopName: '', phone: '90 123 45 67', found: [1] },
  { name: 'Гани', shopName: '', phone: '123456', found: [] },
  { name: 'вали', shopName: 'ипподром', phone: '', found: [2] },
  { name: 'Вали', shopName: '', phone: '', found: [] },
  { name: "G'ulom aka", shopName: '', phone: '', found: [3] },
  { name: ' ', shopName: '', phone: '998901234567', found: [] },
])('"$name" "$shopName" "$phone" may be $found', ({ found, ...form }) => {
  expect(findPossibleDuplicates(known, form)).toEqual(found.map((index) => known[index]));
});
