import { translatorOf } from '../domain/text/translate';
import { updateMessagesRu } from './update-texts.ru';
import { updateMessagesUzLatn } from './update-texts.uz';

export type UpdateTextKey = keyof typeof updateMessagesRu;

export const updateTextDictionaries = { ru: updateMessagesRu, 'uz-Latn': updateMessagesUzLatn };

export const translateUpdateText = translatorOf(updateTextDictionaries);
