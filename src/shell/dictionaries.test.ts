import { expect, test } from 'vitest';
import { checkDictionaries } from '../domain/text/dictionary-check';
import type { Dictionary } from '../domain/text/translate';

type DictionaryFiles = Readonly<Record<string, Readonly<Record<string, Dictionary>>>>;

const russianFiles: DictionaryFiles = import.meta.glob('../**/*.ru.ts', { eager: true });
const uzbekFiles: DictionaryFiles = import.meta.glob('../**/*.uz.ts', { eager: true });

/** The language names itself in its own letters. */
const russianWords = ['Русский'];

const textsOf = (files: DictionaryFiles, path: string): Dictionary =>
  Object.assign({}, ...Object.values(files[path] ?? {}));

test.each(Object.keys(russianFiles))('%s and its Uzbek twin say the same', (path) => {
  const ru = textsOf(russianFiles, path);
  const uzbek = textsOf(uzbekFiles, path.replace('.ru.ts', '.uz.ts'));
  expect(checkDictionaries({ ru, 'uz-Latn': uzbek }, russianWords)).toEqual([]);
});
