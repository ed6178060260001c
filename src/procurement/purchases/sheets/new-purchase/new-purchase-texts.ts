import { translatorOf } from '../../../../domain/text/translate';
import { newPurchaseMessagesRu } from './new-purchase-texts.ru';
import { newPurchaseMessagesUzLatn } from './new-purchase-texts.uz';

export const translateNewPurchaseText = translatorOf({
  ru: newPurchaseMessagesRu,
  'uz-Latn': newPurchaseMessagesUzLatn,
});
