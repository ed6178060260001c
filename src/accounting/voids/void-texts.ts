import {
  type TranslationParameters,
  translateWithFallback,
  type UiLocale,
} from '../../domain/text/translate';
import { voidMessagesRu } from './void-texts.ru';
import { voidMessagesUzLatn } from './void-texts.uz';

export type VoidTextKey = keyof typeof voidMessagesRu;

const dictionaries = { ru: voidMessagesRu, 'uz-Latn': voidMessagesUzLatn };

export function translateVoidText(
  locale: UiLocale,
  key: VoidTextKey,
  parameters?: TranslationParameters,
): string {
  return translateWithFallback(locale, key, dictionaries, voidMessagesRu, parameters);
}
