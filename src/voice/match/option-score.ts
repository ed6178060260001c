// How well an option answers to what was said. The points were found by trying real phrases on a real catalogue.
import { bigramDice } from './match-words';
import { areSameColors, namedColors, optionMatchesSize } from './option-attributes';
import { isNumberOrRange, type SpokenQuery, startsModelCode } from './spoken-query';
import type { VoiceCatalogOption } from './voice-catalog';

export type MatchReason = 'exact-code' | 'code-prefix' | 'text-prefix' | 'token-overlap' | 'fuzzy';

export interface VoiceOptionMatch {
  option: VoiceCatalogOption;
  score: number;
  /** The score as a share of certainty: nothing is ever quite sure. */
  confidence: number;
  matchedCodes: readonly string[];
  matchedTokens: readonly string[];
  reason: MatchReason;
}

const highestConfidence = 0.99;

export function scoreVoiceOption(option: VoiceCatalogOption, query: SpokenQuery): VoiceOptionMatch {
  const { tokens, sizeLike } = query;
  const { size, color } = query.command.attributes;
  const exactCodes = query.codes.filter((code) => option.modelCodes.includes(code));
  const matchedCodes =
    exactCodes.length > 0 ? exactCodes : query.codes.filter((code) => startsModelCode(option, code));
  const isOther =
    (query.hasDefiniteCode && matchedCodes.length === 0) ||
    (color !== undefined && !option.colorWords.includes(color)) ||
    (size !== undefined && !optionMatchesSize(option, size));
  if (isOther) {
    return { option, score: 0, confidence: 0, matchedCodes: [], matchedTokens: [], reason: 'fuzzy' };
  }

  const matchedTokens = tokens.filter((token) =>
    sizeLike.has(token)
      ? optionMatchesSize(option, token)
      : sharesWord(option.productTokens, token) || token === size,
  );
  const text = compareTexts(option, query.text);
  const fitsSize =
    size !== undefined || tokens.some((token) => isNumberOrRange(token) && optionMatchesSize(option, token));

  let score = text.points;
  if (matchedCodes.length > 0) score += exactCodes.length > 0 ? 0.82 : 0.56;
  if (tokens.length > 0) score += (0.32 * matchedTokens.length) / tokens.length;
  if (tokens.length > 0 && matchedTokens.length === tokens.length) score += 0.22;
  // «Синие» are rather the blue ones than the dark blue ones.
  const named = namedColors(query.colorWords, option);
  if (named.length > 0) score += areSameColors(named, option.colorWords) ? 0.24 : 0.1;
  if (fitsSize) score += 0.22;
  if (color !== undefined && option.colorsText.includes(color)) score += 0.08;
  // Texts that are alike and share nothing else are not enough, and take the longest to compare.
  if (score > 0) score += 0.18 * bigramDice(query.text, option.searchText);

  const codeReason = exactCodes.length > 0 ? 'exact-code' : matchedCodes.length > 0 ? 'code-prefix' : null;
  return {
    option,
    score,
    confidence: Math.min(highestConfidence, score),
    matchedCodes,
    matchedTokens,
    reason: codeReason ?? text.reason ?? (matchedTokens.length > 0 ? 'token-overlap' : 'fuzzy'),
  };
}

function compareTexts(
  { productText, searchText }: VoiceCatalogOption,
  query: string,
): { points: number; reason: MatchReason | null } {
  if (query === '') return { points: 0, reason: null };
  if (productText === query) return { points: 0.48, reason: 'text-prefix' };
  if (searchText.startsWith(query)) return { points: 0.42, reason: 'text-prefix' };
  if (searchText.includes(query)) return { points: 0.28, reason: 'token-overlap' };
  return { points: 0, reason: null };
}

/** «Футболк» for «футболка», either way round. */
export function sharesWord(words: readonly string[], token: string): boolean {
  return words.some((word) => word.startsWith(token) || token.startsWith(word));
}
