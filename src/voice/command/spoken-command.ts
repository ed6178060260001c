// What a seller has said, taken apart: which goods, how many, in which size and colour.
import { normalizeSearchText } from '../../domain/records/names';
import { type CodeQuantitySplit, splitsBeforeUnitWord } from './glued-code';
import { findPrice, takeBackCorrected } from './spoken-asides';
import { announcedSizePositions, extractSpokenAttributes, type SpokenAttributes } from './spoken-attributes';
import { type QuantitySource, type QuantityUnit, readSpokenQuantity, saysHowMany } from './spoken-quantity';
import { joinSingleDigits, tokenizeSpokenText } from './spoken-tokens';
import { codeWords, fillerWords, quantityWords, sizeWords, unitWords } from './spoken-words';

export interface SpokenProductCommand {
  rawText: string;
  normalizedText: string;
  /** The words that name the goods. */
  productQuery: string;
  productCandidates: readonly string[];
  quantity: number;
  quantityUnit: QuantityUnit;
  quantitySource: QuantitySource;
  /** A unit word asks for a number that was not heard: «2085, штук». */
  lacksNumber: boolean;
  detectedCodes: readonly string[];
  /** Every number that may be the code, the announced ones first. */
  codeCandidates: readonly string[];
  /** Announced by a word such as «код». */
  markedCodeCandidates: readonly string[];
  ambiguousCodeQuantityCandidates: readonly CodeQuantitySplit[];
  attributes: SpokenAttributes;
}

const sayNothingOfGoods = [codeWords, unitWords, quantityWords, sizeWords, fillerWords];

export function parseSpokenProductCommand(text: string): SpokenProductCommand {
  const heard = takeBackCorrected(tokenizeSpokenText(text));
  const price = findPrice(heard);
  const tokens = heard.filter((token) => !price.includes(token));
  const words = tokens.map((token) => token.text);
  const codePositions = announcedCodePositions(words);
  const { start, end, ...quantity } = readSpokenQuantity(
    tokens,
    new Set([...codePositions, ...announcedSizePositions(words)]),
  );
  const goods = tokens.filter(
    ({ text: word }, position) =>
      !(position >= start && position < end) && !sayNothingOfGoods.some((list) => list.has(word)),
  );
  // A price stays in sight: as no line takes it over, nothing with a price is added without a question.
  const productWords = [...joinSingleDigits(goods), ...price].map((token) => token.text).join(' ');

  const markedCodeCandidates = unique(codePositions.map((position) => words[position] ?? ''));
  const detectedCodes = unique(productWords.match(/\d+/g) ?? []);
  const ambiguousCodeQuantityCandidates = [...tokens.keys()].flatMap((position) =>
    splitsBeforeUnitWord(tokens, position),
  );
  const codeCandidates = unique([
    ...markedCodeCandidates,
    ...detectedCodes,
    ...ambiguousCodeQuantityCandidates.map(({ code }) => code),
  ]);
  return {
    rawText: text.trim(),
    normalizedText: normalizeSearchText(text),
    productQuery: productWords || (codeCandidates[0] ?? ''),
    productCandidates: unique([productWords, ...codeCandidates]).filter((candidate) => candidate !== ''),
    ...quantity,
    detectedCodes,
    codeCandidates,
    markedCodeCandidates,
    ambiguousCodeQuantityCandidates,
    attributes: extractSpokenAttributes(words),
  };
}

/** «Спасибо», «ну давай» */
export function asksForNothing(command: SpokenProductCommand): boolean {
  return command.productQuery === '' && !command.lacksNumber && !saysHowMany(command);
}

function announcedCodePositions(words: readonly string[]): number[] {
  return [...words.keys()].filter(
    (position) => codeWords.has(words[position - 1] ?? '') && /^\d{2,}$/.test(words[position] ?? ''),
  );
}

const unique = (texts: readonly string[]) => [...new Set(texts)];
