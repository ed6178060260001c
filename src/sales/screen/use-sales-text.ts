import { useCallback } from 'react';
import { type SalesTextKey, translateSalesText } from '../../accounting/sales-texts';
import type { TranslationParameters } from '../../domain/text/translate';
import { useLocale } from '../../ui/LocaleProvider';

export type SalesText = (key: SalesTextKey, parameters?: TranslationParameters) => string;

export function useSalesText(): SalesText {
  const { locale } = useLocale();
  return useCallback((key, parameters) => translateSalesText(locale, key, parameters), [locale]);
}
