import { translatorOf } from '../../../domain/text/translate';
import { reportMessagesRu } from './report-texts.ru';
import { reportMessagesUzLatn } from './report-texts.uz';

export const translateReportText = translatorOf({ ru: reportMessagesRu, 'uz-Latn': reportMessagesUzLatn });
