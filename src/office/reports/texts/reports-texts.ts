import { translatorOf } from '../../../domain/text/translate';
import { reportsMessagesRu } from './reports-texts.ru';
import { reportsMessagesUzLatn } from './reports-texts.uz';

export type ReportsTextKey = keyof typeof reportsMessagesRu;

/** What the screens of the reports say; the figures' own labels come finished from the books. */
export const translateReportsText = translatorOf({ ru: reportsMessagesRu, 'uz-Latn': reportsMessagesUzLatn });
