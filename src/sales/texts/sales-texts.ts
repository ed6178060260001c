import { voidMessagesRu } from '../../accounting/voids/void-texts.ru';
import { voidMessagesUzLatn } from '../../accounting/voids/void-texts.uz';
import {
  type TranslationParameters,
  translateWithFallback,
  type UiLocale,
} from '../../domain/text/translate';
import { checkoutMessagesRu } from './checkout-texts.ru';
import { checkoutMessagesUzLatn } from './checkout-texts.uz';
import { saleScreenMessagesRu } from './sale-screen-texts.ru';
import { saleScreenMessagesUzLatn } from './sale-screen-texts.uz';

export const salesMessagesRu = { ...saleScreenMessagesRu, ...checkoutMessagesRu, ...voidMessagesRu };

export type SalesTextKey = keyof typeof salesMessagesRu;

export const salesMessagesUzLatn: Record<SalesTextKey, string> = {
  ...saleScreenMessagesUzLatn,
  ...checkoutMessagesUzLatn,
  ...voidMessagesUzLatn,
};

export const salesMessages = { ru: salesMessagesRu, 'uz-Latn': salesMessagesUzLatn };

export function translateSalesText(
  locale: UiLocale,
  key: SalesTextKey,
  parameters?: TranslationParameters,
): string {
  return translateWithFallback(locale, key, salesMessages, salesMessagesRu, parameters);
}
