// The app's own words: a test names them in Russian and finds them in whatever language the phone speaks.
import type { Dictionary, TranslationParameters, UiLocale } from '../../../src/domain/text/translate';

type DictionaryFiles = Readonly<Record<string, Readonly<Record<string, Dictionary>>>>;

const russianFiles: DictionaryFiles = import.meta.glob('../../../src/**/*.ru.ts', { eager: true });
const uzbekFiles: DictionaryFiles = import.meta.glob('../../../src/**/*.uz.ts', { eager: true });

/** Each Russian text with all that an Uzbek phone says in its place. */
const uzbekTexts = new Map<string, Set<string>>();
for (const [path, file] of Object.entries(russianFiles)) {
  const uzbek = textsOf(uzbekFiles[path.replace('.ru.ts', '.uz.ts')]);
  for (const [key, text] of Object.entries(textsOf(file))) {
    uzbekTexts.set(text, (uzbekTexts.get(text) ?? new Set()).add(uzbek[key] ?? text));
  }
}

function textsOf(file: DictionaryFiles[string] = {}): Dictionary {
  return Object.assign({}, ...Object.values(file));
}

/** The pattern of one text, whatever stands in the places that have no value here. */
export function wordsIn(locale: UiLocale, russian: string, values: TranslationParameters = {}): string {
  const uzbek = uzbekTexts.get(russian);
  if (!uzbek) throw new Error(`The app does not say «${russian}».`);
  const texts = locale === 'ru' ? [russian] : [...uzbek];
  return `(?:${texts.map((text) => patternOf(text, values)).join('|')})`;
}

const patternOf = (text: string, values: TranslationParameters) =>
  text
    .split(/(\{\w+\})/)
    .map((part) => (/^\{\w+\}$/.test(part) ? valuePattern(values[part.slice(1, -1)]) : literally(part)))
    .join('');

const valuePattern = (value?: string | number) => (value === undefined ? '.*' : literally(String(value)));

/** Spaces that may not break are spaces too. */
export const literally = (text: string) =>
  text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&').replace(/\s+/g, '\\s+');
