import { translatorOf } from '../../domain/text/translate';
import { businessUsersMessagesRu } from './business-users-texts.ru';
import { businessUsersMessagesUzLatn } from './business-users-texts.uz';

export type BusinessUsersTextKey = keyof typeof businessUsersMessagesRu;

export const translateBusinessUsersText = translatorOf({
  ru: businessUsersMessagesRu,
  'uz-Latn': businessUsersMessagesUzLatn,
});
