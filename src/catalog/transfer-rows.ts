import { compareRussianTexts } from '../domain/format/collation';
import { livingVariants } from '../domain/records/merged-goods';
import {
  formatProductLabel,
  formatVariantLabel,
  normalizeSearchText,
  readVariantSizeText,
} from '../domain/records/names';
import type { Product, ProductVariant } from '../domain/records/products';
import type { StockFigures, StockSources } from '../inventory/stock-figures';
import type { TransferLineLabel, TransferRow } from '../inventory/transfer-rows';

interface CatalogGoods {
  products: readonly Product[];
  variants: readonly ProductVariant[];
}

/** What there is to move, by name. */
export function buildTransferRows({
  products,
  variants,
  locations,
  figures,
}: CatalogGoods & Pick<StockSources, 'locations'> & { figures: StockFigures }): TransferRow[] {
  const { stockByVariant, stockByLocation } = figures;
  return withProducts({ products, variants: movableVariants(variants, figures) })
    .map(({ product, variant }) => {
      const labels = transferLineLabel(product, variant);
      const searched = [product.searchText, variant.searchText, labels.productLabel, labels.variantLabel];
      return {
        ...labels,
        productId: product.id,
        category: product.category,
        searchText: normalizeSearchText(searched.join(' ')),
        totalOnHand: stockByVariant.get(variant.id) ?? 0,
        onHandByLocationId: Object.fromEntries(
          locations.map(({ id }) => [id, stockByLocation.get(variant.id)?.get(id) ?? 0]),
        ),
      };
    })
    .sort(
      (left, right) =>
        compareRussianTexts(left.productLabel, right.productLabel) ||
        compareRussianTexts(left.variantLabel, right.variantLabel),
    );
}

export function movableVariants(
  variants: readonly ProductVariant[],
  { stockByVariant }: Pick<StockFigures, 'stockByVariant'>,
): ProductVariant[] {
  return livingVariants(variants).filter(({ id, isActive }) => isActive && (stockByVariant.get(id) ?? 0) > 0);
}

/** Names also what is gone, for the lines of old lists. */
export function buildTransferLineLabels(goods: CatalogGoods): TransferLineLabel[] {
  return withProducts(goods).map(({ product, variant }) => transferLineLabel(product, variant));
}

function withProducts({ products, variants }: CatalogGoods): { product: Product; variant: ProductVariant }[] {
  const productsById = new Map(products.map((product) => [product.id, product]));
  return variants.flatMap((variant) => {
    const product = productsById.get(variant.productId);
    return product ? { product, variant } : [];
  });
}

function transferLineLabel(product: Product, variant: ProductVariant): TransferLineLabel {
  return {
    variantId: variant.id,
    productLabel: formatProductLabel(product.modelName),
    variantLabel: formatVariantLabel(variant.color, readVariantSizeText(variant)),
    piecesPerPack: variant.piecesPerPack,
  };
}
