import { saleRecordMessagesRu } from '../../accounting/ledger/sale-record-texts.ru';
import { saleRecordMessagesUzLatn } from '../../accounting/ledger/sale-record-texts.uz';
import { voidMessagesRu } from '../../accounting/voids/void-texts.ru';
import { voidMessagesUzLatn } from '../../accounting/voids/void-texts.uz';
import { variantPickerMessagesRu } from '../../catalog/variant-picker-texts.ru';
import { variantPickerMessagesUzLatn } from '../../catalog/variant-picker-texts.uz';
import { translatorOf } from '../../domain/text/translate';
import type { Text } from '../../ui/use-text';
import { checkoutMessagesRu } from './checkout-texts.ru';
import { checkoutMessagesUzLatn } from './checkout-texts.uz';
import { saleScreenMessagesRu } from './sale-screen-texts.ru';
import { saleScreenMessagesUzLatn } from './sale-screen-texts.uz';

const salesMessagesRu = {
  ...saleScreenMessagesRu,
  ...checkoutMessagesRu,
  ...variantPickerMessagesRu,
  ...saleRecordMessagesRu,
  ...voidMessagesRu,
};

export type SalesTextKey = keyof typeof salesMessagesRu;
export type SalesText = Text<SalesTextKey>;

const salesMessagesUzLatn: Record<SalesTextKey, string> = {
  ...saleScreenMessagesUzLatn,
  ...checkoutMessagesUzLatn,
  ...variantPickerMessagesUzLatn,
  ...saleRecordMessagesUzLatn,
  ...voidMessagesUzLatn,
};

export const salesMessages = { ru: salesMessagesRu, 'uz-Latn': salesMessagesUzLatn };

export const translateSalesText = translatorOf<SalesTextKey>(salesMessages);
