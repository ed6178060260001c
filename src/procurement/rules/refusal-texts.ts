// Why a purchase can't be changed like this. Most of it can after something else was done, so it is said in both languages.
import { type TranslationParameters, translatorOf } from '../../domain/text/translate';
import { TranslatedError } from '../../domain/text/validation-texts';
import { refusalsRu } from './refusal-texts.ru';
import { refusalsUzLatn } from './refusal-texts.uz';

export type RefusalKey = keyof typeof refusalsRu;

const translateRefusal = translatorOf({ ru: refusalsRu, 'uz-Latn': refusalsUzLatn });

export function refusal(key: RefusalKey, parameters?: TranslationParameters): TranslatedError {
  return new TranslatedError((locale) => translateRefusal(locale, key, parameters));
}
