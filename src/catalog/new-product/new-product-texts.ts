import { translatorOf } from '../../domain/text/translate';
import { newProductTextsRu } from './new-product-texts.ru';
import { newProductTextsUz } from './new-product-texts.uz';

export const translateNewProductText = translatorOf({ ru: newProductTextsRu, 'uz-Latn': newProductTextsUz });
