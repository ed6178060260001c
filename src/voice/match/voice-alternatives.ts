// One phrase comes as several texts, and one text can be read in several ways: which of them counts.
import { joinCodeParts } from '../command/code-parts';
import { parseSpokenProductCommand, type SpokenProductCommand } from '../command/spoken-command';
import { goesWithSingular } from '../command/spoken-tokens';
import { matchTokens } from './match-words';
import type { VoiceOptionMatch } from './option-score';
import { readSpokenQuery } from './spoken-query';
import type { VoiceCatalogOption } from './voice-catalog';
import { decideVoiceMatch, type VoiceDecision } from './voice-decision';

/**
 * The first text that finds anything counts. The recogniser's further guesses may settle the question that it asks, but
 * never put other goods or another quantity in its place.
 */
export function decideVoiceAlternatives(
  texts: readonly string[],
  options: readonly VoiceCatalogOption[],
): VoiceDecision {
  const [first = '', ...others] = new Set(texts.map((text) => text.trim()).filter((text) => text !== ''));
  const decision = decideVoiceTranscript(first, options);
  const { kind, blockedUnavailable, command } = decision;
  if (kind === 'auto-add' || blockedUnavailable || command.quantitySource === 'rejected') return decision;
  if (kind === 'needs-selection') {
    const settled = others
      .map((text) => decideVoiceTranscript(text, options))
      .find((other) => settlesQuestion(other, decision));
    return settled ?? decision;
  }
  const { hasDefiniteCode } = readSpokenQuery(command, options);
  if (hasDefiniteCode || others.length === 0) return decision;
  const next = decideVoiceAlternatives(others, options);
  if (decision.topMatch && !holdsEveryWord(next, decision)) return decision;
  return next.kind !== 'not-found' || next.blockedUnavailable ? next : decision;
}

function settlesQuestion(answer: VoiceDecision, question: VoiceDecision): boolean {
  return (
    answer.kind === 'auto-add' &&
    holdsEveryWord(answer, question) &&
    question.matches.some((match) => addsSame(answer, question, match))
  );
}

/** A guess that lacks a word of the first one has only lost it: «не надо 3012» is no order for 3012. */
function holdsEveryWord({ command }: VoiceDecision, first: VoiceDecision): boolean {
  const words = new Set(matchTokens(command.productQuery));
  return matchTokens(first.command.productQuery).every((word) => words.has(word));
}

/** The same goods as the match of the other decision, and as many of them. */
function addsSame(answer: VoiceDecision, other: VoiceDecision, match: VoiceOptionMatch | null): boolean {
  return (
    answer.topMatch?.option.variantId === match?.option.variantId &&
    answer.topMatch?.option.colorNote === match?.option.colorNote &&
    answer.quantity === other.quantity &&
    answer.command.quantityUnit === other.command.quantityUnit
  );
}

export function decideVoiceTranscript(text: string, options: readonly VoiceCatalogOption[]): VoiceDecision {
  const command = parseSpokenProductCommand(text);
  const asSaid = decideReadings(command, options, text);
  const asCalled = decideAsCode(text, options) ?? decideAsName(command, options, text);
  if (asCalled === null) return asSaid;
  // «Джинсы 30 12»: one pair of the model 3012, or twelve of size 30? «Джинсы 7»: one of that name, or seven?
  const areBothCertain = asCalled.kind === 'auto-add' && asSaid.kind === 'auto-add';
  return areBothCertain && !addsSame(asCalled, asSaid, asSaid.topMatch)
    ? { ...asCalled, kind: 'needs-selection' }
    : asCalled;
}

function decideAsCode(text: string, options: readonly VoiceCatalogOption[]): VoiceDecision | null {
  const joined = joinCodeParts(text, (digits) => isModelCode(digits, options));
  if (joined === null) return null;
  const decision = decideReadings(parseSpokenProductCommand(joined), options, text);
  return decision.kind === 'not-found' && !decision.blockedUnavailable ? null : decision;
}

/** «Барби 15» is one of that name, not fifteen of whatever is called so. */
function decideAsName(
  command: SpokenProductCommand,
  options: readonly VoiceCatalogOption[],
  text: string,
): VoiceDecision | null {
  const { quantity, quantitySource, productQuery, codeCandidates } = command;
  const number = String(quantity);
  // «21 пачку» may be a pack of the 21st.
  const isQuantity = quantitySource === 'explicit' && !goesWithSingular(quantity);
  if (quantity === 1 || isQuantity || !isModelCode(number, options)) return null;
  const words = matchTokens(productQuery);
  // Where plain «Барби» is sold too, it may be fifteen of that.
  const isWholeName = options.some(({ productIdentityTokens }) =>
    productIdentityTokens.every((word) => words.includes(word)),
  );
  if (isWholeName) return null;
  const name = quantitySource === 'leading' ? [number, productQuery] : [productQuery, number];
  const asName: SpokenProductCommand = {
    ...command,
    productQuery: name.join(' '),
    quantity: 1,
    quantitySource: 'default',
    codeCandidates: unique([...codeCandidates, number]),
  };
  const decision = decideReadings(asName, options, text);
  return decision.kind === 'auto-add' ? decision : null;
}

function decideReadings(
  spoken: SpokenProductCommand,
  options: readonly VoiceCatalogOption[],
  text: string,
): VoiceDecision {
  const [first, ...splits] = voiceCommandInterpretations(spoken, options);
  const asSaid = decideVoiceMatch(options, first, text);
  if (asSaid.blockedUnavailable) return asSaid;
  // The smallest quantity comes first: «20855 пачек» that asks for the colour of 2085 is not 55 packs of 208.
  const asSplit = splits
    .map((command) => decideVoiceMatch(options, command, text))
    .find(({ kind, blockedUnavailable }) => kind !== 'not-found' || blockedUnavailable);
  const isBetter =
    asSplit &&
    (asSplit.blockedUnavailable || voiceDecisionPreference(asSplit) > voiceDecisionPreference(asSaid));
  return isBetter ? asSplit : asSaid;
}

const kindPreference = { 'auto-add': 2, 'needs-selection': 1, 'not-found': 0 };

export function voiceDecisionPreference({ kind, topMatch, command }: VoiceDecision): number {
  const bonus = command.quantitySource === 'explicit' ? 0.15 : 0;
  return kindPreference[kind] + (topMatch?.confidence ?? 0) + bonus;
}

/** The command as it was said, then with its number split into a code of the catalogue and a quantity. */
export function voiceCommandInterpretations(
  command: SpokenProductCommand,
  options: readonly VoiceCatalogOption[],
): [SpokenProductCommand, ...SpokenProductCommand[]] {
  // A number that is itself a code holds no other one.
  const splits = command.ambiguousCodeQuantityCandidates.filter(
    ({ sourceToken }) => !isModelCode(sourceToken, options),
  );
  const codeCandidates = unique([
    ...command.markedCodeCandidates,
    ...command.detectedCodes,
    ...splits.map(({ code }) => code),
  ]);
  const asSaid = { ...command, ambiguousCodeQuantityCandidates: splits, codeCandidates };
  const asSplit = splits
    .filter(({ code }) => isModelCode(code, options))
    .map(({ code, quantity, sourceToken }): SpokenProductCommand => {
      const besidesSource = (texts: readonly string[]) => texts.filter((text) => text !== sourceToken);
      const productQuery = [code, ...besidesSource(matchTokens(command.productQuery))].join(' ');
      const detectedCodes = unique([code, ...besidesSource(command.detectedCodes)]);
      return {
        ...asSaid,
        productQuery,
        productCandidates: unique([productQuery, ...detectedCodes]),
        quantity,
        quantitySource: 'explicit',
        lacksNumber: false,
        detectedCodes,
        codeCandidates: unique([...command.markedCodeCandidates, ...detectedCodes]),
      };
    });
  return [asSaid, ...asSplit];
}

function isModelCode(digits: string, options: readonly VoiceCatalogOption[]): boolean {
  return options.some(({ modelCodes }) => modelCodes.includes(digits));
}

const unique = (texts: readonly string[]) => [...new Set(texts)];
