// What single words and phrases of a message name.
import { guessGarmentType } from '../../../../catalog/attributes/attribute-guess';
import { garmentTypeLabelKeys } from '../../../../catalog/attributes/attribute-labels';
import { type AttributeGroup, garmentTypeValues } from '../../../../catalog/attributes/product-attributes';
import { translateProductAttributesText } from '../../../../catalog/attributes/product-attributes-texts';
import { supportedUiLocales } from '../../../../domain/text/translate';
import { ambiguousStemTable, type TagAmbiguity } from './ambiguous-stems';
import { type ChatToken, listItems, normalizeTagChatText } from './chat-text';
import { type FuzzyMatch, fuzzyLexiconMatch } from './fuzzy-match';
import { exactLexiconMatch, type LexiconEntry } from './lexicon';
import { coveredBy, type ValueMatch } from './message-grammar';
import {
  garmentTypeWords,
  groupNameWords,
  isSilentWord,
  longGarmentTypeWords,
  notAttributeWords,
} from './word-tables';

export type WordReading =
  | { kind: 'silent' }
  | { kind: 'group'; group: AttributeGroup }
  | { kind: 'value'; entry: LexiconEntry }
  | { kind: 'ambiguous'; ambiguity: Omit<TagAmbiguity, 'word'> }
  /** Near to a value, but not near enough. */
  | { kind: 'fuzzy'; entry: LexiconEntry }
  | { kind: 'unknown' };

export interface WordReader {
  lexicon: readonly LexiconEntry[];
  ignored: ReadonlySet<string>;
  exactOnly: boolean;
}

export function readWord(word: string, { lexicon, ignored, exactOnly }: WordReader): WordReading {
  if (notAttributeWords.has(word)) return { kind: 'silent' };
  const group = groupNameWords.get(word);
  if (group) return { kind: 'group', group };
  const exact = exactLexiconMatch(word, lexicon);
  if (exact) return { kind: 'value', entry: exact };
  const ambiguity = ambiguousStemTable.find(({ stem }) => word.startsWith(stem));
  if (ambiguity) return { kind: 'ambiguous', ambiguity };
  if (isSilentWord(word) || ignored.has(word)) return { kind: 'silent' };
  const isGarment = garmentTypeWords.has(word) || longGarmentTypeWords.some((long) => word.startsWith(long));
  const near: FuzzyMatch | null = exactOnly || isGarment ? null : fuzzyLexiconMatch(word, lexicon);
  if (near) return { kind: near.isAutomatic ? 'value' : 'fuzzy', entry: near.entry };
  return { kind: 'unknown' };
}

type Phrases = Pick<ValueMatch, 'group' | 'value'> & { phrases: readonly string[] };

/** Commas between the words of a phrase don't matter. */
export function findPhrases(
  tokens: readonly ChatToken[],
  lexicon: readonly Phrases[],
  taken: ReadonlySet<number>,
): ValueMatch[] {
  const words = tokens.map(({ text }, index) => (taken.has(index) ? '' : text));
  const message = words.join(' ');
  return lexicon.flatMap(({ group, value, phrases }) =>
    phrases.flatMap((phrase) => {
      if (!message.includes(phrase)) return [];
      const parts = phrase.split(' ');
      return words.flatMap((_, start) => {
        if (!parts.every((part, offset) => words[start + offset] === part)) return [];
        words.fill('', start, start + parts.length);
        return { start, end: start + parts.length - 1, group, value, word: phrase };
      });
    }),
  );
}

/** What stands on the chips can be typed too; the longest first: a "спортивный костюм" is more than a suit. */
const garmentTypeLabels = garmentTypeValues
  .flatMap((value) =>
    supportedUiLocales
      .flatMap((locale) =>
        listItems(translateProductAttributesText(locale, garmentTypeLabelKeys[value]), '|'),
      )
      .map((label) => ({ label, value })),
  )
  .filter(({ label }) => !isSilentWord(label))
  .sort((left, right) => right.label.length - left.label.length)
  .map(({ label, value }) => ({ group: 'garmentType' as const, value, phrases: [label] }));

/** For a message about the type: elsewhere a garment is but the thing spoken of. */
export function findGarmentTypes(tokens: readonly ChatToken[], text: string): ValueMatch[] {
  const labels = findPhrases(tokens, garmentTypeLabels, new Set());
  const covered = coveredBy(labels);
  const words = tokens.flatMap(({ text: word }, index) => {
    const value = covered.has(index) ? undefined : garmentTypeWords.get(word);
    return value ? { start: index, end: index, group: 'garmentType' as const, value, word } : [];
  });
  if (labels.length + words.length > 0) return [...labels, ...words];
  const guess = guessGarmentType(text);
  const guessedWord = normalizeTagChatText(guess?.word);
  const index = tokens.findIndex(({ text: word }) => word.includes(guessedWord));
  const word = tokens[index]?.text;
  return guess && word
    ? [{ start: index, end: index, group: 'garmentType', value: guess.garmentType, word }]
    : [];
}
