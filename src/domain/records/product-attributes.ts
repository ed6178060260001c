import type { KnownStates } from '../form-changes';
import { dedupeLabels } from './names';
import { decodeProductTags, encodeProductTags } from './product-tags';
import { type GarmentType, maxSizeRunsPerProduct, type Season, seasonSchema } from './products';

/** What a product is like. */
export interface ProductAttributeSet {
  seasons: Season[];
  garmentType: GarmentType | null;
  sizeRuns: string[];
  tags: string[];
  /** Null while the owner has not confirmed the attributes. */
  tagsConfirmedAt: number | null;
}

/** Nobody has said yet what a new product is like, so it lacks these members. */
export type Described = {
  readonly [Name in keyof ProductAttributeSet]?: Readonly<ProductAttributeSet[Name]> | null | undefined;
};

export function copyProductAttributes(described: Described): ProductAttributeSet {
  return {
    seasons: [...(described.seasons ?? [])],
    garmentType: described.garmentType ?? null,
    sizeRuns: [...(described.sizeRuns ?? [])],
    tags: [...(described.tags ?? [])],
    tagsConfirmedAt: described.tagsConfirmedAt ?? null,
  };
}

/**
 * Two owners may tag the same product at once. Each answer counts for itself: only what was changed here changes. Where
 * both have answered what has one answer, the typed one holds.
 */
export function mergeAttributes(states: KnownStates<Described>): ProductAttributeSet {
  const typed = answersOf(states.typed);
  const opened = answersOf(states.opened);
  const stored = answersOf(states.stored);
  function one<Name extends keyof typeof typed>(name: Name) {
    if (typed[name] === opened[name]) return stored[name];
    return typed[name] ?? (stored[name] === opened[name] ? null : stored[name]);
  }
  function all(name: 'seasons' | 'sizeRuns' | 'details' | 'other'): string[] {
    const before: readonly string[] = opened[name];
    const here: readonly string[] = typed[name];
    const elsewhere: readonly string[] = stored[name];
    const isLeft = (value: string) =>
      !before.includes(value) || (here.includes(value) && elsewhere.includes(value));
    return dedupeLabels([...elsewhere, ...here].filter(isLeft));
  }
  const seasons = withoutContradiction(all('seasons'), typed.seasons.at(-1));
  return {
    seasons: seasonSchema.options.filter((season) => seasons.includes(season)),
    garmentType: one('garmentType'),
    sizeRuns: all('sizeRuns').slice(-maxSizeRunsPerProduct),
    tags: encodeProductTags({
      cut: one('cut'),
      fabric: one('fabric'),
      details: all('details'),
      style: one('style'),
      sizeGroup: one('sizeGroup'),
      other: all('other'),
    }),
    // Without a season it can't be offered to anybody.
    tagsConfirmedAt: seasons.length === 0 ? null : one('tagsConfirmedAt'),
  };
}

function answersOf(described: Described) {
  const { tags, ...attributes } = copyProductAttributes(described);
  return { ...attributes, ...decodeProductTags(tags) };
}

const allSeason: Season = 'all-season';

/** "All seasons" stands alone; of it and single seasons the last word counts. */
export function withoutContradiction(
  seasons: readonly string[],
  lastWord: string | undefined,
): readonly string[] {
  if (seasons.length < 2 || !seasons.includes(allSeason)) return seasons;
  return lastWord === allSeason ? [allSeason] : seasons.filter((season) => season !== allSeason);
}

/**
 * Until somebody has confirmed a product, it is also what was proposed for it. So whoever leaves a proposal as it is
 * saves it, but not over the answer of another.
 */
export function withProposals(stored: Described, proposed: Described): ProductAttributeSet {
  if (stored.tagsConfirmedAt || proposed.tagsConfirmedAt) return copyProductAttributes(stored);
  return mergeAttributes({ typed: stored, opened: {}, stored: proposed });
}
