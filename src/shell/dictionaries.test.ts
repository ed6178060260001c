import { expect, test } from 'vitest';
import { checkDictionaries } from '../domain/text/dictionary-check';
import type { Dictionary } from '../domain/text/translate';

type DictionaryFiles = Readonly<Record<string, Readonly<Record<string, Dictionary>>>>;

const russianFiles: DictionaryFiles = import.meta.glob('../**/*.ru.ts', { eager: true });
const uzbekFiles: DictionaryFiles = import.meta.glob('../**/*.uz.ts', { eager: true });

/** The language names itself in its own letters, and cuts and cloths have their Russian names. */
const russianWords = ['Русский', 'трубы', 'вельвет', 'барби', 'подклад'];

const textsOf = (files: DictionaryFiles, path: string): Dictionary =>
  Object.assign({}, ...Object.values(files[path] ?? {}));

test.each(Object.keys(russianFiles))('%s and its Uzbek twin say the same', (path) => {
  const ru = textsOf(russianFiles, path);
  const uzbek = textsOf(uzbekFiles, path.replace('.ru.ts', '.uz.ts'));
  expect(checkDictionaries({ ru, 'uz-Latn': uzbek }, russianWords)).toEqual([]);
});

/** Shown as a sign, not as a word; before a button's words it is an icon («+ Закуп»). */
const buttonSigns = ['+'];
const withoutIcon = (name: string) => name.replace(/^\+ /u, '');
/** What begins small or with a digit is an example of what to type or to say. */
const quotedName = /«([\p{Lu}+][^«»{}]*)»/gu;

test.each([
  ['Russian', russianFiles],
  ['Uzbek', uzbekFiles],
])('a button or tab that a %s text names can be found under that name', (_, files) => {
  const texts = Object.keys(files).flatMap((path) => Object.values(textsOf(files, path)));
  const labels = new Set([...texts, ...buttonSigns]);
  const named = texts.flatMap((text) => [...text.matchAll(quotedName)].map(([, name = '']) => name));
  expect(named.length).toBeGreaterThan(0);
  expect(named.filter((name) => !labels.has(withoutIcon(name)))).toEqual([]);
});
