import {
  extractSchemaIssues,
  isOperatorSchemaIssue,
  isSchemaValidationError,
  type OperatorIssueCode,
  type SchemaIssue,
} from './schema-issues';
import { type DictionaryFamily, translatorOf, type UiLocale } from './translate';
import { validationMessagesRu } from './validation-texts.ru';
import { validationMessagesUzLatn } from './validation-texts.uz';

export type ValidationMessageKey = OperatorIssueCode | 'tooManyRows' | 'generic';

const dictionaries: DictionaryFamily<ValidationMessageKey> = {
  ru: validationMessagesRu,
  'uz-Latn': validationMessagesUzLatn,
};

export const translateValidationMessage = translatorOf(dictionaries);

export function operatorIssueMessage(
  locale: UiLocale,
  { code, parameters }: Pick<SchemaIssue, 'code' | 'parameters'>,
): string | null {
  return isOperatorSchemaIssue(code) ? translateValidationMessage(locale, code, parameters) : null;
}

/** What the user fills row by row. How long the other lists get he can't tell: they follow from what he does. */
const typedLists: readonly unknown[] = ['lines', 'items'];

/** What the user reads about a record that its schema refused; null for any other failure. */
export function validationErrorText(error: unknown, locale: UiLocale): string | null {
  if (!isSchemaValidationError(error)) return null;
  for (const issue of error.issues) {
    if (issue.code !== 'too_big' || !typedLists.includes(issue.path.at(-1))) continue;
    return translateValidationMessage(locale, 'tooManyRows', { limit: String(issue.maximum) });
  }
  const mistake = extractSchemaIssues(error).find((issue) => isOperatorSchemaIssue(issue.code));
  return (mistake && operatorIssueMessage(locale, mistake)) ?? translateValidationMessage(locale, 'generic');
}

/** A refusal that the user only gets past when he knows the reason: it has its words in both languages. */
export class TranslatedError extends Error {
  readonly wordsIn: (locale: UiLocale) => string;

  constructor(wordsIn: (locale: UiLocale) => string) {
    super(wordsIn('ru'));
    this.wordsIn = wordsIn;
  }
}

/** The domain refuses in Russian; what the browser or the database says is for nobody at the till. */
const wordsForPeople = /[а-яё]/i;

/** What the user is told of any failure. Where it has no words in his language, the screen's own stand in for them. */
export function localizedValidationMessage(error: unknown, locale: UiLocale, fallback: string): string {
  if (error instanceof TranslatedError) return error.wordsIn(locale);
  const ownMessage = locale === 'ru' && error instanceof Error ? error.message : '';
  return validationErrorText(error, locale) ?? (wordsForPeople.test(ownMessage) ? ownMessage : fallback);
}
