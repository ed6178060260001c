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

export const translateSalesText = translatorOf(
  { ru: saleScreenMessagesRu, 'uz-Latn': saleScreenMessagesUzLatn },
  { ru: checkoutMessagesRu, 'uz-Latn': checkoutMessagesUzLatn },
  { ru: variantPickerMessagesRu, 'uz-Latn': variantPickerMessagesUzLatn },
  { ru: saleRecordMessagesRu, 'uz-Latn': saleRecordMessagesUzLatn },
  { ru: voidMessagesRu, 'uz-Latn': voidMessagesUzLatn },
);

export type SalesTextKey = Parameters<typeof translateSalesText>[1];
export type SalesText = Text<SalesTextKey>;
