import { translatorOf } from '../../domain/text/translate';
import { balanceTextsRu } from './balance-texts.ru';
import { balanceTextsUz } from './balance-texts.uz';

export const translateBalanceText = translatorOf({ ru: balanceTextsRu, 'uz-Latn': balanceTextsUz });

export const saleCountForms = { ru: ['продажа', 'продажи', 'продаж'], 'uz-Latn': 'ta savdo' } as const;
export const debtSaleCountForms = {
  ru: ['продажа с долгом', 'продажи с долгом', 'продаж с долгом'],
  'uz-Latn': 'ta qarzi qolgan savdo',
} as const;
export const draftCountForms = {
  ru: ['черновик', 'черновика', 'черновиков'],
  'uz-Latn': 'ta qoralama',
} as const;
