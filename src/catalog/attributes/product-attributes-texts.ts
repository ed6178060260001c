import { garmentDictionaries } from '../../domain/text/garment-texts';
import { translatorOf } from '../../domain/text/translate';
import { productAttributesMessagesRu } from './product-attributes-texts.ru';
import { productAttributesMessagesUzLatn } from './product-attributes-texts.uz';

export const productAttributesDictionaries = {
  ru: { ...garmentDictionaries.ru, ...productAttributesMessagesRu },
  'uz-Latn': { ...garmentDictionaries['uz-Latn'], ...productAttributesMessagesUzLatn },
};

export type ProductAttributesTextKey = keyof typeof productAttributesDictionaries.ru;

export const translateProductAttributesText = translatorOf(productAttributesDictionaries);
