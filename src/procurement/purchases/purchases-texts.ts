import { translatorOf } from '../../domain/text/translate';
import { purchasesMessagesRu } from './purchases-texts.ru';
import { purchasesMessagesUzLatn } from './purchases-texts.uz';

export const translatePurchasesText = translatorOf({
  ru: purchasesMessagesRu,
  'uz-Latn': purchasesMessagesUzLatn,
});
