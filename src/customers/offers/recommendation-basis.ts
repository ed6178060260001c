import { type CatalogRow, indexCatalogRows, type KeptCatalogRows } from '../../catalog/rows/catalog-rows';
import { soldQuantities } from '../../catalog/rows/sold-quantities';
import { groupVariantsByProduct } from '../../catalog/variant-labels';
import { byId, groupBy } from '../../domain/collections';
import { livingProducts, livingVariants } from '../../domain/records/merged-goods';
import { resolveStockSources } from '../../inventory/stock-figures';
import { pause } from '../../platform/idle';
import { isSoldIn } from '../../store/figures/sold-sums';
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

/** After a sale only the goods sold are described anew. */
const keptRows: KeptCatalogRows = new Map();

/** Describes thousands of goods, so it lets the phone answer taps between its steps. */
export async function buildRecommendationBasis({
  request: { customerId, forSale },
  elsewhere,
  seasonSellingMonths,
  ...records
}: RecommendationRecords): Promise<RecommendationBasis> {
  const { products, variants, sales, saleLines, currentStoreContext: store } = records;
  const figures = resolveStockSources(records);
  await pause();
  const sold = soldQuantities({ ...records, store });
  await pause();
  const catalogRows = indexCatalogRows({ ...records, figures, sold }, keptRows).map(({ row }) => row);
  await pause();
  const { productOfVariant, resolveMergedProductId } = canonicalProductFinder(products, variants);
  const soldHere = records.lastSales.filter((sale) => isSoldIn(store, sale));
  const purchases = customerId
    ? summarizeCustomerPurchases({
        customerId,
        sales: [...sales, ...elsewhere.sales],
        saleLines: [...saleLines, ...elsewhere.saleLines],
        productOfVariant,
      })
    : [];
  const productsById = byId(livingProducts(products));
  const variantsByProduct = groupVariantsByProduct(variants);
  const variantsByCanonicalProduct = groupBy(livingVariants(variants), ({ productId }) =>
    resolveMergedProductId(productId),
  );
  return {
    customerId,
    productsById,
    variantsOf: (productId) => variantsByCanonicalProduct.get(productId) ?? [],
    catalogRowsById: byId(catalogRows),
    stockRows: forSale
      ? catalogRows.map((row) => ({ ...row, totalOnHand: row.storeOnHand + row.warehouseOnHand }))
      : catalogRows,
    lastSoldAtByProductId: lastSaleTimeByProduct(soldHere, productOfVariant),
    purchases,
    seasonSellingMonths,
    resolveMergedProductId,
    saleSelectionOf(productId) {
      const product = productsById.get(productId);
      return product ? pickSaleSelection(product, variantsByProduct.get(productId) ?? []) : null;
    },
  };
}
