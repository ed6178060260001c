import { translatorOf } from '../../domain/text/translate';
import { storageTextsRu } from './storage-texts.ru';
import { storageTextsUz } from './storage-texts.uz';

export const translateStorageText = translatorOf({ ru: storageTextsRu, 'uz-Latn': storageTextsUz });
