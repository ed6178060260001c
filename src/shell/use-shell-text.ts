import { useCallback } from 'react';
import type { TranslationParameters } from '../domain/text/translate';
import { type AppShellTextKey, translateAppShellText } from '../sync/status/app-shell-texts';
import { useLocale } from '../ui/LocaleProvider';

export type ShellText = (key: AppShellTextKey, parameters?: TranslationParameters) => string;

/** The frame's own words in the language of the moment. */
export function useShellText(): ShellText {
  const { locale } = useLocale();
  return useCallback((key, parameters) => translateAppShellText(locale, key, parameters), [locale]);
}
