import { translatorOf } from '../../domain/text/translate';
import { customerListTextsRu } from './customer-list-texts.ru';
import { customerListTextsUz } from './customer-list-texts.uz';

export type CustomerListTextKey = keyof typeof customerListTextsRu;

export const translateCustomerListText = translatorOf({
  ru: customerListTextsRu,
  'uz-Latn': customerListTextsUz,
});
