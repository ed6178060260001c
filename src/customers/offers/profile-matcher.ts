import type { AttributePreference, PreferenceGroup, PurchaseProfile } from './purchase-profile';
import { type ParsedSizeRun, parseSizeRunRange, sizeRunsOverlap } from './size-run-ranges';

/** 1 for what the customer buys most, less for the rest. */
type Strengths = ReadonlyMap<string, number>;

export interface ProfileMatcher extends Readonly<Record<Exclude<PreferenceGroup, 'sizeRuns'>, Strengths>> {
  /** Bought or brought back: never offered. */
  purchasedProductIds: ReadonlySet<string>;
  sizeRuns: readonly { parsed: ParsedSizeRun; strength: number }[];
  priceBounds: { lower: number; upper: number } | null;
}

const priceBandPercent = 30;

export function buildProfileMatcher(profile: PurchaseProfile): ProfileMatcher {
  return {
    purchasedProductIds: new Set([...profile.purchasedProductIds, ...profile.returnedProductIds]),
    garmentTypes: strengthsOf(profile.garmentTypes),
    cuts: strengthsOf(profile.cuts),
    fabrics: strengthsOf(profile.fabrics),
    details: strengthsOf(profile.details),
    styles: strengthsOf(profile.styles),
    categories: strengthsOf(profile.categories),
    sizeRuns: profile.sizeRuns.map(({ value, quantity }) => ({
      parsed: parseSizeRunRange(value),
      strength: quantity / (profile.sizeRuns[0]?.quantity || 1),
    })),
    priceBounds: priceBoundsOf(profile.wholesalePriceRange),
  };
}

function strengthsOf(preferences: readonly AttributePreference[]): Strengths {
  const largest = preferences[0]?.quantity || 1;
  return new Map(preferences.map(({ key, quantity }) => [key, quantity / largest]));
}

function priceBoundsOf(range: PurchaseProfile['wholesalePriceRange']): ProfileMatcher['priceBounds'] {
  return (
    range && {
      lower: range.min - Math.floor((range.min * priceBandPercent) / 100),
      upper: range.max + Math.ceil((range.max * priceBandPercent) / 100),
    }
  );
}

/** The size run of a product that suits the customer best; null when none does. */
export function findBestSizeRun(
  sizeRuns: readonly string[],
  { sizeRuns: preferred }: ProfileMatcher,
): { sizeRun: string; strength: number } | null {
  let best: { sizeRun: string; strength: number } | null = null;
  for (const sizeRun of sizeRuns) {
    const parsed = parseSizeRunRange(sizeRun);
    for (const preference of preferred) {
      if (sizeRunsOverlap(parsed, preference.parsed) && preference.strength > (best?.strength ?? -1)) {
        best = { sizeRun, strength: preference.strength };
      }
    }
  }
  return best;
}
