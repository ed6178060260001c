import { normalizeSizeRun, sizeRunDash } from '../../catalog/attributes/size-runs';

type SizeRange = { system: 'numeric' | 'letter'; from: number; to: number };
export type ParsedSizeRun = SizeRange | { system: 'text'; text: string };

const letterSizes = ['XS', 'S', 'M', 'L', 'XL', '2XL', '3XL', '4XL', '5XL', '6XL', '7XL', '8XL'];
const letterSizeAliases: Readonly<Record<string, string>> = { XXL: '2XL', XXXL: '3XL', XXXXL: '4XL' };

export function sizeRunDisplayForm(text: string): string {
  return normalizeSizeRun(text) ?? text.normalize('NFKC').trim();
}

/** "42–48" and "M–XL" are ranges; what cannot be placed on either scale is compared as text. */
export function parseSizeRunRange(text: string): ParsedSizeRun {
  const display = sizeRunDisplayForm(text);
  const sizes = display.split(sizeRunDash);
  const first = sizes[0] ?? '';
  const last = sizes.at(-1) ?? '';
  if (sizes.length <= 2) {
    const isNumeric = [first, last].every((size) => /^[0-9]{1,3}$/.test(size));
    if (isNumeric) return rangeOf('numeric', Number(first), Number(last));
    const [from, to] = [letterSizeIndex(first), letterSizeIndex(last)];
    if (from >= 0 && to >= 0) return rangeOf('letter', from, to);
  }
  return { system: 'text', text: display.toLowerCase() };
}

const letterSizeIndex = (size: string) => letterSizes.indexOf(letterSizeAliases[size] ?? size);

const rangeOf = (system: SizeRange['system'], first: number, last: number): SizeRange => ({
  system,
  from: Math.min(first, last),
  to: Math.max(first, last),
});

export function sizeRunsOverlap(left: ParsedSizeRun, right: ParsedSizeRun): boolean {
  if (left.system === 'text' || right.system === 'text') {
    return left.system === 'text' && right.system === 'text' && left.text === right.text;
  }
  return left.system === right.system && left.from <= right.to && right.from <= left.to;
}
