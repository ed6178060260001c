import { translatorOf } from '../../domain/text/translate';
import { transferTextsRu } from './transfer-texts.ru';
import { transferTextsUz } from './transfer-texts.uz';

export const translateTransferText = translatorOf({ ru: transferTextsRu, 'uz-Latn': transferTextsUz });
