/** The letter that Uzbek writes after o and g, and the signs that are typed for it. */
const apostrophes = /[ʼ‘’`']/g;
const cottonAbbreviation = /(?<!\p{L})[хx]\s*\/\s*[бb](?!\p{L})/gu;
const word = /\p{L}+/gu;

/** Letters that look the same on both keyboards, each at the same place. */
const cyrillicLookAlikes = 'авсенкмортху';
const latinLookAlikes = 'abcehkmoptxy';

/** The form in which the chat compares words. */
export function normalizeTagChatText(text: string | null | undefined): string {
  const normalized = (text ?? '')
    .toLowerCase()
    .replaceAll('ё', 'е')
    .replace(apostrophes, 'ʻ')
    .replace(cottonAbbreviation, 'хб');
  return hasBothAlphabets(normalized) ? normalized.replace(word, inOneAlphabet) : normalized;
}

function hasBothAlphabets(text: string): boolean {
  return /[a-z]/.test(text) && /[а-я]/.test(text);
}

/** "Лeто" with a Latin e is Russian all the same. */
function inOneAlphabet(letters: string): string {
  if (!hasBothAlphabets(letters)) return letters;
  const readings = [
    replaceLetters(letters, latinLookAlikes, cyrillicLookAlikes),
    replaceLetters(letters, cyrillicLookAlikes, latinLookAlikes),
  ];
  return readings.find((reading) => !hasBothAlphabets(reading)) ?? letters;
}

function replaceLetters(text: string, from: string, to: string): string {
  return Array.from(text, (letter) => to[from.indexOf(letter)] ?? letter).join('');
}

/** The items of a word table. In a hurry Uzbek is typed without its marks: "yoq" is "yoʻq". */
export function listItems(list: string, separator: ' ' | '|'): string[] {
  return normalizeTagChatText(list)
    .split(separator)
    .filter(Boolean)
    .flatMap((item) => (item.includes('ʻ') ? [item, item.replaceAll('ʻ', '')] : item));
}

export interface ChatToken {
  text: string;
  /** Counts the clauses of the message: words on both sides of a comma are in two of them. */
  clause: number;
}

export function tokenizeTagChatText(text: string): ChatToken[] {
  return text
    .split(/[,.;:!?()]/)
    .flatMap((clauseText, clause) => wordsOf(clauseText).map((token) => ({ text: token, clause })));
}

/** ʻ is a letter to Unicode too. */
export function wordsOf(text: string): string[] {
  return text.match(/[\p{L}\p{N}]+/gu) ?? [];
}

/** The word as it was typed. */
export function typedSpelling(text: string, token: string): string {
  const words = text.match(/[\p{L}\p{N}ʼ‘’`']+/gu) ?? [];
  return words.find((typed) => normalizeTagChatText(typed) === token) ?? token;
}
