// Whether an option is of the size and colour that were said.
import { normalizeSizeText } from './match-words';
import type { VoiceCatalogOption } from './voice-catalog';

const letterSizes = ['xxxs', 'xxs', 'xs', 's', 'm', 'l', 'xl', 'xxl', 'xxxl'];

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
  return [numberRank, letterRank].some((rankOf) => {
    const [rank, first, last] = [rankOf(size), rankOf(from), rankOf(to)];
    if (rank === null || first === null || last === null) return false;
    return rank >= Math.min(first, last) && rank <= Math.max(first, last);
  });
}

function numberRank(size: string): number | null {
  return /^\d+$/.test(size) ? Number(size) : null;
}

function letterRank(size: string): number | null {
  const numbered = /^(\d+)xl$/.exec(size);
  if (numbered) return letterSizes.indexOf('l') + Number(numbered[1]);
  const rank = letterSizes.indexOf(size);
  return rank < 0 ? null : rank;
}

/** Which colours of the option were said, in the order in which they were said. */
export function namedColors(spoken: readonly string[], { colorWords }: VoiceCatalogOption): string[] {
  return spoken.filter((word) => colorWords.includes(word));
}

export function areSameColors(left: readonly string[], right: readonly string[]): boolean {
  return left.length > 0 && left.length === right.length && left.every((word, at) => word === right[at]);
}
