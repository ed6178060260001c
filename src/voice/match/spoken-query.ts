// A command as it is compared with the catalogue: its words, its colours, and what its numbers can mean.
import { normalizeSearchText } from '../../domain/records/names';
import type { SpokenProductCommand } from '../command/spoken-command';
import { colorWordsIn, matchTokens, normalizeSizeText } from './match-words';
import { optionMatchesSize } from './option-attributes';
import type { VoiceCatalogOption } from './voice-catalog';

/** From here on a number is a code by itself; shorter ones have to be announced: «код 12». */
const minCodeDigits = 3;

export interface SpokenQuery {
  command: SpokenProductCommand;
  text: string;
  tokens: readonly string[];
  /** For each word the colours that it names. */
  colorWords: readonly (readonly string[])[];
  /** The codes by which options are compared. */
  codes: readonly string[];
  /** Goods without one of these codes are not meant. */
  hasDefiniteCode: boolean;
  sizeLike: ReadonlySet<string>;
  /** The codes that a name in the catalogue begins with. */
  knownCodes: ReadonlySet<string>;
  /** One number may be both: «футболка 208» where there are shirts of size 208. */
  hasCodeLikeSize: boolean;
}

export function readSpokenQuery(
  command: SpokenProductCommand,
  options: readonly VoiceCatalogOption[],
): SpokenQuery {
  const text = normalizeSearchText(command.productQuery);
  const tokens = matchTokens(text);
  const marked = new Set(command.markedCodeCandidates);
  const numbers = command.codeCandidates.filter((code) => /^\d+$/.test(code));

  const spokenSize = normalizeSizeText(command.attributes.size ?? '');
  const namesGoods = tokens.some((token) => !isNumberOrRange(token));
  const isSizeLike = (number: string) =>
    number === spokenSize || (namesGoods && options.some((option) => optionMatchesSize(option, number)));
  const sizeLike = new Set(numbers.filter((number) => !marked.has(number) && isSizeLike(number)));

  const codes = numbers.filter((code) => marked.has(code) || code.length >= minCodeDigits);
  const definiteCodes = codes.filter((code) => !sizeLike.has(code));
  const known = codes.filter((code) => options.some((option) => startsModelCode(option, code)));
  return {
    command,
    text,
    tokens,
    colorWords: tokens.map(colorWordsIn),
    codes:
      definiteCodes.length > 0 ? definiteCodes : command.codeCandidates.filter((code) => !sizeLike.has(code)),
    hasDefiniteCode: definiteCodes.length > 0,
    sizeLike,
    knownCodes: new Set(known.filter((code) => !sizeLike.has(code))),
    hasCodeLikeSize: known.some((code) => sizeLike.has(code)),
  };
}

export function startsModelCode({ modelCodes }: VoiceCatalogOption, code: string): boolean {
  return modelCodes.some((modelCode) => modelCode.startsWith(code));
}

export function isNumberOrRange(token: string): boolean {
  return /^\d+(?:-\d+)?$/.test(token);
}
