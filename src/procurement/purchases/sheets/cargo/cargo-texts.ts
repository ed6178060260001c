import { translatorOf } from '../../../../domain/text/translate';
import { cargoMessagesRu } from './cargo-texts.ru';
import { cargoMessagesUzLatn } from './cargo-texts.uz';

export const translateCargoText = translatorOf({ ru: cargoMessagesRu, 'uz-Latn': cargoMessagesUzLatn });
