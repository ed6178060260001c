// «Двадцать восемьдесят пять»: that is how 2085 is called in the hall.
import { isAcceptableQuantity } from './glued-code';
import { endOfNumber, splitSpokenWords, valueBelowThousand } from './spoken-tokens';
import { digitWords, thousandWords } from './spoken-words';

interface PhrasePart {
  said: string;
  /** Empty for what is no number. */
  digits: string;
}

/**
 * The phrase with its code written as one number, or null. Numbers that stand side by side are a code only where there
 * are goods of that code, and where nothing else in the phrase can be one.
 */
export function joinCodeParts(text: string, isCode: (digits: string) => boolean): string | null {
  const parts = splitIntoNumbers(text);
  if (parts.some(({ said }) => (said.length > 2 && isCode(said)) || thousandWords.has(said))) return null;
  const phrases = new Map<string, string>();
  for (const [start, { digits }] of parts.entries()) {
    // Three digits are a number by themselves: «208, пять штук».
    const mayGoOn = digits.length < 3;
    let code = '';
    for (let end = start; parts[end]?.digits && (end === start || mayGoOn); end += 1) {
      code += parts[end]?.digits;
      if (!isCode(code) || isAcceptableQuantity(Number(code))) continue;
      const said = parts.map((part) => part.said);
      phrases.set(code, [...said.slice(0, start), code, ...said.slice(end + 1)].join(' '));
    }
  }
  const [phrase = null, ...others] = phrases.values();
  return others.length === 0 ? phrase : null;
}

function splitIntoNumbers(text: string): PhrasePart[] {
  const words = splitSpokenWords(text);
  const parts: PhrasePart[] = [];
  for (let start = 0; start < words.length; ) {
    const end = endOfNumber(words, start);
    const number = words.slice(start, end);
    const said = number.map((word) => word.text).join(' ');
    parts.push({ said, digits: digitsOf(said, valueBelowThousand(number)) });
    start = end;
  }
  return parts;
}

/** «05», «20-85» and «20.85» keep their digits; «пара» is never said in a code. */
function digitsOf(said: string, value: number | null): string {
  if (/^\d+(?:[.-]\d+)?$/.test(said)) return said.replace(/[.-]/, '');
  return digitWords.get(said) ?? (value !== null && value >= 10 ? String(value) : '');
}
