import { translatorOf } from '../../../domain/text/translate';
import { sheetsMessagesRu } from './sheets-texts.ru';
import { sheetsMessagesUzLatn } from './sheets-texts.uz';

export const translateSheetsText = translatorOf({ ru: sheetsMessagesRu, 'uz-Latn': sheetsMessagesUzLatn });
