import { translatorOf } from '../../../../domain/text/translate';
import { receiveMessagesRu } from './receive-texts.ru';
import { receiveMessagesUzLatn } from './receive-texts.uz';

export const translateReceiveText = translatorOf({ ru: receiveMessagesRu, 'uz-Latn': receiveMessagesUzLatn });
