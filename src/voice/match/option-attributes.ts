// Whether an option is of the size and colour that were said.
import { sizeRank } from '../../catalog/attributes/size-runs';
import { normalizeSizeText } from './match-words';
import type { VoiceCatalogOption } from './voice-catalog';

/** «48» fits «46-52», «m» fits «S-XL»; a range fits only the same range. */
export function optionMatchesSize({ sizeRanges }: VoiceCatalogOption, sizeText: string): boolean {
  const size = normalizeSizeText(sizeText);
  return sizeRanges.some((range) => {
    if (range === size || range.split(/[-/]/).includes(size)) return true;
    const [from, to, ...others] = range.split('-');
    return !!from && !!to && others.length === 0 && liesBetween(size, from, to);
  });
}

function liesBetween(size: string, from: string, to: string): boolean {
  const [rank, first, last] = [size, from, to].map((name) => sizeRank(name.toUpperCase()));
  if (!rank || rank.system !== first?.system || rank.system !== last?.system) return false;
  return rank.order >= Math.min(first.order, last.order) && rank.order <= Math.max(first.order, last.order);
}

/**
 * Which colours of the option were said, in the order in which they were said. A word of two colours names only goods
 * that have both: «тёмно-синяя» is not «синяя».
 */
export function namedColors(
  spoken: readonly (readonly string[])[],
  { colorWords }: VoiceCatalogOption,
): string[] {
  return spoken.filter((colors) => colors.every((color) => colorWords.includes(color))).flat();
}

export function areSameColors(left: readonly string[], right: readonly string[]): boolean {
  return left.length > 0 && left.length === right.length && left.every((word, at) => word === right[at]);
}
