import { translatorOf } from '../domain/text/translate';
import { variantPickerMessagesRu } from './variant-picker-texts.ru';
import { variantPickerMessagesUzLatn } from './variant-picker-texts.uz';

export const translateVariantPickerText = translatorOf({
  ru: variantPickerMessagesRu,
  'uz-Latn': variantPickerMessagesUzLatn,
});
