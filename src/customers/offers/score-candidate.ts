// How well one product suits a customer, and why.
import { normalizeAttributeText } from '../../catalog/attributes/attribute-words';
import type { CatalogRow } from '../../catalog/rows/catalog-rows';
import { toDayKey } from '../../domain/format/days';
import { decodeProductTags } from '../../domain/records/product-tags';
import type { Product, ProductVariant, Season } from '../../domain/records/products';
import { findBestSizeRun, type ProfileMatcher } from './profile-matcher';
import { byKey, wholesalePricesOf } from './purchase-profile';

export type RecommendationReason =
  | { kind: 'cut' | 'fabric' | 'category' | 'style' | 'garmentType'; value: string }
  | { kind: 'details'; values: readonly string[] }
  | { kind: 'size'; sizeRun: string }
  | { kind: 'price' }
  /** Null: never sold. */
  | { kind: 'stale'; daysWithoutSales: number | null }
  | { kind: 'season'; seasons: readonly Season[] };

export interface ScoredCandidate {
  productId: string;
  modelName: string;
  onHand: number;
  score: number;
  reasons: readonly RecommendationReason[];
  lastSoldAt: number | null;
}

export type OfferStockRow = Pick<CatalogRow, 'id' | 'isArchived' | 'totalOnHand' | 'recentSoldQuantity'>;

export interface RecommendationCandidate {
  product: Product;
  row: OfferStockRow;
  variants: readonly ProductVariant[];
  matcher: ProfileMatcher;
  sellingSeasons: readonly Season[];
  lastSoldAt: number | null;
  todayDayNumber: number;
}

const recommendationPoints = {
  cut: 3,
  fabric: 2,
  category: 2,
  style: 1,
  detail: 1,
  garmentType: 1,
  size: 1,
  price: 1,
} as const;
const maxScoredDetails = 2;

const staleMultipliers = { stale: 1.5, noRecentSales: 1.25 };
const staleDaysThreshold = 90;

interface PointedReason {
  reason: RecommendationReason;
  points: number;
}

/** Null for what is not offered: what he knows already, what is out of season or does not fit, and what resembles nothing. */
export function scoreRecommendationCandidate(candidate: RecommendationCandidate): ScoredCandidate | null {
  const { product, row, matcher, lastSoldAt } = candidate;
  if (matcher.purchasedProductIds.has(product.id)) return null;
  const seasons = candidate.sellingSeasons.filter((season) => product.seasons?.includes(season));
  if (seasons.length === 0) return null;
  if (matcher.garmentTypes.size > 0 && !matcher.garmentTypes.has(product.garmentType ?? '')) return null;
  const sizeRuns = (product.sizeRuns ?? []).filter((run) => run.trim() !== '');
  const size = findBestSizeRun(sizeRuns, matcher);
  if (size === null && sizeRuns.length > 0 && matcher.sizeRuns.length > 0) return null;
  const likenesses = findLikenesses(product, matcher);
  if (likenesses.length === 0) return null;

  const stale = staleReason(candidate);
  const reasons: PointedReason[] = [
    ...likenesses,
    ...(size
      ? [
          {
            reason: { kind: 'size' as const, sizeRun: size.sizeRun },
            points: recommendationPoints.size * size.strength,
          },
        ]
      : []),
    ...(isInPriceBand(candidate)
      ? [{ reason: { kind: 'price' as const }, points: recommendationPoints.price }]
      : []),
    ...(stale ? [{ reason: stale.reason, points: 0 }] : []),
    { reason: { kind: 'season', seasons }, points: 0 },
  ];
  const points = reasons.reduce((sum, reason) => sum + reason.points, 0);
  return {
    productId: product.id,
    modelName: product.modelName,
    onHand: row.totalOnHand,
    score: Math.round(points * (stale?.multiplier ?? 1) * 100) / 100,
    reasons: reasons.sort((left, right) => right.points - left.points).map(({ reason }) => reason),
    lastSoldAt,
  };
}

function findLikenesses(product: Product, matcher: ProfileMatcher): PointedReason[] {
  const tags = decodeProductTags(product.tags);
  const likeness = (
    kind: 'cut' | 'fabric' | 'category' | 'style' | 'garmentType',
    value: string | null | undefined,
    strength: number | undefined,
  ): PointedReason[] =>
    value && strength !== undefined
      ? [{ reason: { kind, value }, points: recommendationPoints[kind] * strength }]
      : [];
  const formOf = normalizeAttributeText;
  return [
    ...likeness('cut', tags.cut, matcher.cuts.get(formOf(tags.cut))),
    ...likeness('fabric', tags.fabric, matcher.fabrics.get(formOf(tags.fabric))),
    ...likeness('category', product.category, matcher.categories.get(formOf(product.category))),
    ...likeness('style', tags.style, matcher.styles.get(formOf(tags.style))),
    ...likeDetails(tags.details, matcher),
    ...likeness('garmentType', product.garmentType, matcher.garmentTypes.get(product.garmentType ?? '')),
  ];
}

/** All that match are named, the two strongest count. */
function likeDetails(details: readonly string[], matcher: ProfileMatcher): PointedReason[] {
  const matching = [...byKey(details, normalizeAttributeText)].flatMap(([key, value]) => {
    const strength = matcher.details.get(key);
    return strength === undefined ? [] : [{ value, strength }];
  });
  if (matching.length === 0) return [];
  const strongest = matching
    .map(({ strength }) => strength)
    .sort((left, right) => right - left)
    .slice(0, maxScoredDetails);
  return [
    {
      reason: { kind: 'details', values: matching.map(({ value }) => value) },
      points: recommendationPoints.detail * strongest.reduce((sum, strength) => sum + strength, 0),
    },
  ];
}

function isInPriceBand({ variants, matcher: { priceBounds } }: RecommendationCandidate): boolean {
  return (
    priceBounds !== null &&
    wholesalePricesOf(variants).some((price) => price >= priceBounds.lower && price <= priceBounds.upper)
  );
}

/** What lies there for long is offered first. */
function staleReason({
  row,
  lastSoldAt,
  todayDayNumber,
}: RecommendationCandidate): { reason: RecommendationReason; multiplier: number } | null {
  if (row.recentSoldQuantity !== 0) return null;
  const daysWithoutSales = lastSoldAt === null ? null : Math.max(0, todayDayNumber - dayNumberOf(lastSoldAt));
  const isStale = daysWithoutSales === null || daysWithoutSales >= staleDaysThreshold;
  return {
    reason: { kind: 'stale', daysWithoutSales },
    multiplier: isStale ? staleMultipliers.stale : staleMultipliers.noRecentSales,
  };
}

const dayMs = 86_400_000;

/** Counts the business's days. */
export function dayNumberOf(instant: number): number {
  return Math.round(Date.parse(`${toDayKey(instant)}T00:00:00Z`) / dayMs);
}
