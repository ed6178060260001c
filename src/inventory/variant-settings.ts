import type { LocalPendingChange } from '../domain/commands/sync-records';
import { type ProductVariant, productVariantSchema } from '../domain/records/products';
import { beginWrite } from '../session/begin-write';
import { loadOverlayPendingChanges } from '../store/overlay';
import { loadRecordsWhere } from '../store/table-readers';
import { writeChange } from '../sync/queue/write-change';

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
  const { session } = await beginWrite('canManageProducts');
  return writeChange(session, async (pendingChanges) => {
    const stored = await loadEditableVariant(variantId, pendingChanges);
    const variant = productVariantSchema.parse({ ...stored, ...change, updatedAt: Date.now() });
    return {
      commands: [{ type: 'sku.upsert', payload: { variant }, baseUpdatedAt: stored.updatedAt }],
      result: undefined,
    };
  });
}

/** The variant as the user sees it, with the changes that still wait for the server. */
export async function loadEditableVariant(
  variantId: string,
  preloadedChanges?: readonly LocalPendingChange[],
): Promise<ProductVariant> {
  const pendingChanges = preloadedChanges ?? (await loadOverlayPendingChanges());
  const [variant] = await loadRecordsWhere('productVariants', 'id', [variantId], pendingChanges);
  return requireEditableVariant(variant);
}

function requireEditableVariant(variant: ProductVariant | undefined): ProductVariant {
  if (variant === undefined) throw new Error('Позиция товара не найдена.');
  if (variant.mergedIntoVariantId) throw new Error('Объединённую позицию нельзя изменять напрямую.');
  return variant;
}
