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

type KeyIn<File> = File extends { ru: infer Texts } ? keyof Texts & string : never;

/**
 * The texts of one area in whatever language is asked for. Those of a large one lie in several files and are looked for
 * there: joined, they would all be copied before the first screen can be drawn.
 */
export function translatorOf<Files extends [DictionaryFamily, ...DictionaryFamily[]]>(
  ...files: Files
): Translator<KeyIn<Files[number]>> {
  return (locale, key, parameters) => {
    const file = files.find(({ ru }) => key in ru) ?? files[0];
    return translateWithFallback(locale, key, file, file.ru, parameters);
  };
}
