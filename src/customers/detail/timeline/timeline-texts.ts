import { translatorOf } from '../../../domain/text/translate';
import { timelineTextsRu } from './timeline-texts.ru';
import { timelineTextsUz } from './timeline-texts.uz';

export const translateTimelineText = translatorOf({ ru: timelineTextsRu, 'uz-Latn': timelineTextsUz });

export const operationCountForms = {
  ru: ['операция', 'операции', 'операций'],
  'uz-Latn': 'ta operatsiya',
} as const;
