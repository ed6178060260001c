// The sample texts of the widget page stand beside each other instead of in a dictionary.
import { useLocale } from '../LocaleProvider';

export function useWords(): (russian: string, uzbek: string) => string {
  const { locale } = useLocale();
  return (russian, uzbek) => (locale === 'ru' ? russian : uzbek);
}
