import { type ProductVariant, productVariantSchema } from '../domain/records/products';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { requireCapability } from '../session/write-guard';
import { posDatabase } from '../store/database';
import { loadOverlayPendingChanges } from '../store/overlay';
import { loadRecordsWhere } from '../store/table-readers';
import { buildSyncCommand, requireAuthSession, submitSyncCommand } from '../sync/sync-command';

/** The cost that coming receipts and sales of the variant are booked with; older lots keep theirs. */
export async function setVariantUnitCost(variantId: string, unitCost: number): Promise<void> {
  await requireCapability('canManageProducts');
  if (!isRemoteSyncEnabled()) {
    const { productVariants } = posDatabase;
    return posDatabase.transaction('rw', productVariants, async () => {
      const variant = requireEditableVariant(await productVariants.get(variantId));
      await productVariants.put(withUnitCost(variant, unitCost));
    });
  }

  const expectedSession = await requireAuthSession();
  const variant = await loadEditableVariant(variantId);
  const command = await buildSyncCommand({
    type: 'sku.upsert',
    payload: { variant: withUnitCost(variant, unitCost) },
    baseUpdatedAt: variant.updatedAt,
  });
  await submitSyncCommand({ command, expectedSession });
}

function withUnitCost(variant: ProductVariant, defaultUnitCost: number): ProductVariant {
  return productVariantSchema.parse({ ...variant, defaultUnitCost, updatedAt: Date.now() });
}

/** The variant as the user sees it, with the changes that still wait for the server. */
export async function loadEditableVariant(variantId: string): Promise<ProductVariant> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [variant] = await loadRecordsWhere('productVariants', 'id', [variantId], pendingChanges);
  return requireEditableVariant(variant);
}

function requireEditableVariant(variant: ProductVariant | undefined): ProductVariant {
  if (variant === undefined) throw new Error('Позиция товара не найдена.');
  assertVariantNotMerged(variant);
  return variant;
}

export function assertVariantNotMerged({
  mergedIntoVariantId,
}: Pick<ProductVariant, 'mergedIntoVariantId'>): void {
  if (mergedIntoVariantId) throw new Error('Объединённую позицию нельзя изменять напрямую.');
}
