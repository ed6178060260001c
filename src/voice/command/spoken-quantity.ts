// How many were asked for, read from a phrase that may hold a code, a size and a quantity, all of them numbers.
import { isAcceptableQuantity, splitsBeforeUnitWord } from './glued-code';
import {
  goesWithSingular,
  isDigits,
  isNumberWord,
  readNumberRange,
  readSpokenNumber,
  type SpokenNumber,
  type SpokenToken,
} from './spoken-tokens';
import { packWords, quantityWords, singularUnitWords, sizeWords, unitWords } from './spoken-words';

export type QuantityUnit = 'pieces' | 'packs';
export type QuantitySource = 'explicit' | 'trailing' | 'leading' | 'rejected' | 'default';

export interface SpokenQuantity {
  quantity: number;
  quantityUnit: QuantityUnit;
  quantitySource: QuantitySource;
  /** A unit word asks for a number that was not heard: «2085, штук». */
  lacksNumber: boolean;
  /** The tokens from `start` up to `end` say how many, and nothing about the goods. */
  start: number;
  end: number;
}

/** «Пачку» is one, too. */
export function saysHowMany({
  quantitySource,
  quantityUnit,
}: Pick<SpokenQuantity, 'quantitySource' | 'quantityUnit'>): boolean {
  return quantitySource !== 'default' || quantityUnit === 'packs';
}

interface QuantityReading {
  value: number;
  source: 'explicit' | 'trailing' | 'leading';
  start: number;
  end: number;
  unitWord?: string | undefined;
}

type Accepts = (number: SpokenNumber, position: number) => boolean;

/** The reserved positions hold sizes and codes that were announced as such. */
export function readSpokenQuantity(
  tokens: readonly SpokenToken[],
  reserved: ReadonlySet<number>,
): SpokenQuantity {
  const accepted = findReading(tokens, reserved, {
    besideUnitWord: (number, position) => isQuantity(number) && !isBesideSingular(tokens, position, number),
    elsewhere: isQuantity,
  });
  const reading =
    accepted ??
    findReading(tokens, reserved, {
      besideUnitWord: (number, position) =>
        isRefused(number) &&
        !isBesideSingular(tokens, position, number) &&
        !isCodeBesideUnitWord(tokens, position),
      elsewhere: (number, position) => isRefused(number) && !isCode(tokens[position], number),
    });
  const hasPackWord = tokens.some(({ text }) => packWords.has(text));
  // «Пачку джинсов 32» is one pack: a number without a unit of its own is then something else.
  const saysOne = hasPackWord || tokens.some(({ text }) => singularUnitWords.has(text));
  if (reading === null || (saysOne && reading.unitWord === undefined)) {
    return {
      quantity: 1,
      quantityUnit: hasPackWord ? 'packs' : 'pieces',
      quantitySource: 'default',
      lacksNumber: tokens.some(({ text }) => unitWords.has(text) && !singularUnitWords.has(text)),
      start: 0,
      end: 0,
    };
  }
  const { value, source, start, end, unitWord } = reading;
  // «Пачку и две штуки», «две пачки чёрных, три пачки белых»: one line can't hold both.
  const saysMore =
    unitWord !== undefined && tokens.some(({ text }, at) => (at < start || at >= end) && unitWords.has(text));
  const isAccepted = accepted !== null && !saysMore;
  return {
    quantity: isAccepted ? value : 1,
    quantityUnit: packWords.has(unitWord ?? '') ? 'packs' : 'pieces',
    quantitySource: isAccepted ? source : 'rejected',
    lacksNumber: false,
    start,
    end,
  };
}

function findReading(
  tokens: readonly SpokenToken[],
  reserved: ReadonlySet<number>,
  accepts: { besideUnitWord: Accepts; elsewhere: Accepts },
): QuantityReading | null {
  const readings = [
    readBesideUnitWord(tokens, accepts.besideUnitWord),
    readAtEnd(tokens, accepts.elsewhere),
    readAtStart(tokens, accepts.elsewhere),
  ];
  const isFree = ({ start, end }: QuantityReading) =>
    ![...reserved].some((position) => position >= start && position < end);
  return readings.find((reading) => reading !== null && isFree(reading)) ?? null;
}

/** «5 штук», or else «количество 5». */
function readBesideUnitWord(tokens: readonly SpokenToken[], accepts: Accepts): QuantityReading | null {
  for (const start of numberStarts(tokens)) {
    const number = readSpokenNumber(tokens, start) ?? readNumberRange(tokens, start);
    const unitWord = number && tokens[start + number.length]?.text;
    if (number && unitWord && unitWords.has(unitWord) && accepts(number, start)) {
      return { value: number.value, source: 'explicit', start, end: start + number.length + 1, unitWord };
    }
  }
  for (const [start, { text }] of tokens.entries()) {
    const number = quantityWords.has(text) ? readSpokenNumber(tokens, start + 1) : null;
    if (number && accepts(number, start + 1)) {
      return { value: number.value, source: 'explicit', start, end: start + 1 + number.length };
    }
  }
  return null;
}

/** «Футболка чёрная пять», «2085 120». */
function readAtEnd(tokens: readonly SpokenToken[], accepts: Accepts): QuantityReading | null {
  for (const start of numberStarts(tokens)) {
    const number = readSpokenNumber(tokens, start);
    if (!number || start + number.length !== tokens.length || !accepts(number, start)) continue;
    const followsCode = codeLike.test(tokens[start - 1]?.text ?? '');
    if (!followsCode && (isLongNumber(tokens[start]) || !tokens.slice(0, start).some(isPlainWord)))
      return null;
    const read = { value: number.value, source: 'trailing', end: tokens.length } as const;
    // «Пачек пять», but «пачку 46» is one of size 46.
    const unitWord = tokens[start - 1]?.text ?? '';
    const hasUnit = unitWords.has(unitWord) && !singularUnitWords.has(unitWord);
    return hasUnit ? { ...read, start: start - 1, unitWord } : { ...read, start };
  }
  return null;
}

/** «Пять футболок». */
function readAtStart(tokens: readonly SpokenToken[], accepts: Accepts): QuantityReading | null {
  const number = readSpokenNumber(tokens, 0);
  if (!number || !accepts(number, 0)) return null;
  if (isLongNumber(tokens[0]) || !tokens.slice(number.length).some(isPlainWord)) return null;
  return { value: number.value, source: 'leading', start: 0, end: number.length };
}

/** No number begins in the middle of another one. */
function numberStarts(tokens: readonly SpokenToken[]): number[] {
  return [...tokens.keys()].filter((position) => {
    const [token, before] = [tokens[position], tokens[position - 1]];
    return !(token && before && isNumberWord(token) && isNumberWord(before));
  });
}

const codeLike = /^\d{2,}[a-zа-яё-]*$/;
const isLongNumber = (token: SpokenToken | undefined) => /^\d{3,}$/.test(token?.text ?? '');
const isPlainWord = (token: SpokenToken) => !isNumberWord(token) && !isDigits(token.text);

function isQuantity({ value, isOne }: SpokenNumber): boolean {
  return isOne && isAcceptableQuantity(value);
}

/** It was meant as a quantity, but can't be taken for one. */
function isRefused(number: SpokenNumber): boolean {
  return number.value > 0 && !isQuantity(number);
}

/** Away from a unit word, digits above the limit are a code. */
function isCode(token: SpokenToken | undefined, { value }: SpokenNumber): boolean {
  return isDigits(token?.text ?? '') && !isAcceptableQuantity(value);
}

/** «2085 штуку» is one piece of 2085, «50 штуку» one piece of size 50. */
function isBesideSingular(tokens: readonly SpokenToken[], position: number, number: SpokenNumber): boolean {
  const unitWord = tokens[position + number.length]?.text ?? '';
  if (!singularUnitWords.has(unitWord) || !Number.isInteger(number.value)) return false;
  return isLongNumber(tokens[position]) || !goesWithSingular(number.value);
}

/** The code alone, or with the quantity stuck to it. */
function isCodeBesideUnitWord(tokens: readonly SpokenToken[], position: number): boolean {
  const hasCodeBefore = tokens
    .slice(0, position)
    .some(({ text }, earlier) => codeLike.test(text) && !sizeWords.has(tokens[earlier - 1]?.text ?? ''));
  const isLongEnough = (tokens[position]?.text.length ?? 0) > 3;
  return isLongEnough && !hasCodeBefore && splitsBeforeUnitWord(tokens, position).length > 0;
}
