import { sumByKey } from '../../domain/collections';
import type { StockMovement } from '../../domain/records/stock';
import { loadRecordsWhere } from '../../store/table-readers';
import type { CommandRequest } from '../../sync/queue/sync-command';
import type { FinalizeOptions } from './prepare-finalize';

/** Pieces that come back are for sale, also of goods that were put away as sold out. A seller can't change goods. */
export async function offerReturnedGoods(
  movements: readonly StockMovement[],
  { writer, pendingChanges }: Pick<FinalizeOptions, 'writer' | 'pendingChanges'>,
): Promise<CommandRequest[]> {
  if (writer.role === 'seller') return [];
  const pieces = sumByKey(
    movements,
    ({ variantId }) => variantId,
    ({ quantityDelta }) => quantityDelta,
    'Returned quantity',
  );
  const returnedIds = [...pieces].flatMap(([variantId, quantity]) => (quantity > 0 ? [variantId] : []));
  const variants = await loadRecordsWhere('productVariants', 'id', returnedIds, pendingChanges);
  return variants
    .filter(({ isActive, mergedIntoVariantId }) => !isActive && !mergedIntoVariantId)
    .map((variant) => ({
      type: 'sku.setActive',
      payload: { variant: { ...variant, isActive: true, updatedAt: Date.now() } },
      baseUpdatedAt: variant.updatedAt,
    }));
}
