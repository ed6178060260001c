import { type ProductVariant, productVariantSchema } from '../domain/records/products';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { requireCapability } from '../session/write-guard';
import { posDatabase } from '../store/database';
import { buildSyncCommand, requireAuthSession, submitSyncCommand } from '../sync/sync-command';
import { assertVariantNotMerged, loadEditableVariant } from './set-variant-unit-cost';

/** How many pieces a pack of the variant holds; null when that is not known. */
export async function setVariantPiecesPerPack(
  variantId: string,
  piecesPerPack: number | null,
): Promise<void> {
  await requireCapability('canManageProducts');
  if (!isRemoteSyncEnabled()) {
    const { productVariants } = posDatabase;
    return posDatabase.transaction('rw', productVariants, async () => {
      const variant = await productVariants.get(variantId);
      if (variant === undefined) throw new Error('Позиция товара не найдена.');
      assertVariantNotMerged(variant);
      await productVariants.put(withPackSize(variant, piecesPerPack));
    });
  }

  const expectedSession = await requireAuthSession();
  const variant = await loadEditableVariant(variantId);
  const command = await buildSyncCommand({
    type: 'sku.upsert',
    payload: { variant: withPackSize(variant, piecesPerPack) },
    baseUpdatedAt: variant.updatedAt,
  });
  await submitSyncCommand({ command, expectedSession });
}

function withPackSize(variant: ProductVariant, piecesPerPack: number | null): ProductVariant {
  return productVariantSchema.parse({ ...variant, piecesPerPack, updatedAt: Date.now() });
}
