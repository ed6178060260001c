// A phrase as a list of words and numbers, with the digits joined that were said one by one.
import { normalizeSearchText } from '../../domain/records/names';
import { digitWords, numberWords, singularThousands, sizeWords, thousandWords } from './spoken-words';

export interface SpokenToken {
  text: string;
  /** Number tokens may be put together here: of single digits, or of the words of one number («две тысячи пять»). */
  madeOf: 'word' | 'digits' | 'number';
}

export interface SpokenNumber {
  value: number;
  /** How many tokens it takes. */
  length: number;
  /** False for what may be several numbers: «две, три пачки», «десять-пятнадцать штук». */
  isOne: boolean;
}

const edges = /^[^a-zа-яё0-9]+|[^a-zа-яё0-9]+$/g;
const decimal = /^\d{1,3}[.,]\d{1,2}$/;
/** «2085-я» is 2085. */
const ordinalCode = /^(\d{3,})-(?:я|й|ю|ая|ый|ой|ую|го)$/;

export const isDigits = (text: string) => /^\d+$/.test(text);

export function tokenizeSpokenText(text: string): SpokenToken[] {
  const words = joinSizes(joinThousands(splitSpokenWords(text)));
  return joinSingleDigits(joinDigitRuns(words, (word) => digitWords.get(word)));
}

export function splitSpokenWords(text: string): SpokenToken[] {
  return normalizeSearchText(text)
    .replaceAll('%', ' процентов')
    .split(' ')
    .flatMap((word) => {
      const bare = word.replace(edges, '');
      if (decimal.test(bare)) return bare.replace(',', '.');
      return bare
        .split(/[^a-zа-яё0-9-]+/)
        .filter((part) => part !== '')
        .map((part) => part.replace(ordinalCode, '$1'));
    })
    .map((text) => ({ text, madeOf: 'word' }));
}

/** «2 0 8 5» was a code, dictated. */
export function joinSingleDigits(tokens: readonly SpokenToken[]): SpokenToken[] {
  return joinDigitRuns(tokens, (text) => (/^\d$/.test(text) ? text : undefined));
}

/** A digit that stands alone stays as it is: in «двадцать пять» it belongs to a number. */
function joinDigitRuns(
  tokens: readonly SpokenToken[],
  digitOf: (text: string) => string | undefined,
): SpokenToken[] {
  const joined: SpokenToken[] = [];
  for (let start = 0; start < tokens.length; ) {
    const end = endOfRun(tokens, start, ({ text }) => digitOf(text) !== undefined);
    const run = tokens.slice(start, Math.max(end, start + 1));
    joined.push(
      ...(run.length > 1
        ? [{ text: run.map(({ text }) => digitOf(text)).join(''), madeOf: 'digits' } as const]
        : run),
    );
    start += run.length;
  }
  return joined;
}

/** «Две тысячи восемьдесят пять» is the code 2085; the number ends where the next word doesn't go on with it. */
function joinThousands(tokens: readonly SpokenToken[]): SpokenToken[] {
  const thousand = tokens.findIndex(({ text }) => thousandWords.has(text));
  if (thousand < 0) return [...tokens];
  // In «два, тысяча восемьдесят пять» the first number is one of its own.
  const isSingular = singularThousands.has(tokens[thousand]?.text ?? '');
  const counts = (value: number | null) => value !== null && (!isSingular || goesWithSingular(value));
  let start = thousand;
  while (start > 0 && counts(valueBelowThousand(tokens.slice(start - 1, thousand)))) start -= 1;
  let end = thousand + 1;
  while (goesOn(tokens, thousand + 1, end)) end += 1;
  const thousands = valueBelowThousand(tokens.slice(start, thousand)) ?? 1;
  const rest = valueBelowThousand(tokens.slice(thousand + 1, end)) ?? 0;
  return [
    ...tokens.slice(0, start),
    { text: String(thousands * 1000 + rest), madeOf: 'number' },
    ...joinThousands(tokens.slice(end)),
  ];
}

/** «Размер сорок шесть, две штуки»: the size ends where the next word doesn't go on with it. */
function joinSizes(tokens: readonly SpokenToken[]): SpokenToken[] {
  const start = tokens.findIndex(
    ({ text }, at) => numberWords.has(text) && isSizeWord(tokens[at - 1]) && !isSizeNumber(tokens[at - 2]),
  );
  if (start < 0) return [...tokens];
  const end = endOfNumber(tokens, start);
  const size = String(valueBelowThousand(tokens.slice(start, end)) ?? 0);
  return [...tokens.slice(0, start), { text: size, madeOf: 'number' }, ...joinSizes(tokens.slice(end))];
}

const isSizeWord = (token: SpokenToken | undefined) => sizeWords.has(token?.text ?? '');
/** «50 размер, две штуки» */
const isSizeNumber = (token: SpokenToken | undefined) => /^\d{2,3}$/.test(token?.text ?? '');

/** Where the number that begins here ends; a word that is none ends at once. */
export function endOfNumber(tokens: readonly SpokenToken[], start: number): number {
  let end = start + 1;
  while (goesOn(tokens, start, end)) end += 1;
  return end;
}

/** «Двадцать восемьдесят, одну пачку»: only goods are counted so, a code ends in «один». */
function goesOn(tokens: readonly SpokenToken[], start: number, end: number): boolean {
  const next = tokens[end]?.text;
  if (next === undefined || /^одн[ау]$/.test(next)) return false;
  return valueBelowThousand(tokens.slice(start, end + 1)) !== null;
}

export function valueBelowThousand(tokens: readonly SpokenToken[]): number | null {
  const [first, ...others] = tokens;
  if (first === undefined) return null;
  if (others.length === 0 && /^\d{1,3}$/.test(first.text)) return Number(first.text);
  const values = tokens.map(({ text }) => numberWords.get(text) ?? 0);
  return values.every((value) => value > 0) && makeOneNumber(values) ? sum(values) : null;
}

export function readSpokenNumber(tokens: readonly SpokenToken[], position: number): SpokenNumber | null {
  const token = tokens[position];
  if (token === undefined) return null;
  if (/^\d+(\.\d+)?$/.test(token.text)) {
    return { value: Number(token.text), length: 1, isOne: token.madeOf !== 'digits' };
  }
  const end = endOfRun(tokens, position, isNumberWord);
  if (end === position) return null;
  const values = tokens.slice(position, end).map(({ text }) => numberWords.get(text) ?? 0);
  return { value: sum(values), length: end - position, isOne: makeOneNumber(values) };
}

/** «2-3» or «две-три», which says no number. */
export function readNumberRange(tokens: readonly SpokenToken[], position: number): SpokenNumber | null {
  const [first, ...others] = (tokens[position]?.text ?? '')
    .split('-')
    .map((part) => (isDigits(part) ? Number(part) : numberWords.get(part)));
  if (first === undefined || others.length === 0 || others.includes(undefined)) return null;
  return { value: first, length: 1, isOne: false };
}

/** «21 штуку», but never «5 штуку». */
export function goesWithSingular(value: number): boolean {
  return value % 10 === 1 && value % 100 !== 11;
}

export function isNumberWord({ text }: SpokenToken): boolean {
  return numberWords.has(text);
}

/** After hundreds only tens and less go on with a number, after tens only ones, and after those nothing. */
function makeOneNumber(values: readonly number[]): boolean {
  return values.every((value, index) => {
    const before = values[index - 1];
    if (before === undefined) return true;
    return before >= 100 ? value < 100 : before >= 20 && value < 10;
  });
}

function endOfRun(
  tokens: readonly SpokenToken[],
  start: number,
  belongs: (token: SpokenToken) => boolean,
): number {
  const length = tokens.slice(start).findIndex((token) => !belongs(token));
  return length < 0 ? tokens.length : start + length;
}

const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);
