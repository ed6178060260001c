import { translatorOf } from '../../domain/text/translate';
import { productListTextsRu } from './product-list-texts.ru';
import { productListTextsUz } from './product-list-texts.uz';

export const translateProductsText = translatorOf({
  ru: productListTextsRu,
  'uz-Latn': productListTextsUz,
});
