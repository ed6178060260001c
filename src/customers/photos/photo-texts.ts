import { translatorOf } from '../../domain/text/translate';
import { photoTextsRu } from './photo-texts.ru';
import { photoTextsUz } from './photo-texts.uz';

export const translatePhotoText = translatorOf({ ru: photoTextsRu, 'uz-Latn': photoTextsUz });
