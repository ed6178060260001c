import { shellTextsRu } from './shell-texts.ru';
import { shellTextsUz } from './shell-texts.uz';
import { type TranslationParameters, translateWithFallback, type UiLocale } from './translate';

export type ShellTextKey = keyof typeof shellTextsRu;

const dictionaries = { ru: shellTextsRu, 'uz-Latn': shellTextsUz };

export function translateShellText(
  locale: UiLocale,
  key: ShellTextKey,
  parameters?: TranslationParameters,
): string {
  return translateWithFallback(locale, key, dictionaries, shellTextsRu, parameters);
}
