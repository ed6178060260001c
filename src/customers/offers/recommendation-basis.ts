import { buildCatalogRows, type CatalogRow } from '../../catalog/rows/catalog-rows';
import { groupVariantsByProduct } from '../../catalog/variant-labels';
import { byId, groupBy } from '../../domain/collections';
import { filterToCurrentStore } from '../../store/store-scope';
import {
  type CustomerPurchase,
  canonicalProductFinder,
  lastSaleTimeByProduct,
  summarizeCustomerPurchases,
} from './customer-purchases';
import type { RecommendationRecords, RecommendationRequest } from './load-recommendation-records';
import type { RankingInput } from './rank-recommendations';
import { pickSaleSelection, type SaleSelection } from './sale-selection';

/** All that offers follow from but the cart, which changes with every tap. */
export interface RecommendationBasis
  extends Omit<RankingInput, 'profile' | 'now' | 'limit'>,
    Pick<RecommendationRequest, 'customerId'> {
  purchases: readonly CustomerPurchase[];
  catalogRowsById: ReadonlyMap<string, CatalogRow>;
  resolveMergedProductId: (productId: string) => string;
  saleSelectionOf: (productId: string) => SaleSelection | null;
}

export function buildRecommendationBasis({
  request: { customerId, forSale },
  elsewhere,
  seasonSellingMonths,
  ...records
}: RecommendationRecords): RecommendationBasis {
  const { products, variants, sales, saleLines, movements } = records;
  const here = filterToCurrentStore({
    ...records,
    stockMovements: movements,
    payments: [],
    paymentAllocations: [],
    expenses: [],
  });
  const catalogRows = buildCatalogRows({
    ...records,
    movements: records.stockScope === 'current-store' ? here.stockMovements : movements,
    sales: here.sales,
    saleLines: here.saleLines,
    query: '',
    statusFilter: 'active',
  });
  const { productOfVariant, resolveMergedProductId } = canonicalProductFinder(products, variants);
  const productsById = byId(products);
  const variantsByProduct = groupVariantsByProduct(variants);
  const unmerged = variants.filter(({ mergedIntoVariantId }) => !mergedIntoVariantId);
  const variantsByCanonicalProduct = groupBy(unmerged, ({ productId }) => resolveMergedProductId(productId));
  return {
    customerId,
    productsById,
    variantsOf: (productId) => variantsByCanonicalProduct.get(productId) ?? [],
    catalogRowsById: byId(catalogRows),
    stockRows: forSale
      ? catalogRows.map((row) => ({ ...row, totalOnHand: row.storeOnHand + row.warehouseOnHand }))
      : catalogRows,
    lastSoldAtByProductId: lastSaleTimeByProduct({ ...here, productOfVariant }),
    purchases: customerId
      ? summarizeCustomerPurchases({
          customerId,
          sales: [...sales, ...elsewhere.sales],
          saleLines: [...saleLines, ...elsewhere.saleLines],
          productOfVariant,
        })
      : [],
    seasonSellingMonths,
    resolveMergedProductId,
    saleSelectionOf(productId) {
      const product = productsById.get(productId);
      return product ? pickSaleSelection(product, variantsByProduct.get(productId) ?? []) : null;
    },
  };
}
