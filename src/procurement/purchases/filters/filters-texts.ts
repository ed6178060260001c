import { translatorOf } from '../../../domain/text/translate';
import { filtersMessagesRu } from './filters-texts.ru';
import { filtersMessagesUzLatn } from './filters-texts.uz';

export const translateFiltersText = translatorOf({
  ru: filtersMessagesRu,
  'uz-Latn': filtersMessagesUzLatn,
});
