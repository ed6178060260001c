import { translatorOf } from '../../../domain/text/translate';
import { arrivalMessagesRu } from '../../arrival/arrival-texts.ru';
import { arrivalMessagesUzLatn } from '../../arrival/arrival-texts.uz';
import { purchaseLineMessagesRu } from '../../line-form/purchase-line-texts.ru';
import { purchaseLineMessagesUzLatn } from '../../line-form/purchase-line-texts.uz';
import { purchaseDetailMessagesRu } from './purchase-detail-texts.ru';
import { purchaseDetailMessagesUzLatn } from './purchase-detail-texts.uz';

const messagesRu = { ...purchaseDetailMessagesRu, ...arrivalMessagesRu, ...purchaseLineMessagesRu };

export type PurchaseDetailTextKey = keyof typeof messagesRu;

export const translatePurchaseDetailText = translatorOf({
  ru: messagesRu,
  'uz-Latn': { ...purchaseDetailMessagesUzLatn, ...arrivalMessagesUzLatn, ...purchaseLineMessagesUzLatn },
});
