import { productSeasonValues } from '../../catalog/attributes/product-attributes';
import { compareRussianTexts, compareTexts } from '../../domain/format/collation';
import { toDayKey } from '../../domain/format/days';
import type { SeasonSellingMonths } from '../../domain/records/app-settings';
import type { Season } from '../../domain/records/products';
import { buildProfileMatcher } from './profile-matcher';
import type { ProductCatalog, PurchaseProfile } from './purchase-profile';
import {
  dayNumberOf,
  type OfferStockRow,
  type ScoredCandidate,
  scoreRecommendationCandidate,
} from './score-candidate';

export type RecommendationStatus = 'ok' | 'noPurchases' | 'noProfile' | 'nothingFits';

export interface RankedRecommendations {
  status: RecommendationStatus;
  items: readonly ScoredCandidate[];
  /** In stock, but without confirmed tags and so never offered. */
  untaggedInStockCount: number;
}

export interface RankingInput extends ProductCatalog {
  profile: PurchaseProfile;
  stockRows: readonly OfferStockRow[];
  lastSoldAtByProductId: ReadonlyMap<string, number>;
  seasonSellingMonths: SeasonSellingMonths;
  now: number;
  limit?: number;
}

const defaultRecommendationLimit = 8;

export function rankRecommendations({
  profile,
  productsById,
  variantsOf,
  stockRows,
  lastSoldAtByProductId,
  seasonSellingMonths,
  now,
  limit = defaultRecommendationLimit,
}: RankingInput): RankedRecommendations {
  const sellingSeasons = sellingSeasonsAt(now, seasonSellingMonths);
  const todayDayNumber = dayNumberOf(now);
  const matcher = buildProfileMatcher(profile);
  const missing = missingBasis(profile);
  const rowsById = new Map(stockRows.map((row) => [row.id, row]));
  const scored: ScoredCandidate[] = [];
  let untaggedInStockCount = 0;
  for (const product of productsById.values()) {
    const row = rowsById.get(product.id);
    if (!row || row.isArchived || row.totalOnHand <= 0) continue;
    if (!product.tagsConfirmedAt) {
      untaggedInStockCount += 1;
      continue;
    }
    if (missing !== null) continue;
    const candidate = scoreRecommendationCandidate({
      product,
      row,
      variants: variantsOf(product.id),
      matcher,
      sellingSeasons,
      lastSoldAt: lastSoldAtByProductId.get(product.id) ?? null,
      todayDayNumber,
    });
    if (candidate) scored.push(candidate);
  }
  return {
    status: missing ?? (scored.length > 0 ? 'ok' : 'nothingFits'),
    items: scored.sort(compareCandidates).slice(0, Math.max(0, limit)),
    untaggedInStockCount,
  };
}

/** A price range alone says nothing about taste. */
function missingBasis(profile: PurchaseProfile): 'noPurchases' | 'noProfile' | null {
  if (profile.purchasedProductIds.size === 0) return 'noPurchases';
  const { garmentTypes, cuts, fabrics, details, styles, categories, sizeRuns } = profile;
  const lists = [garmentTypes, cuts, fabrics, details, styles, categories, sizeRuns];
  return lists.every(({ length }) => length === 0) ? 'noProfile' : null;
}

function sellingSeasonsAt(now: number, months: SeasonSellingMonths): Season[] {
  const month = Number(toDayKey(now).slice(5, 7));
  return productSeasonValues.filter((season) => season === 'all-season' || months[season].includes(month));
}

/** Of equal scores, what was never sold, or longest ago, comes first. */
function compareCandidates(left: ScoredCandidate, right: ScoredCandidate): number {
  return (
    right.score - left.score ||
    (left.lastSoldAt ?? -1) - (right.lastSoldAt ?? -1) ||
    right.onHand - left.onHand ||
    compareRussianTexts(left.modelName, right.modelName) ||
    compareTexts(left.productId, right.productId)
  );
}
