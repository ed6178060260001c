import { translatorOf } from '../../domain/text/translate';
import { saleRecordMessagesRu } from './sale-record-texts.ru';
import { saleRecordMessagesUzLatn } from './sale-record-texts.uz';

/** How a recorded sale or return is told: its kind, payment, state, author and receipt. */
export const translateSaleRecordText = translatorOf({
  ru: saleRecordMessagesRu,
  'uz-Latn': saleRecordMessagesUzLatn,
});
