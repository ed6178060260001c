import { type ProductVariant, productVariantSchema } from '../domain/records/products';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { requireCapability } from '../session/write-guard';
import { posDatabase } from '../store/database';
import { loadOverlayPendingChanges } from '../store/overlay';
import { loadRecordsWhere } from '../store/table-readers';
import { buildSyncCommand, requireAuthSession, submitSyncCommand } from '../sync/sync-command';

/** The cost that coming receipts and sales of the variant are booked with; older lots keep theirs. */
export function setVariantUnitCost(variantId: string, unitCost: number): Promise<void> {
  return changeVariant(variantId, { defaultUnitCost: unitCost });
}

/** How many pieces a pack of the variant holds; null when that is not known. */
export function setVariantPiecesPerPack(variantId: string, piecesPerPack: number | null): Promise<void> {
  return changeVariant(variantId, { piecesPerPack });
}

async function changeVariant(
  variantId: string,
  change: Partial<Pick<ProductVariant, 'defaultUnitCost' | 'piecesPerPack'>>,
): Promise<void> {
  await requireCapability('canManageProducts');
  const changed = (variant: ProductVariant) =>
    productVariantSchema.parse({ ...variant, ...change, updatedAt: Date.now() });
  if (!isRemoteSyncEnabled()) {
    const { productVariants } = posDatabase;
    return posDatabase.transaction('rw', productVariants, async () => {
      await productVariants.put(changed(requireEditableVariant(await productVariants.get(variantId))));
    });
  }

  const expectedSession = await requireAuthSession();
  const variant = await loadEditableVariant(variantId);
  const command = await buildSyncCommand({
    type: 'sku.upsert',
    payload: { variant: changed(variant) },
    baseUpdatedAt: variant.updatedAt,
  });
  await submitSyncCommand({ command, expectedSession });
}

/** The variant as the user sees it, with the changes that still wait for the server. */
export async function loadEditableVariant(variantId: string): Promise<ProductVariant> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [variant] = await loadRecordsWhere('productVariants', 'id', [variantId], pendingChanges);
  return requireEditableVariant(variant);
}

function requireEditableVariant(variant: ProductVariant | undefined): ProductVariant {
  if (variant === undefined) throw new Error('Позиция товара не найдена.');
  if (variant.mergedIntoVariantId) throw new Error('Объединённую позицию нельзя изменять напрямую.');
  return variant;
}
