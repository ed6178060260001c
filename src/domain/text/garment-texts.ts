import { garmentTextsRu } from './garment-texts.ru';
import { garmentTextsUz } from './garment-texts.uz';
import { translatorOf } from './translate';

/** What a garment is and when it is worn; all its other attributes are shown as they were typed. */
export const garmentDictionaries = { ru: garmentTextsRu, 'uz-Latn': garmentTextsUz };

export const translateGarmentText = translatorOf(garmentDictionaries);
