import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { Product, ProductVariant } from '../../domain/records/products';
import { loadRecordsWhere } from '../../store/table-readers';
import type { ProductRecords } from './product-records';

/** The server refuses it when any of the rows has become another meanwhile. */
export function productSaveCommand(stored: ProductRecords, { product, variants }: ProductRecords) {
  return {
    type: 'product.save',
    payload: {
      product,
      variants,
      baseVariantUpdatedAts: Object.fromEntries(stored.variants.map(({ id, updatedAt }) => [id, updatedAt])),
    },
    baseUpdatedAt: stored.product.updatedAt,
  } as const;
}

/** The product with all its variants, merged ones too, as the user sees them. */
export async function loadEditableProduct(
  productId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<ProductRecords> {
  const { product, variants } = await loadProductWithVariants(productId, pendingChanges);
  if (!product) throw new Error('Товар не найден.');
  assertProductNotMerged(product);
  return { product, variants };
}

export async function loadProductWithVariants(
  productId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<{ product: Product | null; variants: ProductVariant[] }> {
  const [[product = null], variants] = await Promise.all([
    loadRecordsWhere('products', 'id', [productId], pendingChanges),
    loadRecordsWhere('productVariants', 'productId', [productId], pendingChanges),
  ]);
  return { product, variants };
}

function assertProductNotMerged({ mergedIntoProductId }: Product): void {
  if (mergedIntoProductId) throw new Error('Объединённый товар нельзя изменять напрямую.');
}
