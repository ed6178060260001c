// What to do with a phrase: add the goods, ask which of them were meant, or say that nothing fits. Nothing is added
// unless one option clearly wins and every word that was said is accounted for.
import { compareLocalizedLabels } from '../../domain/format/collation';
import type { SpokenProductCommand } from '../command/spoken-command';
import { saysHowMany } from '../command/spoken-quantity';
import {
  maxVoiceCandidates,
  voiceAutoAddLead,
  voiceAutoAddThreshold,
  voiceSelectionThreshold,
} from '../voice-settings';
import { colorWordsIn } from './match-words';
import { areSameColors, namedColors, optionMatchesSize } from './option-attributes';
import { scoreVoiceOption, sharesWord, type VoiceOptionMatch } from './option-score';
import { readSpokenQuery, type SpokenQuery, startsModelCode } from './spoken-query';
import type { VoiceCatalogOption } from './voice-catalog';

const voiceKeepThreshold = 0.18;

export interface VoiceDecision {
  kind: 'auto-add' | 'needs-selection' | 'not-found';
  /** What was asked for is there, but out of stock. */
  blockedUnavailable: boolean;
  transcript: string;
  command: SpokenProductCommand;
  quantity: number;
  topMatch: VoiceOptionMatch | null;
  /** What is offered to choose from. */
  matches: readonly VoiceOptionMatch[];
}

export function decideVoiceMatch(
  options: readonly VoiceCatalogOption[],
  command: SpokenProductCommand,
  transcript: string,
): VoiceDecision {
  const decide = (
    kind: VoiceDecision['kind'],
    topMatch: VoiceOptionMatch | null = null,
    matches: readonly VoiceOptionMatch[] = [],
    blockedUnavailable = false,
  ): VoiceDecision => ({
    kind,
    blockedUnavailable,
    transcript,
    command,
    quantity: command.quantity,
    topMatch,
    matches,
  });

  if (command.productQuery === '' || command.quantitySource === 'rejected') return decide('not-found');
  const query = readSpokenQuery(command, options);
  const found = options
    .map((option) => scoreVoiceOption(option, query))
    .filter(({ confidence }) => confidence >= voiceKeepThreshold)
    .sort(compareMatches);
  const [top] = found;
  if (top === undefined) return decide('not-found');

  const available = found.filter(({ option }) => option.isAvailable);
  const likely = available.filter(({ confidence }) => confidence >= voiceSelectionThreshold);
  const offered = (likely.length > 0 ? likely : available).slice(0, maxVoiceCandidates);
  if (isMissedByAvailable(top, available, query)) return decide('not-found', top, offered, true);

  const [best, second] = available;
  // What was called by its code is there, only sold out: saying it again would not help.
  if (best === undefined) return decide('not-found', top, [], top.reason === 'exact-code');
  const leads = second === undefined || best.score - second.score >= voiceAutoAddLead;
  if (leads && isCertain(best, query)) return decide('auto-add', best, offered);
  const isLikely = best.confidence >= voiceSelectionThreshold;
  return decide(isLikely ? 'needs-selection' : 'not-found', best, offered);
}

function compareMatches(left: VoiceOptionMatch, right: VoiceOptionMatch): number {
  return (
    right.score - left.score ||
    compareLocalizedLabels({
      left: left.option.productLabel,
      right: right.option.productLabel,
      leftStableKey: '',
      rightStableKey: '',
      locale: 'ru',
    })
  );
}

/** The best match is out of stock, and nothing that is in stock is what was asked for. */
function isMissedByAvailable(
  top: VoiceOptionMatch,
  available: readonly VoiceOptionMatch[],
  query: SpokenQuery,
): boolean {
  if (top.option.isAvailable || top.confidence < voiceSelectionThreshold) return false;
  const { size, color } = query.command.attributes;
  // Every match has the colour and the size that were said.
  if ((color !== undefined || size !== undefined) && available.length === 0) return true;

  const words = plainWords(query);
  const { colorWords } = top.option;
  if (
    areSameColors(namedColors(words.map(colorWordsIn), top.option), colorWords) &&
    !available.some(({ option }) => areSameColors(option.colorWords, colorWords))
  ) {
    return true;
  }
  const bestTokens = available[0]?.matchedTokens ?? [];
  return words.some((word) => top.matchedTokens.includes(word) && !bestTokens.includes(word));
}

function isCertain(best: VoiceOptionMatch, query: SpokenQuery): boolean {
  const { command, hasCodeLikeSize } = query;
  const words = plainWords(query);
  const named = namedColors(words.map(colorWordsIn), best.option);
  return (
    best.confidence >= voiceAutoAddThreshold &&
    // Another number is another model, however alike they begin.
    best.reason !== 'code-prefix' &&
    namesNothingElse(best, query) &&
    words.every((word) => isAccountedFor(word, best, command)) &&
    (named.length === 0 || areSameColors(named, best.option.colorWords)) &&
    (command.attributes.size !== undefined || !hasCodeLikeSize) &&
    namesProduct(best, query) &&
    !isQuantityDoubtful(best.option, command)
  );
}

/** «2512 пачку, 1085 пачку» are two goods: adding one of them would lose the other. */
function namesNothingElse({ option }: VoiceOptionMatch, { tokens, knownCodes }: SpokenQuery): boolean {
  return tokens.every((token) => !knownCodes.has(token) || startsModelCode(option, token));
}

/** All that was said of the goods but their code. */
function plainWords({ tokens, knownCodes }: SpokenQuery): string[] {
  return tokens.filter((token) => !knownCodes.has(token));
}

function isAccountedFor(
  word: string,
  { option, matchedTokens }: VoiceOptionMatch,
  command: SpokenProductCommand,
): boolean {
  if (word === command.attributes.size || matchedColors(word, option)) return true;
  if (!/\d/.test(word)) return matchedTokens.includes(word);
  // «2085а» is not «2085», and «50» is a size only where something else says how many.
  return option.productTokens.includes(word) || (saysHowMany(command) && optionMatchesSize(option, word));
}

/** A colour or a size alone names no goods. */
function namesProduct({ option, matchedCodes }: VoiceOptionMatch, { tokens }: SpokenQuery): boolean {
  return (
    matchedCodes.length > 0 ||
    tokens.some(
      (token) =>
        sharesWord(option.productIdentityTokens, token) &&
        !matchedColors(token, option) &&
        !optionMatchesSize(option, token),
    )
  );
}

function matchedColors(word: string, option: VoiceCatalogOption): boolean {
  return namedColors([colorWordsIn(word)], option).length > 0;
}

/** «2085 чёрная 46» may be a size, and in «2085 штук» a number was lost. */
export function isQuantityDoubtful(option: VoiceCatalogOption, command: SpokenProductCommand): boolean {
  const { quantity, quantitySource, lacksNumber } = command;
  const hasUnit = quantitySource === 'explicit';
  return lacksNumber || (quantity > 1 && !hasUnit && optionMatchesSize(option, String(quantity)));
}
