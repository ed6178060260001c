/*
 * Prints a money amount in the current locale, or a dash for null; 0 is a known price and is
 * formatted as one.
 */
import { formatMoneyAmount } from '../../../domain/format/money';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money, type MoneyProps } from '../../../ui/Money';

/** A price that may not be known. */
export function Price({ amount, ...money }: Omit<MoneyProps, 'children'> & { amount: number | null }) {
  const { locale } = useLocale();
  return <Money {...money}>{amount === null ? '—' : formatMoneyAmount(amount, locale)}</Money>;
}
