import { readNumber } from '../../domain/format/typed-numbers';
import { int32Max } from '../../domain/records/fields';
import { type RefusalKey, refusal } from './refusal-texts';

export function assertPositiveInt32(value: number, refusalKey: RefusalKey): void {
  assertWholeNumber(value, 1, int32Max, refusalKey);
}

export function assertNonNegativeInt32(value: number, refusalKey: RefusalKey): void {
  assertWholeNumber(value, 0, int32Max, refusalKey);
}

export function assertPositiveCost(value: number, refusalKey: RefusalKey): void {
  assertWholeNumber(value, 1, Number.MAX_SAFE_INTEGER, refusalKey);
}

function assertWholeNumber(value: number, smallest: number, largest: number, refusalKey: RefusalKey): void {
  if (!Number.isSafeInteger(value) || value < smallest || value > largest) throw refusal(refusalKey);
}

/** For a figure that is still being typed: what can't be counted counts nothing. */
export function parseWholeOrZero(text: string): number {
  return readNumber(text, 'whole').value ?? 0;
}

/** For a total over such fields, also while it is out of any range. */
export function sumTypedPieces(texts: readonly string[]): number {
  const sum = texts.reduce((total, text) => total + parseWholeOrZero(text), 0);
  return Number.isSafeInteger(sum) ? sum : 0;
}
