import { translatorOf } from '../../domain/text/translate';
import { recommendationMessagesRu } from './recommendation-texts.ru';
import { recommendationMessagesUzLatn } from './recommendation-texts.uz';

export const translateRecommendationText = translatorOf({
  ru: recommendationMessagesRu,
  'uz-Latn': recommendationMessagesUzLatn,
});
