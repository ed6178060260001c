import { translatorOf } from '../../../domain/text/translate';
import { sheetTextsRu } from './sheet-texts.ru';
import { sheetTextsUz } from './sheet-texts.uz';

export type SheetTextKey = keyof typeof sheetTextsRu;

export const translateSheetText = translatorOf({ ru: sheetTextsRu, 'uz-Latn': sheetTextsUz });
