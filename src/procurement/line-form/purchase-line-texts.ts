import { translatorOf } from '../../domain/text/translate';
import { purchaseLineMessagesRu } from './purchase-line-texts.ru';
import { purchaseLineMessagesUzLatn } from './purchase-line-texts.uz';

export const translatePurchaseLineText = translatorOf({
  ru: purchaseLineMessagesRu,
  'uz-Latn': purchaseLineMessagesUzLatn,
});
