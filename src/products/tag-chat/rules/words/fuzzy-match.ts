import type { LexiconEntry } from './lexicon';

export interface FuzzyMatch {
  entry: LexiconEntry;
  /** So near that nobody needs to be asked. */
  isAutomatic: boolean;
}

const shortestWord = 4;
const shortestStem = 5;

/** A word or stem that a misspelt word may mean. */
interface Spelling {
  text: string;
  letters: number;
  entry: LexiconEntry;
}

const spellingsOfLexicon = new WeakMap<readonly LexiconEntry[], Spelling[]>();

/** The value that a misspelt word means; null when none or several are equally near. */
export function fuzzyLexiconMatch(word: string, entries: readonly LexiconEntry[]): FuzzyMatch | null {
  if (word.length < shortestWord) return null;
  const letters = letterSet(word);
  let nearest: LexiconEntry | null = null;
  let isAmbiguous = false;
  let distance = word.length <= 5 ? 1 : 2;
  for (const spelling of spellingsOf(entries)) {
    if (hasMoreThan(distance, letters & ~spelling.letters)) continue;
    const found = osaDistance(word, comparedPart(spelling.text, word.length));
    if (found < distance || (found === distance && nearest === null)) {
      nearest = spelling.entry;
      distance = found;
      isAmbiguous = false;
    } else if (found === distance && spelling.entry.value !== nearest?.value) {
      isAmbiguous = true;
    }
  }
  return nearest === null || isAmbiguous
    ? null
    : { entry: nearest, isAutomatic: distance === 1 && word.length >= 6 };
}

function spellingsOf(entries: readonly LexiconEntry[]): Spelling[] {
  const known = spellingsOfLexicon.get(entries);
  if (known) return known;
  const spellings = entries.flatMap((entry) =>
    [...entry.words, ...entry.stems.filter((stem) => stem.length >= shortestStem)]
      .filter((text) => text.length >= shortestWord)
      .map((text) => ({ text, letters: letterSet(text), entry })),
  );
  spellingsOfLexicon.set(entries, spellings);
  return spellings;
}

/** Of a much longer word only the beginning counts: an ending may follow it. */
function comparedPart(spelling: string, length: number): string {
  return spelling.length > length + 2 ? spelling.slice(0, length + 1) : spelling;
}

/** One bit for each letter: words that differ by more letters than allowed need no closer look. */
function letterSet(word: string): number {
  let letters = 0;
  for (let index = 0; index < word.length; index++) letters |= 1 << (word.charCodeAt(index) & 31);
  return letters;
}

function hasMoreThan(count: number, letters: number): boolean {
  let rest = letters;
  for (let taken = 0; taken < count; taken++) rest &= rest - 1;
  return rest !== 0;
}

/** How many letters are missing, added, replaced or swapped with their neighbour. */
export function osaDistance(left: string, right: string): number {
  let beforeLast: number[] = [];
  let last = Array.from({ length: right.length + 1 }, (_, column) => column);
  for (let row = 1; row <= left.length; row++) {
    const current = [row];
    for (let column = 1; column <= right.length; column++) {
      const isSame = left[row - 1] === right[column - 1];
      const isSwap = left[row - 1] === right[column - 2] && left[row - 2] === right[column - 1];
      current[column] = Math.min(
        cost(last[column]) + 1,
        cost(current[column - 1]) + 1,
        cost(last[column - 1]) + (isSame ? 0 : 1),
        isSwap && row > 1 && column > 1 ? cost(beforeLast[column - 2]) + 1 : Infinity,
      );
    }
    beforeLast = last;
    last = current;
  }
  return cost(last[right.length]);
}

const cost = (value: number | undefined) => value ?? Infinity;
