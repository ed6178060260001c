import { translatorOf } from '../../domain/text/translate';
import { productAttributesMessagesRu } from './product-attributes-texts.ru';
import { productAttributesMessagesUzLatn } from './product-attributes-texts.uz';

export type ProductAttributesTextKey = keyof typeof productAttributesMessagesRu;

export const productAttributesDictionaries = {
  ru: productAttributesMessagesRu,
  'uz-Latn': productAttributesMessagesUzLatn,
};

export const translateProductAttributesText = translatorOf(productAttributesDictionaries);
