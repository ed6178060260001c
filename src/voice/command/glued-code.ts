// «20855 штук»: the recogniser has written a code and its quantity as one number.
import { voiceInputConfig } from '../voice-settings';
import { goesWithSingular, type SpokenToken } from './spoken-tokens';
import { singularUnitWords, unitWords } from './spoken-words';

export interface CodeQuantitySplit {
  code: string;
  quantity: number;
  sourceToken: string;
}

/** How many digits at its end may be the quantity: a number said in full holds no second one. */
const longestQuantity = { word: 3, digits: 1, number: 0 };

export function isAcceptableQuantity(value: number): boolean {
  return Number.isInteger(value) && value >= 1 && value <= voiceInputConfig.parser.maxQuantity;
}

/** Every way to read the token as a code followed by a quantity. */
export function splitCodeAndQuantity(sourceToken: string): CodeQuantitySplit[] {
  if (!/^\d{3,}$/.test(sourceToken)) return [];
  return [1, 2, 3]
    .filter((digits) => sourceToken.length - digits >= 2)
    .map((digits) => ({
      code: sourceToken.slice(0, -digits),
      quantity: Number(sourceToken.slice(-digits)),
      sourceToken,
    }))
    .filter(({ quantity }) => isAcceptableQuantity(quantity));
}

/** The readings of the token at this position, if a unit word follows it. */
export function splitsBeforeUnitWord(tokens: readonly SpokenToken[], position: number): CodeQuantitySplit[] {
  const token = tokens[position];
  const unitWord = tokens[position + 1]?.text ?? '';
  if (token === undefined || !unitWords.has(unitWord) || isAcceptableQuantity(Number(token.text))) return [];
  return splitCodeAndQuantity(token.text).filter(
    ({ code, quantity }) =>
      token.text.length - code.length <= longestQuantity[token.madeOf] &&
      (!singularUnitWords.has(unitWord) || goesWithSingular(quantity)),
  );
}
