// The forms in which spoken and stored words are compared: «Чёрная» with «черный», «46 – 48» with «46-48».
import { normalizeSearchText } from '../../domain/records/names';
import { canonicalColor } from '../command/spoken-attributes';

const adjectiveEnding = /(?:ыми|ими|ого|его|ому|ему|ую|юю|ая|яя|ое|ее|ые|ие|ой|ей|ым|им|ых|их|ый|ий|ом|ем)$/;
const spacedDash = /\s*[-\u2010-\u2014\u2212]\s*/g;

/** Both ways of writing ё are one word. */
export function foldedText(text: string): string {
  return normalizeSearchText(text).replaceAll('ё', 'е');
}

export function matchTokens(text: string): string[] {
  return foldedText(text).split(' ').filter(isNotEmpty);
}

export function normalizeSizeText(text: string): string {
  return normalizeSearchText(text).replace(spacedDash, '-');
}

export function splitSizeRanges(label: string): string[] {
  return normalizeSizeText(label)
    .split(/[^\p{L}\p{N}/-]+/u)
    .filter(isNotEmpty);
}

/** Colours that are not in the list are still known in every form: «молочная» and «молочный» are «молочн». */
function canonicalColorWord(word: string): string {
  const folded = foldedText(word);
  const known = canonicalColor(folded);
  if (known !== undefined) return known;
  const stem = /^[а-я]+$/.test(folded) ? folded.replace(adjectiveEnding, '') : folded;
  return stem.length >= 3 ? stem : folded;
}

/** «Черно-белый» names two colours. */
export function colorWordsIn(text: string): string[] {
  return normalizeSearchText(text)
    .split(/[^\p{L}\p{N}]+/u)
    .filter(isNotEmpty)
    .map(canonicalColorWord);
}

/** How alike two texts are, from 0 to 1, by the pairs of neighbouring letters that they share. */
export function bigramDice(left: string, right: string): number {
  const leftPairs = bigramsOf(left);
  const rightPairs = bigramsOf(right);
  if (leftPairs.length === 0 || rightPairs.length === 0) return 0;
  const unpaired = new Map<string, number>();
  for (const pair of leftPairs) unpaired.set(pair, (unpaired.get(pair) ?? 0) + 1);
  let shared = 0;
  for (const pair of rightPairs) {
    const left = unpaired.get(pair) ?? 0;
    if (left === 0) continue;
    unpaired.set(pair, left - 1);
    shared += 1;
  }
  return (2 * shared) / (leftPairs.length + rightPairs.length);
}

function bigramsOf(text: string): string[] {
  const letters = text.replace(/\s+/g, '');
  if (letters.length < 2) return letters === '' ? [] : [letters];
  return Array.from({ length: letters.length - 1 }, (_, start) => letters.slice(start, start + 2));
}

function isNotEmpty(text: string): boolean {
  return text !== '';
}
