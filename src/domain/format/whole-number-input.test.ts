import { expect, test } from 'vitest';
import {
  parseNonNegativeInteger,
  parseOptionalNonNegativeInteger,
  parseOptionalPositiveInteger,
  parsePositiveInteger,
  parseSignedInteger,
} from './whole-number-input';

const parsers = [
  parseNonNegativeInteger,
  parsePositiveInteger,
  parseOptionalNonNegativeInteger,
  parseOptionalPositiveInteger,
  parseSignedInteger,
];
const notDigits = 'Введите целое число цифрами.';
const tooLarge = 'Число слишком большое для безопасной обработки.';
const notPositive = 'Количество должно быть больше нуля.';

/** What the five parsers make of the text, in the order above. */
function readings(text: string): (number | string | null)[] {
  return parsers.map((parse) => {
    try {
      return parse(text);
    } catch (error) {
      return (error as Error).message;
    }
  });
}

const all = (reading: number | string) => parsers.map(() => reading);

test.each([
  ['\u00a0 42\t\n', all(42)],
  ['007', all(7)],
  [`${'0'.repeat(20)}1`, all(1)],
  ['9007199254740991', all(Number.MAX_SAFE_INTEGER)],
  ['9007199254740992', all(tooLarge)],
  ['9'.repeat(400), all(tooLarge)],
  ['1 000', all(notDigits)],
  ['1,000', all(notDigits)],
  ['+5', all(notDigits)],
  ['12.0', all(notDigits)],
  ['1e3', all(notDigits)],
  ['٣', all(notDigits)],
  ['', [notDigits, notDigits, null, null, notDigits]],
  [' ', [notDigits, notDigits, null, null, notDigits]],
  ['00', [0, notPositive, 0, notPositive, 0]],
  ['-5', [notDigits, notDigits, notDigits, notDigits, -5]],
  ['-0', [notDigits, notDigits, notDigits, notDigits, 0]],
  ['-9007199254740992', [notDigits, notDigits, notDigits, notDigits, tooLarge]],
])('%j', (text, expected) => {
  expect(readings(text)).toEqual(expected);
});
