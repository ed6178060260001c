import type { UiLocale } from '../text/translate';
import { TranslatedError } from '../text/validation-texts';
import { parseMoneyInput } from './money';
import { parseScaledDecimal, parseSignedScaledDecimal } from './scaled-decimals';
import { parseNonNegativeInteger, parsePositiveInteger, parseSignedInteger } from './whole-number-input';

interface NumberReader {
  parse: (text: string, locale: UiLocale) => number;
  /** The parsers word their refusals in Russian. */
  uzbekError: string;
}

const readers = {
  whole: { parse: parseNonNegativeInteger, uzbekError: 'Butun sonni raqamlar bilan kiriting.' },
  positiveWhole: { parse: parsePositiveInteger, uzbekError: 'Noldan katta butun son kiriting.' },
  decimal: {
    parse: (text) => parseScaledDecimal(text),
    uzbekError: 'Sonni 12 yoki 12.3456 koʻrinishida kiriting.',
  },
  positiveDecimal: {
    parse: (text) => parseScaledDecimal(text, { allowZero: false }),
    uzbekError: 'Noldan katta sonni 12 yoki 12.3456 koʻrinishida kiriting.',
  },
  signedWhole: { parse: parseDifference, uzbekError: 'Butun sonni -12 yoki +12 koʻrinishida kiriting.' },
  signedDecimal: {
    parse: parseSignedScaledDecimal,
    uzbekError: 'Sonni -12 yoki +12.3456 koʻrinishida kiriting.',
  },
  money: { parse: parseMoneyInput, uzbekError: '' },
} satisfies Record<string, NumberReader>;

/** What is added is written with a plus, which the parser does not know. */
function parseDifference(text: string): number {
  return parseSignedInteger(text.trim().replace(/^\+(?=[0-9])/, ''));
}

/** Decimals are read as scaled whole numbers, money also with its currency and groups of digits. */
export type NumberKind = keyof typeof readers;

export interface NumberReading {
  /** Null while nothing is typed as well. */
  value: number | null;
  error: string | null;
}

/** What stands in a number field: a value, a mistake, or nothing yet. */
export function readNumber(text: string, kind: NumberKind, locale: UiLocale = 'ru'): NumberReading {
  return text.trim() === '' ? { value: null, error: null } : read(text, kind, locale);
}

/** For a form that is sent: what can't be read is refused in the language of the user. */
export function requireNumber(text: string, kind: NumberKind, locale: UiLocale = 'ru'): number {
  const { value } = read(text, kind, locale);
  if (value === null) throw new TranslatedError((shownLocale) => read(text, kind, shownLocale).error ?? '');
  return value;
}

function read(text: string, kind: NumberKind, locale: UiLocale): NumberReading {
  const { parse, uzbekError }: NumberReader = readers[kind];
  try {
    return { value: parse(text, locale), error: null };
  } catch (error) {
    const ownWords = error instanceof Error ? error.message : '';
    return { value: null, error: (locale !== 'ru' && uzbekError) || ownWords };
  }
}
