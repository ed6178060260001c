import { translatorOf } from '../../../domain/text/translate';
import { recordTextsRu } from './record-texts.ru';
import { recordTextsUz } from './record-texts.uz';

export type RecordTextKey = keyof typeof recordTextsRu;

/** What the page says about single sales, payments and carts. */
export const translateRecordText = translatorOf({ ru: recordTextsRu, 'uz-Latn': recordTextsUz });

export const lineCountForms = { ru: ['строка', 'строки', 'строк'], 'uz-Latn': 'ta qator' } as const;
