import type { TranslationParameters } from '../domain/text/translate';
import { useLocale } from '../ui/LocaleProvider';
import { type ExpensesTextKey, translateExpensesText } from './expense-messages';

export function useExpensesText() {
  const { locale } = useLocale();
  return (key: ExpensesTextKey, parameters?: TranslationParameters) =>
    translateExpensesText(locale, key, parameters);
}
