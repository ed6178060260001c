import type { AttributeGroup } from '../../../../catalog/attributes/product-attributes';
import { listItems, normalizeTagChatText, wordsOf } from './chat-text';
import { tagChatLexiconTable } from './lexicon-table';
import { isSilentWord, notAttributeWords } from './word-tables';

/** Groups whose values are words of the owner's; types and sizes are told in other ways. */
export type TagWordGroup = Exclude<AttributeGroup, 'garmentType' | 'size'>;

export interface LexiconEntry {
  group: TagWordGroup;
  value: string;
  words: ReadonlySet<string>;
  /** Beginnings of words. */
  stems: readonly string[];
  /** Two words or more, with single spaces between them. */
  phrases: readonly string[];
}

/** The owner's word `word` means this value. */
export interface LearnedTagWord {
  group: TagWordGroup;
  value: string;
  word: string;
}

const tableEntries = (Object.keys(tagChatLexiconTable) as TagWordGroup[]).flatMap((group) =>
  tagChatLexiconTable[group].map(
    ([value, words = '', stems = '', phrases = '']): LexiconEntry => ({
      group,
      value,
      words: new Set([joinedWord(value), ...listItems(words, '|')]),
      stems: listItems(stems, '|'),
      phrases: listItems(phrases, '|'),
    }),
  ),
);
const tableEntryByKey: ReadonlyMap<string, LexiconEntry> = new Map(
  tableEntries.map((entry) => [entryKey(entry), entry]),
);
const seasonEntries = tableEntries.filter(({ group }) => group === 'season');

/** Hardly ever changes between two messages. */
let latest: { learned: readonly LearnedTagWord[]; lexicon: readonly LexiconEntry[] } = {
  learned: [],
  lexicon: tableEntries,
};

/** The table first, then the values that only the owner knows, each once. */
export function buildTagChatLexicon(learned: readonly LearnedTagWord[] = []): readonly LexiconEntry[] {
  const isSame =
    learned.length === latest.learned.length &&
    learned.every((taught, index) => isSameTeaching(taught, latest.learned[index]));
  if (!isSame) latest = { learned, lexicon: withLearnedWords(learned) };
  return latest.lexicon;
}

export function isSameTeaching(left: LearnedTagWord, right: LearnedTagWord | undefined): boolean {
  return left.group === right?.group && left.value === right.value && left.word === right.word;
}

function withLearnedWords(learned: readonly LearnedTagWord[]): LexiconEntry[] {
  const entries = new Map(tableEntryByKey);
  for (const taught of learned) {
    const { group, value } = taught;
    const key = entryKey(taught);
    const entry = entries.get(key) ?? { group, value, words: new Set(), stems: [], phrases: [] };
    entries.set(key, withOwnWord(withOwnWord(entry, value), taught.word));
  }
  return [...entries.values()];
}

export function lexiconValuesOfGroup(
  group: AttributeGroup,
  learned: readonly LearnedTagWord[] = [],
): string[] {
  const values = [...tableEntries, ...learned].flatMap((entry) => (entry.group === group ? entry.value : []));
  return [...new Set(values)];
}

/** Values in use are understood as themselves, whoever invented them. */
export function parserVocabulary(
  { learned }: { learned: readonly LearnedTagWord[] },
  { storedValues }: { storedValues: readonly LearnedTagWord[] },
): LearnedTagWord[] {
  return [...storedValues, ...learned];
}

/** How many letters may follow a stem. */
const longestEnding = 6;

export function exactLexiconMatch(word: string, entries: readonly LexiconEntry[]): LexiconEntry | null {
  if (notAttributeWords.has(word)) return null;
  const byWord = entries.find(({ words }) => words.has(word));
  if (byWord) return byWord;
  let best: { entry: LexiconEntry; length: number } | null = null;
  for (const entry of entries) {
    for (const stem of entry.stems) {
      const isMatch = word.startsWith(stem) && word.length - stem.length <= longestEnding;
      if (isMatch && stem.length > (best?.length ?? 0)) best = { entry, length: stem.length };
    }
  }
  return best?.entry ?? null;
}

/** A value of several words is found as a phrase. */
function withOwnWord(entry: LexiconEntry, text: string): LexiconEntry {
  const words = wordsOf(normalizeTagChatText(text));
  const [word = ''] = words;
  if (entry.words.has(words.join('')) || !canBeOwnWords(entry.group, words)) return entry;
  return words.length > 1
    ? { ...entry, phrases: [...entry.phrases, words.join(' ')] }
    : { ...entry, words: new Set([...entry.words, word]) };
}

/** One "нет" typed as a fabric must not make a fabric of each "нет", nor a style "летние" take the summer. */
function canBeOwnWords(group: TagWordGroup, words: readonly string[]): boolean {
  const isSilent = words.every((word) => isSilentWord(word) || notAttributeWords.has(word));
  const isSeason = group !== 'season' && words.some((word) => exactLexiconMatch(word, seasonEntries));
  return !isSilent && !isSeason;
}

function entryKey({ group, value }: { group: TagWordGroup; value: string }): string {
  return `${group} ${value}`;
}

function joinedWord(value: string): string {
  return normalizeTagChatText(value).replaceAll(' ', '');
}
