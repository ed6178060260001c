import { cleanAttributeText, dedupeCleanTexts } from './attribute-words';

export const sizeRunDash = '\u2013';

/** A lone number up to this one is an age or a count, not a size. */
const largestNumberAlone = 16;
const letterSizePattern = /^(?:X{0,3}S|M|X{0,4}L|[2-9]XL?)$/;
const numberSizePattern = /^[0-9]{1,3}$/;
const betweenSizes = /[^\p{L}\p{N}]+/u;

/** Sizes are often typed without leaving the Russian keyboard: "ХЛ" is XL. */
const cyrillicSizeLetters: Readonly<Record<string, string>> = {
  '\u0425': 'X',
  '\u0421': 'S',
  '\u041c': 'M',
  '\u041b': 'L',
  '\u0405': 'S',
};

/** "42 44 46 48" and "42-48" are the run 42–48. A text that names more than sizes stays as it is. */
export function normalizeSizeRun(text: string | null | undefined): string | null {
  const cleaned = cleanAttributeText(text);
  if (cleaned === null) return null;
  const sizes = cleaned.toUpperCase().split(betweenSizes).filter(Boolean).map(inLatinLetters);
  const first = sizes[0];
  const last = sizes.at(-1);
  if (first === undefined || last === undefined || !sizes.every(isSize)) return cleaned;
  if (sizes.length > 1) return `${first}${sizeRunDash}${last}`;
  return Number(first) <= largestNumberAlone ? null : first;
}

export interface SizeRank {
  system: 'numeric' | 'letter';
  /** Letters count from M: S and what is smaller lies below 0. */
  order: number;
}

/** Where a size in Latin capitals stands among those of its kind; null for what is no size. */
export function sizeRank(size: string): SizeRank | null {
  if (numberSizePattern.test(size)) return { system: 'numeric', order: Number(size) };
  if (size === 'M') return { system: 'letter', order: 0 };
  const [, count, extra = '', side] = /^(\d)?(X*)([SL])$/.exec(size) ?? [];
  if (side === undefined) return null;
  const distance = (count === undefined ? extra.length : Number(count)) + 1;
  return { system: 'letter', order: side === 'L' ? distance : -distance };
}

export function dedupeSizeRunTexts(texts: readonly string[]): string[] {
  return dedupeCleanTexts(texts, (text) => text.toLowerCase());
}

const inLatinLetters = (size: string) =>
  Array.from(size, (letter) => cyrillicSizeLetters[letter] ?? letter).join('');

const isSize = (text: string) => letterSizePattern.test(text) || numberSizePattern.test(text);
