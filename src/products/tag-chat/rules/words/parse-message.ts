// What a typed message says: the answers in it, what it wants done, and the words that nobody knows.
import type { AttributeGroup } from '../../../../catalog/attributes/product-attributes';
import type { TagAmbiguity } from './ambiguous-stems';
import {
  type ChatToken,
  normalizeTagChatText,
  tokenizeTagChatText,
  typedSpelling,
  wordsOf,
} from './chat-text';
import { readCopyReference } from './copy-reference';
import { detectTagChatIntents, type TagChatCommand } from './intents';
import { buildTagChatLexicon, type LearnedTagWord, type TagWordGroup } from './lexicon';
import {
  type ChangeModes,
  coveredBy,
  isNegated,
  readChangeModes,
  removedMatches,
  type ValueMatch,
  type WordSpan,
} from './message-grammar';
import { extractSizeRuns } from './size-expressions';
import { findGarmentTypes, findPhrases, readWord, type WordReader, type WordReading } from './word-readings';
import { changeWords, groupNameWords, questionWords } from './word-tables';

export type TagChange =
  | {
      op: 'set' | 'remove';
      group: AttributeGroup;
      value: string;
      /** What named the value in the message. */
      word?: string;
    }
  | { op: 'clear'; group: AttributeGroup; value: null };

export interface TagChatParseOptions<Source> {
  learned?: readonly LearnedTagWord[];
  /** Words that the owner said are no tags. */
  ignored?: readonly string[];
  /** Without it nothing is copied. */
  catalog?: readonly Source[];
  /** The question that the message answers. */
  expect?: AttributeGroup | null;
  /** Names are not typed in a hurry: there a similar word is another word. */
  exactOnly?: boolean;
}

export interface TagChatParse<Source> {
  changes: TagChange[];
  modes: ChangeModes;
  commands: TagChatCommand[];
  copyFrom: Source | null;
  /** The number of a model that was not found. */
  copyMissing: string | null;
  /** As they were typed. */
  unknown: string[];
  /** The group named right beside an unknown word. */
  unknownGroups: ReadonlyMap<string, AttributeGroup>;
  fuzzy: TagFuzzyGuess[];
  ambiguous: TagAmbiguity[];
  /** Groups named without a value, to change them or to see their values. */
  edits: AttributeGroup[];
  asks: boolean;
}

export interface TagFuzzyGuess {
  word: string;
  group: TagWordGroup;
  value: string;
}

/** A word of the message with what it turned out to be. */
type ReadToken = WordSpan & { reading: WordReading };

export function parseTagChatMessage<Source extends { name: string }>(
  text: string,
  { learned = [], ignored = [], catalog, expect = null, exactOnly = false }: TagChatParseOptions<Source> = {},
): TagChatParse<Source> {
  const message = normalizeTagChatText(text);
  const copy = catalog ? readCopyReference(message, catalog) : { source: null, missing: null, rest: message };
  const sizes = extractSizeRuns(copy.rest, expect === 'size');
  const tokens = tokenizeTagChatText(sizes.rest);
  const reader: WordReader = {
    lexicon: buildTagChatLexicon(learned),
    ignored: new Set(ignored.map(normalizeTagChatText)),
    exactOnly,
  };
  const isAboutType =
    expect === 'garmentType' || tokens.some((token) => groupNameWords.get(token.text) === 'garmentType');
  const garments = isAboutType ? findGarmentTypes(tokens, text) : [];
  const { matches, others } = readTokens(tokens, garments, reader);
  const removed = removedMatches(tokens, matches);
  const { mentions, cleared, edits, asks } = readMentions(tokens, matches, others, sizes.runs.length > 0);
  const { ambiguous, fuzzy, unknown } = readUnclearWords(text, tokens, matches, others, mentions);
  const changes: TagChange[] = [
    ...matches.map(
      (match): TagChange => ({
        op: removed.has(match) ? 'remove' : 'set',
        group: match.group,
        value: match.value,
        word: match.word,
      }),
    ),
    ...cleared.map((group): TagChange => ({ op: 'clear', group, value: null })),
    ...sizes.runs.map((run): TagChange => ({ op: 'set', group: 'size', value: run, word: run })),
  ];
  const copies = copy.source !== null || copy.missing !== null;
  const hasContent = copies || [changes, ambiguous, fuzzy, edits].some((found) => found.length > 0);
  const commands = detectTagChatIntents(text, hasContent, unknown.size > 0);
  return {
    changes,
    modes: readChangeModes(tokens, wordsOf(message), matches, removed),
    commands: copies ? commands.filter((command) => command !== 'copyPrevious') : commands,
    copyFrom: copy.source,
    copyMissing: copy.missing,
    unknown: [...unknown.keys()],
    unknownGroups: new Map([...unknown].flatMap(([word, group]) => (group ? [[word, group]] : []))),
    fuzzy,
    ambiguous,
    edits,
    asks,
  };
}

/** Matches come in the order of the message. */
function readTokens(
  tokens: readonly ChatToken[],
  garments: readonly ValueMatch[],
  reader: WordReader,
): { matches: ValueMatch[]; others: ReadToken[] } {
  const matches = [...garments, ...findPhrases(tokens, reader.lexicon, coveredBy(garments))];
  const covered = coveredBy(matches);
  const others: ReadToken[] = [];
  tokens.forEach(({ text }, index) => {
    if (covered.has(index)) return;
    const span = { start: index, end: index };
    const reading = readWord(text, reader);
    if (reading.kind !== 'value') others.push({ ...span, reading });
    else matches.push({ ...span, group: reading.entry.group, value: reading.entry.value, word: text });
  });
  return { matches: matches.sort((left, right) => left.start - right.start), others };
}

type Mention = WordSpan & { group: AttributeGroup };

/** "Без сезона" clears a group, "поменяй фасон" and "какие ткани" open it. */
function readMentions(
  tokens: readonly ChatToken[],
  matches: readonly ValueMatch[],
  others: readonly ReadToken[],
  hasSizes: boolean,
): { mentions: Mention[]; cleared: AttributeGroup[]; edits: AttributeGroup[]; asks: boolean } {
  const mentions = others.flatMap(({ reading, ...span }) =>
    reading.kind === 'group' ? { ...span, group: reading.group } : [],
  );
  const asks = tokens.some(({ text }) => questionWords.has(text));
  const opens = asks || tokens.some(({ text }) => changeWords.has(text));
  const covered = coveredBy(matches);
  const cleared = new Set<AttributeGroup>();
  const edits = new Set<AttributeGroup>();
  for (const mention of mentions) {
    const { group } = mention;
    if (matches.some((match) => match.group === group) || (group === 'size' && hasSizes)) continue;
    if (isNegated(tokens, covered, mention, group)) cleared.add(group);
    else if (opens) edits.add(group);
  }
  return { mentions, cleared: [...cleared], edits: [...edits], asks };
}

/** Words to ask about, as they were typed. What is said not to be there needs no question. */
function readUnclearWords(
  text: string,
  tokens: readonly ChatToken[],
  matches: readonly ValueMatch[],
  others: readonly ReadToken[],
  mentions: readonly Mention[],
) {
  const covered = coveredBy(matches);
  const ambiguous: TagAmbiguity[] = [];
  const fuzzy: TagFuzzyGuess[] = [];
  /** With the group named beside the word. */
  const unknown = new Map<string, AttributeGroup | undefined>();
  for (const { reading, ...span } of others) {
    const word = typedSpelling(text, tokens[span.start]?.text ?? '');
    if (reading.kind === 'unknown' && !unknown.has(word)) {
      unknown.set(word, mentions.find((mention) => isBeside(tokens, mention, span))?.group);
    } else if (reading.kind === 'ambiguous' && !isNegated(tokens, covered, span, null)) {
      const { id, options } = reading.ambiguity;
      ambiguous.push({ id, word, options });
    } else if (reading.kind === 'fuzzy' && !isNegated(tokens, covered, span, null)) {
      fuzzy.push({ word, group: reading.entry.group, value: reading.entry.value });
    }
  }
  return { ambiguous, fuzzy, unknown };
}

/** "Ткань пике" and "пике ткань" say what the new word is. */
function isBeside(tokens: readonly ChatToken[], mention: WordSpan, word: WordSpan): boolean {
  const distance = word.start - mention.start;
  const isNear = distance === 1 || distance === 2 || distance === -1;
  return isNear && tokens[mention.start]?.clause === tokens[word.start]?.clause;
}
