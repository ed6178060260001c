import { type TranslationParameters, translateWithFallback, type UiLocale } from '../domain/text/translate';
import { updateMessagesRu } from './update-texts.ru';
import { updateMessagesUzLatn } from './update-texts.uz';

export type UpdateTextKey = keyof typeof updateMessagesRu;

export const updateTextDictionaries = { ru: updateMessagesRu, 'uz-Latn': updateMessagesUzLatn };

export function translateUpdateText(
  locale: UiLocale,
  key: UpdateTextKey,
  parameters?: TranslationParameters,
): string {
  return translateWithFallback(locale, key, updateTextDictionaries, updateMessagesRu, parameters);
}
