import { translatorOf } from '../../../domain/text/translate';
import { detailTextsRu } from './detail-texts.ru';
import { detailTextsUz } from './detail-texts.uz';

export const translateProductDetailText = translatorOf({ ru: detailTextsRu, 'uz-Latn': detailTextsUz });
