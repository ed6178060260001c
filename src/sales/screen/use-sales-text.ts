import { useCallback } from 'react';
import type { TranslationParameters } from '../../domain/text/translate';
import { useLocale } from '../../ui/LocaleProvider';
import { type SalesTextKey, translateSalesText } from '../texts/sales-texts';

export type SalesText = (key: SalesTextKey, parameters?: TranslationParameters) => string;

export function useSalesText(): SalesText {
  const { locale } = useLocale();
  return useCallback((key, parameters) => translateSalesText(locale, key, parameters), [locale]);
}
