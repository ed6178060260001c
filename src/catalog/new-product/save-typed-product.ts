import type { ColorQuantity } from '../editing/initial-stock';
import type { ProductInput } from '../editing/product-input';
import type { ColorStockMode } from '../editing/product-records';
import {
  createProduct,
  createProductWithColorVariants,
  createProductWithInitialStock,
} from '../editing/save-product';

export interface ProductToCreate {
  productInput: ProductInput;
  stockMode: ColorStockMode;
  quantities: readonly ColorQuantity[];
  locationId: string | null;
}

export const hasStock = ({ quantities }: ProductToCreate) => quantities.some(({ quantity }) => quantity > 0);

/** Answers with the new product's id. */
export async function saveTypedProduct(product: ProductToCreate): Promise<string> {
  if (hasStock(product)) return (await createProductWithInitialStock(product)).productId;
  if (product.stockMode === 'total') return createProduct(product.productInput);
  return (await createProductWithColorVariants(product.productInput)).productId;
}
