import { normalizeSizeRun, type SizeRank, sizeRank, sizeRunDash } from '../../catalog/attributes/size-runs';

type SizeRange = { system: SizeRank['system']; from: number; to: number };
export type ParsedSizeRun = SizeRange | { system: 'text'; text: string };

export function sizeRunDisplayForm(text: string): string {
  return normalizeSizeRun(text) ?? text.normalize('NFKC').trim();
}

/** "42–48" and "M–XL" are ranges; what cannot be placed on either scale is compared as text. */
export function parseSizeRunRange(text: string): ParsedSizeRun {
  const display = sizeRunDisplayForm(text);
  const ranks = display.split(sizeRunDash).map(sizeRank);
  const [first, last] = [ranks[0], ranks.at(-1)];
  if (ranks.length > 2 || !first || first.system !== last?.system) {
    return { system: 'text', text: display.toLowerCase() };
  }
  return {
    system: first.system,
    from: Math.min(first.order, last.order),
    to: Math.max(first.order, last.order),
  };
}

export function sizeRunsOverlap(left: ParsedSizeRun, right: ParsedSizeRun): boolean {
  if (left.system === 'text' || right.system === 'text') {
    return left.system === 'text' && right.system === 'text' && left.text === right.text;
  }
  return left.system === right.system && left.from <= right.to && right.from <= left.to;
}
