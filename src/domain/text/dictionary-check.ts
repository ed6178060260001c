import type { DictionaryFamily } from './translate';

const wrongApostrophe = /['’‘`ʼ]/;
const cyrillic = /\p{Script=Cyrillic}/u;

const placeholdersOf = (text: string) => [...new Set(text.match(/\{[^{}]*\}/g))].sort().join(' ');

/**
 * What is wrong with the two dictionaries of an area, a line for each fault; nothing when they are sound.
 * `russianWords` are those that stay Russian in an Uzbek text, such as the name of the language.
 */
export function checkDictionaries(family: DictionaryFamily, russianWords: readonly string[] = []): string[] {
  const { ru, 'uz-Latn': uzbek } = family;
  const keys = new Set([...Object.keys(ru), ...Object.keys(uzbek)]);
  return [...keys].flatMap((key) =>
    faultsOf(ru[key] ?? '', uzbek[key] ?? '', russianWords).map((fault) => `${key}: ${fault}`),
  );
}

function faultsOf(russian: string, uzbek: string, russianWords: readonly string[]): string[] {
  if (russian.trim() === '') return ['no Russian text'];
  if (uzbek.trim() === '') return ['no Uzbek text'];
  const ownWords = russianWords.reduce((text, word) => text.replaceAll(word, ''), uzbek);
  const faults = {
    'other placeholders in Uzbek': placeholdersOf(russian) !== placeholdersOf(uzbek),
    'an apostrophe in place of ʻ': wrongApostrophe.test(uzbek),
    'Cyrillic letters in Uzbek': cyrillic.test(ownWords),
  };
  return Object.entries(faults).flatMap(([fault, isFound]) => (isFound ? [fault] : []));
}
