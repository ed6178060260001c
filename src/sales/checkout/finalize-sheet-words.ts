// The words of the checkout, with its amounts in the money of the draft.

import type { MoneyConfig } from '../../domain/format/money';
import { currencyLabelOf, formatMoneyAmount, keepDigitGroupsTogether } from '../../domain/format/money';
import type { TranslationParameters, UiLocale } from '../../domain/text/translate';
import { type SalesTextKey, translateSalesText } from '../texts/sales-texts';

export interface CheckoutWords {
  locale: UiLocale;
  /** Stands beside amount fields. */
  currency: string;
  money: (amount: number) => string;
  t: (key: SalesTextKey, parameters?: TranslationParameters) => string;
  /** A text with {amount}. */
  withAmount: (key: SalesTextKey, amount: number) => string;
  /** A text with {currency}. */
  withCurrency: (key: SalesTextKey) => string;
}

export function checkoutWords(locale: UiLocale, moneyConfig: MoneyConfig): CheckoutWords {
  const currency = currencyLabelOf(moneyConfig, locale);
  const money = (amount: number) => formatMoneyAmount(amount, locale, moneyConfig);
  const t: CheckoutWords['t'] = (key, parameters) => translateSalesText(locale, key, parameters);
  return {
    locale,
    currency,
    money,
    t,
    withAmount: (key, amount) => t(key, { amount: keepDigitGroupsTogether(money(amount)) }),
    withCurrency: (key) => t(key, { currency }),
  };
}
