import { translatorOf } from '../../domain/text/translate';
import { arrivalMessagesRu } from './arrival-texts.ru';
import { arrivalMessagesUzLatn } from './arrival-texts.uz';

export const translateArrivalText = translatorOf({ ru: arrivalMessagesRu, 'uz-Latn': arrivalMessagesUzLatn });
