import type { LocalPendingChange } from '../domain/commands/sync-records';
import { type ProductVariant, productVariantSchema } from '../domain/records/products';
import { beginWrite } from '../session/begin-write';
import { loadMovedPieces } from '../store/figures/variant-stock';
import { loadOverlayPendingChanges } from '../store/overlay';
import { onHandOfVariant } from '../store/stock-balances';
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

/** Inactive goods are offered nowhere; what is booked of them stays. */
export function setVariantActive(variantId: string, isActive: boolean): Promise<void> {
  return changeVariant(variantId, { isActive });
}

/** Takes sold-out goods off the list, unless some have come in or gone missing since the list was drawn. */
export function archiveSoldOutVariant(variantId: string): Promise<void> {
  return changeVariant(variantId, { isActive: false }, async (pendingChanges) => {
    const movements = await loadMovedPieces([variantId], pendingChanges);
    if (onHandOfVariant(movements, variantId) !== 0) {
      throw new Error('Остаток этого товара уже не равен нулю, поэтому он остаётся в списке.');
    }
  });
}

async function changeVariant(
  variantId: string,
  change: Partial<Pick<ProductVariant, 'defaultUnitCost' | 'piecesPerPack' | 'isActive'>>,
  check?: (pendingChanges: readonly LocalPendingChange[]) => Promise<void>,
): Promise<void> {
  const { session } = await beginWrite('canManageProducts');
  return writeChange(session, async (pendingChanges) => {
    await check?.(pendingChanges);
    const stored = await loadEditableVariant(variantId, pendingChanges);
    const variant = productVariantSchema.parse({ ...stored, ...change, updatedAt: Date.now() });
    const type = change.isActive === undefined ? 'sku.upsert' : 'sku.setActive';
    return {
      commands: [{ type, payload: { variant }, baseUpdatedAt: stored.updatedAt }],
      // More may have come in since: whoever takes it off the list looks again.
      basis: change.isActive === false ? undefined : [stored],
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
  if (!variant) throw new Error('Позиция товара не найдена.');
  assertVariantNotMerged(variant);
  return variant;
}

function assertVariantNotMerged({ mergedIntoVariantId }: ProductVariant): void {
  if (mergedIntoVariantId) throw new Error('Объединённую позицию нельзя изменять напрямую.');
}
