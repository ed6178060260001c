// How the words around the values of a message steer them: taken away, added, put in place of others.
import type { AttributeGroup } from '../../../../catalog/attributes/product-attributes';
import type { ChatToken } from './chat-text';
import {
  absenceWords,
  alsoWords,
  changeWords,
  negationWords,
  onlyWords,
  suitabilityWords,
} from './word-tables';

/** Whether new values join those that are there or take their place. */
export type ChangeMode = 'add' | 'replace';

/** For each group its own mode, else the one of the whole message. */
export type ChangeModes = Readonly<Partial<Record<AttributeGroup | 'all', ChangeMode | null>>>;

/** Words from `start` to `end` that name something. */
export interface WordSpan {
  start: number;
  end: number;
}

export interface ValueMatch extends WordSpan {
  group: AttributeGroup;
  value: string;
  word: string;
}

/** How far before a value the word stands that takes it away: "без больших карманов". */
const negationReach = 2;

export function coveredBy(spans: readonly WordSpan[]): ReadonlySet<number> {
  return new Set(
    spans.flatMap(({ start, end }) => Array.from({ length: end - start + 1 }, (_, index) => start + index)),
  );
}

/** "Без карманов", "карманов нет", "зима не подходит". */
export function isNegated(
  tokens: readonly ChatToken[],
  covered: ReadonlySet<number>,
  { start, end }: WordSpan,
  group: AttributeGroup | null,
): boolean {
  const clause = tokens[start]?.clause;
  const wordAt = (index: number) => (tokens[index]?.clause === clause ? (tokens[index]?.text ?? '') : '');
  const after = wordAt(end + 1);
  if (absenceWords.has(after) || (after === 'не' && suitabilityWords.has(wordAt(end + 2)))) return true;
  for (let index = start - 1; index >= start - negationReach; index--) {
    const word = wordAt(index);
    const isNotOnly = word === 'только' && tokens[index - 1]?.text === 'не';
    if (word === '' || covered.has(index) || word === 'а' || word === 'но' || isNotOnly) return false;
    // "Нет, лето" mostly comes without its comma.
    if (negationWords.has(word) || (word === 'нет' && group !== 'season')) return true;
  }
  return false;
}

/** The matches, in the order of the message, that take their value away. */
export function removedMatches(
  tokens: readonly ChatToken[],
  matches: readonly ValueMatch[],
): ReadonlySet<ValueMatch> {
  const covered = coveredBy(matches);
  const removed = new Set<ValueMatch>();
  matches.forEach((match, index) => {
    const previous = matches[index - 1];
    const isCarriedOver = previous && removed.has(previous) && areJoinedByAnd(tokens, previous, match);
    if (isCarriedOver || isNegated(tokens, covered, match, match.group)) removed.add(match);
  });
  for (const match of replacedMatches(tokens, matches)) removed.add(match);
  return removed;
}

/** "Без карманов и молнии" is without both. */
function areJoinedByAnd(tokens: readonly ChatToken[], left: WordSpan, right: WordSpan): boolean {
  const between = tokens[left.end + 1];
  return (
    right.start === left.end + 2 &&
    between?.text === 'и' &&
    between.clause === tokens[left.end]?.clause &&
    between.clause === tokens[right.start]?.clause
  );
}

/** "Поменяй зиму на лето" takes the winter away. */
function replacedMatches(tokens: readonly ChatToken[], matches: readonly ValueMatch[]): ValueMatch[] {
  if (!tokens.some(({ text }) => changeWords.has(text))) return [];
  const turn = tokens.findIndex(
    ({ text }, index) =>
      text === 'на' && matches.some(({ end }) => end < index) && matches.some(({ start }) => start >= index),
  );
  return matches.filter(({ end }) => end < turn);
}

/** "Тоже лето" joins what is there, "только лето" takes its place. */
export function readChangeModes(
  tokens: readonly ChatToken[],
  messageWords: readonly string[],
  matches: readonly ValueMatch[],
  removed: ReadonlySet<ValueMatch>,
): ChangeModes {
  const words = tokens.map(({ text }) => text);
  const adds =
    words.some((word, index) => alsoWords.has(word) || (word === 'не' && words[index + 1] === 'только')) ||
    /^(?:(?:а|ну) )?и(?: |$)/.test(messageWords.join(' '));
  const replaces = words.some((word) => onlyWords.has(word));
  const covered = coveredBy(matches);
  const joined = tokens.flatMap(({ text, clause }, index) => {
    if (text !== 'и') return [];
    const match = matches.find(
      (candidate) =>
        !removed.has(candidate) &&
        tokens[candidate.start]?.clause === clause &&
        (candidate.start === index + 1 || (candidate.start === index + 2 && !covered.has(index + 1))),
    );
    const isFirstOfGroup = match && !matches.some(({ group, end }) => group === match.group && end < index);
    return isFirstOfGroup ? [[match.group, 'add'] as const] : [];
  });
  return { all: adds ? 'add' : replaces ? 'replace' : null, ...Object.fromEntries(joined) };
}
