import { translatorOf } from '../../domain/text/translate';
import { supplierMessagesRu } from './supplier-texts.ru';
import { supplierMessagesUzLatn } from './supplier-texts.uz';

export type SupplierTextKey = keyof typeof supplierMessagesRu;

export const translateSupplierText = translatorOf({
  ru: supplierMessagesRu,
  'uz-Latn': supplierMessagesUzLatn,
});
