import { loadOpenSaleDrafts } from '../../accounting/drafts/draft-store';
import type { ProductMergePayload } from '../../domain/commands/catalog-commands';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { beginWrite } from '../../session/begin-write';
import { loadOverlayPendingChanges } from '../../store/overlay';
import {
  loadLocalTransferDrafts,
  loadLocalWarehouseMapLevels,
  loadRecordsWhere,
} from '../../store/table-readers';
import { writeChange } from '../../sync/queue/write-change';
import { changesColors, type ProductMergeInputs, planProductMerge } from './merge-records';
import { hasStockBalance } from './merge-stock';

/**
 * Joins two cards of the same goods, and answers with the id of the product that remains: the duplicate itself when it is
 * the one that has stock.
 */
export async function mergeProducts(sourceProductId: string, targetProductId: string): Promise<string> {
  const { session } = await beginWrite('canManageProducts');
  if (sourceProductId === targetProductId) {
    throw new Error('Нужно выбрать другой основной товар для слияния.');
  }
  return writeChange(session, async (pendingChanges) => {
    const planned = await prepareProductMerge(sourceProductId, targetProductId, pendingChanges);
    // An open cart belongs to one phone, which sells merged goods as the main product by itself. From the server it would
    // come to all the others, and come back where it has been removed.
    const payload = session ? { ...planned, updatedSaleDrafts: [] } : planned;
    return {
      commands: [{ type: 'product.merge', payload, baseUpdatedAt: payload.sourceBaseUpdatedAt ?? null }],
      result: payload.targetProduct.id,
    };
  });
}

/** Why the two can't be joined as they are now, or null. */
export async function findMergeRefusal(sourceProductId: string, targetProductId: string): Promise<unknown> {
  try {
    await prepareProductMerge(sourceProductId, targetProductId, await loadOverlayPendingChanges());
    return null;
  } catch (refusal) {
    return refusal;
  }
}

async function prepareProductMerge(
  sourceProductId: string,
  targetProductId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<ProductMergePayload> {
  const chosen = await loadProductMergeInputs(sourceProductId, targetProductId, pendingChanges);
  const isReversed = chosen.sourceVariants.length === 1 && hasStockBalance(chosen.stockMovements);
  if (!isReversed && !changesColors(chosen)) return planProductMerge(chosen, Date.now());

  const reversed = await loadProductMergeInputs(targetProductId, sourceProductId, pendingChanges);
  const [wanted, other] = isReversed ? [reversed, chosen] : [chosen, reversed];
  // A card that counts several colours together can take in black pieces, while a white one can't.
  const mustTurnRound =
    changesColors(wanted) && !changesColors(other) && other.sourceProductAliases.length === 0;
  return planProductMerge(mustTurnRound ? other : wanted, Date.now());
}

async function loadProductMergeInputs(
  sourceProductId: string,
  targetProductId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<ProductMergeInputs> {
  const productIds = [sourceProductId, targetProductId];
  const [products, sourceProductAliases, variants] = await Promise.all([
    loadRecordsWhere('products', 'id', productIds, pendingChanges),
    loadRecordsWhere('products', 'mergedIntoProductId', [sourceProductId], pendingChanges),
    loadRecordsWhere('productVariants', 'productId', productIds, pendingChanges),
  ]);
  const [sourceProduct, targetProduct] = productIds.map((id) => products.find((row) => row.id === id));
  if (!sourceProduct || !targetProduct) throw new Error('Один из товаров для слияния не найден.');

  const sourceVariants = variants.filter(({ productId }) => productId === sourceProductId);
  const sourceVariantIds = sourceVariants.map(({ id }) => id);
  const [stockLots, stockMovements, openSaleDrafts, transferDrafts, warehouseMapLevels] = await Promise.all([
    loadRecordsWhere('stockLots', 'variantId', sourceVariantIds, pendingChanges),
    loadRecordsWhere('stockMovements', 'variantId', sourceVariantIds, pendingChanges),
    loadOpenSaleDrafts(),
    loadLocalTransferDrafts(pendingChanges),
    loadLocalWarehouseMapLevels(pendingChanges),
  ]);
  return {
    sourceProduct,
    sourceProductAliases,
    sourceVariants,
    targetProduct,
    targetVariants: variants.filter(({ productId }) => productId === targetProductId),
    openSaleDrafts,
    transferDrafts,
    warehouseMapLevels,
    stockLots,
    stockMovements,
  };
}
