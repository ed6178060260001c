// Sizes in a typed message: "42-56", "s m l", "от 42 до 50", "размер 44".
import { sizeRank, sizeRunDash } from '../../../../catalog/attributes/size-runs';
import { maxSizeRunsPerProduct } from '../../../../domain/records/products';
import { normalizeTagChatText } from './chat-text';

// Letter sizes are often typed without leaving the Russian keyboard.
const compactLetterSize = '(?:\\d[xх][lл]|[xх]{1,4}[lлsс])(?![a-zа-я])';
const letterSize = '(?:\\d\\s*[xх]\\s*[lл]|[xх]{1,4}\\s*[lлsс]|[sml])(?![a-zа-я])';
const numberSize = '\\d{2,3}(?!\\d)';
const size = `(?:${letterSize}|${numberSize})`;
const dash = '\\s*[-–—/]\\s*';
const comma = '(?:\\s*[,;]\\s*|\\s+)';
const commaOrAnd = `(?:\\s+и\\s+|${comma})`;
const sizeWord = '(?:размер|ростовк|razmer|oʻ?lcham)\\p{L}*';
/** After a number it would be roubles. */
const sizeSign = `(?:${sizeWord}|(?<!\\S)р\\.)`;
const start = '(?<![\\da-zа-я])';

/** The sizes of an expression in their order; null when it is none after all. */
type ReadRun = (sizes: readonly string[]) => string | null;

/** Tried from the top; what one has taken the next don't see. */
const expressions: readonly (readonly [pattern: RegExp, readRun: ReadRun])[] = [
  [pattern(`(?<!\\d)${numberSize}(?:${dash}${numberSize}){2,}`), widestRun],
  [pattern(`(?<![\\d\\-–—/])${numberSize}(?:${comma}${numberSize}){2,}(?![\\-–—/])`), widestRun],
  [pattern(`${start}${letterSize}(?:${dash}${letterSize}){2,}`), widestRun],
  [pattern(`(?<![\\da-zа-я\\-–—/])${letterSize}(?:${comma}${letterSize})+(?!\\s*[-–—/])`), widestRun],
  [
    pattern(`${start}(?:(?:от|с)\\s+)?${size}(?:${dash}|\\s*(?:до|по|dan)\\s*)${size}(?:\\s*gacha)?`),
    typedRun,
  ],
  [pattern(`${start}${sizeSign}[\\s:]*${size}(?:${commaOrAnd}${size})+`), risingRun],
  [pattern(`${start}${size}(?:${commaOrAnd}${size})+\\s*${sizeWord}`), risingRun],
  [pattern(`${start}${sizeSign}[\\s:]*${size}`), typedRun],
  [pattern(`${start}${size}\\s*${sizeWord}`), typedRun],
  [pattern(`${start}${compactLetterSize}(?!\\d)`), typedRun],
];
const anySize = pattern(size);
const sizeSigns = pattern(sizeSign);

const composition = pattern(`(?<![\\d\\-–—/])\\d{1,3}(?:${dash}\\d{1,3})+(?![\\d\\-–—/])`);
const looseNumber = pattern(`${start}${numberSize}`);
const looseLetterSize = pattern(`${start}${letterSize}`);
const smallestLooseNumber = 26;
const largestLooseNumber = 190;

/** On the size question any size counts; elsewhere a lone number may be anything. */
export function extractSizeRuns(text: string, loose: boolean): { runs: string[]; rest: string } {
  const runs: string[] = [];
  let rest = loose ? text : text.replace(composition, (parts) => (isComposition(parts) ? ' ' : parts));
  for (const [expression, readRun] of expressions) {
    rest = rest.replace(expression, (found) => {
      const run = readRun(sizesIn(found));
      if (run === null) return found;
      runs.push(run);
      return ' ';
    });
  }
  if (loose && runs.length === 0) return extractLooseSizes(text);
  return { runs: runs.length > maxSizeRunsPerProduct ? joinedByKind(runs) : runs, rest };
}

/** What is typed as a size of one's own is taken at its word when it names no sizes. */
export function sizeRunsFromAnswer(text: string): string[] {
  const { runs } = extractSizeRuns(normalizeTagChatText(text), true);
  if (runs.length > 0) return runs.slice(0, maxSizeRunsPerProduct);
  const typed = text.trim().replace(/\s+/g, ' ');
  return typed === '' ? [] : [typed];
}

function extractLooseSizes(text: string): { runs: string[]; rest: string } {
  const letters: string[] = [];
  const numbers: string[] = [];
  const rest = text
    .replace(looseLetterSize, (found) => {
      letters.push(normalizeSizeToken(found));
      return ' ';
    })
    .replace(looseNumber, (found) => {
      const isSize = Number(found) >= smallestLooseNumber && Number(found) <= largestLooseNumber;
      if (isSize) numbers.push(found);
      return isSize ? ' ' : found;
    });
  return { runs: [widestRun(numbers), typedRun(letters)].filter((run) => run !== null), rest };
}

/** "80/20" is what the cloth is made of. */
function isComposition(text: string): boolean {
  const parts = (text.match(/\d+/g) ?? []).map(Number);
  const isFalling = parts.every((part, index) => part <= (parts[index - 1] ?? part));
  return isFalling && parts.reduce((sum, part) => sum + part, 0) === 100;
}

function sizesIn(expression: string): string[] {
  return (expression.replace(sizeSigns, ' ').match(anySize) ?? []).map(normalizeSizeToken);
}

function typedRun(sizes: readonly string[]): string | null {
  const first = sizes[0];
  const last = sizes.at(-1);
  if (first === undefined || last === undefined) return null;
  return sizes.length === 1 ? first : `${first}${sizeRunDash}${last}`;
}

function widestRun(sizes: readonly string[]): string | null {
  const sorted = [...sizes].sort((left, right) => sizeOrder(left) - sizeOrder(right));
  return typedRun(sorted[0] === sorted.at(-1) ? sorted.slice(0, 1) : sorted);
}

function risingRun(sizes: readonly string[]): string | null {
  const isRising = sizes.every((current, index) => {
    const before = sizes[index - 1];
    return (
      before === undefined ||
      (isNumber(before) === isNumber(current) && sizeOrder(before) < sizeOrder(current))
    );
  });
  return isRising ? typedRun(sizes) : null;
}

/** More runs than a product can have are told as one, numbers and letters apart. */
function joinedByKind(runs: readonly string[]): string[] {
  const sizes = runs.flatMap((run) => run.split(sizeRunDash));
  return [sizes.filter(isNumber), sizes.filter((name) => !isNumber(name))]
    .map(widestRun)
    .filter((run) => run !== null);
}

export function normalizeSizeToken(text: string): string {
  return normalizeTagChatText(text)
    .replace(/\s/g, '')
    .replaceAll('х', 'x')
    .replaceAll('л', 'l')
    .replaceAll('с', 's')
    .toUpperCase();
}

const sizeOrder = (name: string) => sizeRank(name)?.order ?? 0;

function isNumber(name: string): boolean {
  return /^\d+$/.test(name);
}

function pattern(source: string): RegExp {
  return new RegExp(source, 'gu');
}
