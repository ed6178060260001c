import { useCallback } from 'react';
import type { TranslationParameters, Translator } from '../domain/text/translate';
import { useLocale } from './LocaleProvider';

export type Text<Key extends string> = (key: Key, parameters?: TranslationParameters) => string;

/** An area's texts in the language of the moment: `const t = useText(translateSalesText)`. */
export function useText<Key extends string>(translate: Translator<Key>): Text<Key> {
  const { locale } = useLocale();
  return useCallback((key, parameters) => translate(locale, key, parameters), [locale, translate]);
}
