/** The two languages of the interface; Russian is the default and the fallback. */
export const supportedUiLocales = ['ru', 'uz-Latn'] as const;
export type UiLocale = (typeof supportedUiLocales)[number];
export const defaultUiLocale: UiLocale = 'ru';

export type TranslationParameters = Readonly<Record<string, string | number>>;
export type Dictionary<Key extends string = string> = Readonly<Record<Key, string>>;
export type DictionaryFamily<Key extends string = string> = Readonly<Record<UiLocale, Dictionary<Key>>>;

/** With the full stop that follows it. */
const placeholder = /\{([A-Za-z][A-Za-z0-9_]*)\}(\.(?!\.))?/g;

/**
 * Fills in one pass, so that a value that itself holds braces stays as it is; unknown names stay too. A sentence that ends
 * with «4 шт.» has its full stop already.
 */
export function fillKnownPlaceholders(text: string, parameters: TranslationParameters): string {
  return text.replace(placeholder, (whole, name: string, fullStop = '') => {
    if (!Object.hasOwn(parameters, name)) return whole;
    const value = String(parameters[name]);
    return value.endsWith('.') ? value : value + fullStop;
  });
}

export function fillPlaceholders(text: string, parameters: TranslationParameters = {}): string {
  for (const [, name = ''] of text.matchAll(placeholder)) {
    if (!Object.hasOwn(parameters, name)) throw new Error(`Missing translation parameter: ${name}`);
  }
  return fillKnownPlaceholders(text, parameters);
}

export function translateWithFallback<Key extends string>(
  locale: UiLocale,
  key: Key,
  dictionaries: DictionaryFamily<Key>,
  russian: Dictionary<Key>,
  parameters: TranslationParameters = {},
): string {
  const text = dictionaries[locale][key];
  return fillPlaceholders(text.trim() === '' ? russian[key] : text, parameters);
}

export type Translator<Key extends string> = (
  locale: UiLocale,
  key: Key,
  parameters?: TranslationParameters,
) => string;

/** The texts of one area in whatever language is asked for. */
export function translatorOf<Key extends string>(dictionaries: DictionaryFamily<Key>): Translator<Key> {
  return (locale, key, parameters) =>
    translateWithFallback(locale, key, dictionaries, dictionaries.ru, parameters);
}
