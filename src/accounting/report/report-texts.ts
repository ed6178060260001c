import { translatorOf } from '../../domain/text/translate';
import { reportMessagesRu } from './report-texts.ru';
import { reportMessagesUzLatn } from './report-texts.uz';

export type ReportTextKey = keyof typeof reportMessagesRu;

/** What the report's own figures and lists say; its screens have texts of their own. */
export const translateReportText = translatorOf({ ru: reportMessagesRu, 'uz-Latn': reportMessagesUzLatn });
