import { shellTextsRu } from './shell-texts.ru';
import { shellTextsUz } from './shell-texts.uz';
import { translatorOf } from './translate';

export type ShellTextKey = keyof typeof shellTextsRu;

const dictionaries = { ru: shellTextsRu, 'uz-Latn': shellTextsUz };

export const translateShellText = translatorOf(dictionaries);
