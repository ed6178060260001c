// Two ways out of the catalogue: for good, while nothing in the books names the product, or into the archive.
import { loadOpenSaleDrafts } from '../../accounting/drafts/draft-store';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { livingVariants } from '../../domain/records/merged-goods';
import { productSchema, productVariantSchema } from '../../domain/records/products';
import { beginWrite } from '../../session/begin-write';
import { loadVariantStock } from '../../store/figures/variant-stock';
import {
  loadLocalTransferDrafts,
  loadLocalWarehouseMapLevels,
  loadRecordsWhere,
  loadRecordsWhereEither,
  loadStockAvailabilityProjections,
} from '../../store/table-readers';
import { writeChange } from '../../sync/queue/write-change';
import { mapLevelHoldsVariant } from './merge-records';
import type { ProductRecords } from './product-records';
import { loadEditableProduct, loadProductWithVariants, productSaveCommand } from './stored-product';

export async function deleteProduct(productId: string): Promise<void> {
  const { session } = await beginWrite('canManageProducts');
  return writeChange(session, async (pendingChanges) => {
    const snapshot = await loadProductDeleteSnapshot(productId, pendingChanges);
    assertProductDeletable(snapshot);
    const variantIds = snapshot.variants.map(({ id }) => id);
    return { commands: [{ type: 'product.delete', payload: { productId, variantIds } }], result: undefined };
  });
}

export type ProductDeleteSnapshot = Awaited<ReturnType<typeof loadProductDeleteSnapshot>>;

/** The product with everything that names it or one of its variants. */
export async function loadProductDeleteSnapshot(
  productId: string,
  pendingChanges: readonly LocalPendingChange[],
) {
  const { product, variants } = await loadProductWithVariants(productId, pendingChanges);
  const variantIds = variants.map(({ id }) => id);
  const ownIds = new Set(variantIds);
  const hasLineOfProduct = ({ lines }: { lines: readonly { variantId: string }[] }) =>
    lines.some(({ variantId }) => ownIds.has(variantId));
  const [
    productAliases,
    variantAliases,
    openSaleDrafts,
    transferDrafts,
    saleLines,
    { stockLots, stockMovements },
    purchaseLines,
    purchaseReceipts,
    procurementCorrections,
    stockAvailabilityProjections,
    warehouseMapLevels,
  ] = await Promise.all([
    loadRecordsWhere('products', 'mergedIntoProductId', [productId], pendingChanges),
    loadRecordsWhere('productVariants', 'mergedIntoVariantId', variantIds, pendingChanges),
    loadOpenSaleDrafts(),
    loadLocalTransferDrafts(pendingChanges),
    loadRecordsWhere('saleLines', 'variantId', variantIds, pendingChanges),
    loadVariantStock(variantIds, pendingChanges),
    loadRecordsWhereEither(
      'purchaseLines',
      { linkedVariantId: variantIds, linkedProductId: [productId] },
      pendingChanges,
    ),
    loadRecordsWhereEither(
      'purchaseReceipts',
      { variantId: variantIds, productId: [productId] },
      pendingChanges,
    ),
    loadRecordsWhere('procurementCorrections', 'variantId', variantIds, pendingChanges),
    loadStockAvailabilityProjections(pendingChanges, variantIds),
    loadLocalWarehouseMapLevels(pendingChanges),
  ]);
  return {
    product,
    variants,
    productAliases,
    variantAliases,
    // A sold cart is found by the lines of its sale.
    saleDrafts: openSaleDrafts.filter(hasLineOfProduct),
    transferDrafts: transferDrafts.filter(hasLineOfProduct),
    saleLines,
    stockLots,
    stockMovements,
    purchaseLines,
    purchaseReceipts,
    procurementCorrections,
    stockAvailabilityProjections,
    warehouseMapLevels: warehouseMapLevels.filter((level) => mapLevelHoldsVariant(level, ownIds)),
  };
}

/** What keeps a product, in the order in which it is told. */
const blockMessages = {
  productIsMergeAlias: 'Нельзя удалить служебную запись объединённого товара.',
  hasProductAliases: 'Нельзя удалить основной товар, пока на него ссылается объединённая позиция.',
  hasVariantAliases: 'Нельзя удалить основную позицию, пока на неё ссылается объединённая позиция.',
  hasSaleDrafts: 'Нельзя удалить товар — он используется в черновике продажи.',
  hasTransferDrafts: 'Нельзя удалить товар — он используется в списке переноса.',
  hasSaleLines: 'Нельзя удалить товар — у него есть история продаж.',
  hasStockLots: 'Нельзя удалить товар — у него есть складские партии.',
  hasStockMovements: 'Нельзя удалить товар — у него есть движения по остаткам.',
  hasPurchases: 'Нельзя удалить товар — у него есть история закупок.',
  hasStockAvailabilityProjections:
    'Нельзя удалить товар — для него существует проекция остатка. Обновите данные или архивируйте товар.',
  hasWarehouseMapLevels: 'Нельзя удалить товар — он отмечен на карте склада. Сначала уберите его из карты.',
};
const blockersInOrder = Object.keys(blockMessages) as (keyof typeof blockMessages)[];

export type ProductDeleteBlockers = Record<'productExists' | keyof typeof blockMessages, boolean>;

export function productDeleteBlockers(snapshot: ProductDeleteSnapshot): ProductDeleteBlockers {
  const { product, purchaseLines, purchaseReceipts, procurementCorrections } = snapshot;
  const has = (...lists: (readonly unknown[])[]) => lists.some((rows) => rows.length > 0);
  return {
    productExists: product !== null,
    productIsMergeAlias: Boolean(product?.mergedIntoProductId),
    hasProductAliases: has(snapshot.productAliases),
    hasVariantAliases: has(snapshot.variantAliases),
    hasSaleDrafts: has(snapshot.saleDrafts),
    hasTransferDrafts: has(snapshot.transferDrafts),
    hasSaleLines: has(snapshot.saleLines),
    hasStockLots: has(snapshot.stockLots),
    hasStockMovements: has(snapshot.stockMovements),
    hasPurchases: has(purchaseLines, purchaseReceipts, procurementCorrections),
    hasStockAvailabilityProjections: has(snapshot.stockAvailabilityProjections),
    hasWarehouseMapLevels: has(snapshot.warehouseMapLevels),
  };
}

/** Null when the product may be deleted. */
export function productDeleteBlockMessage(blockers: ProductDeleteBlockers): string | null {
  if (!blockers.productExists) return 'Товар не найден.';
  const first = blockersInOrder.find((name) => blockers[name]);
  return first ? blockMessages[first] : null;
}

function assertProductDeletable(snapshot: ProductDeleteSnapshot): void {
  const message = productDeleteBlockMessage(productDeleteBlockers(snapshot));
  if (message !== null) throw new Error(message);
}

/** Only in the demo: the server knows no archive of whole products. */
export async function archiveProduct(productId: string): Promise<void> {
  const { session } = await beginWrite('canManageProducts');
  if (session) throw new Error('Архивирование товара в общей базе пока недоступно.');
  return writeChange(session, async (pendingChanges) => {
    const stored = await loadEditableProduct(productId, pendingChanges);
    return {
      commands: [productSaveCommand(stored, buildArchivedProduct(stored, Date.now()))],
      result: undefined,
    };
  });
}

/** Answers with the variants that change. */
function buildArchivedProduct({ product, variants }: ProductRecords, now: number): ProductRecords {
  const own = livingVariants(variants);
  if (own.length === 0) throw new Error('Не удалось найти учетные позиции товара.');
  const active = own.filter(({ isActive }) => isActive);
  if (active.length === 0) throw new Error('Товар уже находится в архиве.');
  return {
    product: productSchema.parse({ ...product, updatedAt: now }),
    variants: active.map((variant) =>
      productVariantSchema.parse({ ...variant, isActive: false, updatedAt: now }),
    ),
  };
}
