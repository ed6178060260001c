import { translatorOf } from '../../domain/text/translate';
import { todayMessagesRu } from './today-texts.ru';
import { todayMessagesUzLatn } from './today-texts.uz';

export type TodayTextKey = keyof typeof todayMessagesRu;

export const translateTodayText = translatorOf({ ru: todayMessagesRu, 'uz-Latn': todayMessagesUzLatn });

export const saleUnitForms = { ru: ['продажа', 'продажи', 'продаж'], 'uz-Latn': 'ta savdo' } as const;
export const returnUnitForms = {
  ru: ['возврат', 'возврата', 'возвратов'],
  'uz-Latn': 'ta qaytarish',
} as const;
export const correctionUnitForms = { ru: ['правка', 'правки', 'правок'], 'uz-Latn': 'ta tuzatish' } as const;
