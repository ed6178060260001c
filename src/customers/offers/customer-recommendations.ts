import type { CatalogRow } from '../../catalog/rows/catalog-rows';
import { addSaleProductsToPurchases } from './customer-purchases';
import { buildPurchaseProfile, type PurchaseProfile } from './purchase-profile';
import { type RankedRecommendations, rankRecommendations } from './rank-recommendations';
import type { RecommendationBasis } from './recommendation-basis';
import type { SaleSelection } from './sale-selection';
import type { ScoredCandidate } from './score-candidate';

export interface RecommendationItem
  extends Pick<ScoredCandidate, 'productId' | 'modelName' | 'onHand' | 'reasons'>,
    Pick<CatalogRow, 'category' | 'colorsLabel'> {
  /** Null when the colour or the size has to be chosen first. */
  saleSelection: SaleSelection | null;
}

export interface CustomerRecommendations extends Omit<RankedRecommendations, 'items'> {
  items: readonly RecommendationItem[];
  profile: PurchaseProfile | null;
}

/** What to offer this customer beside what lies in the cart. */
export function recommendProducts(
  basis: RecommendationBasis,
  { saleProductIds, now, limit }: { saleProductIds: readonly string[]; now: number; limit?: number },
): CustomerRecommendations {
  const purchases =
    saleProductIds.length > 0
      ? addSaleProductsToPurchases(basis.purchases, saleProductIds.map(basis.resolveMergedProductId), now)
      : basis.purchases;
  const profile = buildPurchaseProfile(purchases, basis);
  const { items, ...ranked } = rankRecommendations({ ...basis, profile, now, limit });
  return {
    ...ranked,
    profile,
    items: items.map(({ productId, modelName, onHand, reasons }) => {
      const row = basis.catalogRowsById.get(productId);
      return {
        productId,
        modelName,
        onHand,
        reasons,
        category: row?.category ?? null,
        colorsLabel: row?.colorsLabel ?? null,
        saleSelection: basis.saleSelectionOf(productId),
      };
    }),
  };
}
