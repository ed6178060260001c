import { sumByKey } from '../../domain/collections';
import type { StockMovement } from '../../domain/records/stock';
import { loadRecordsWhere } from '../../store/table-readers';
import type { CommandRequest } from '../../sync/queue/sync-command';
import type { Change } from '../../sync/queue/write-change';
import type { FinalizeOptions } from './prepare-finalize';

/**
 * Pieces that come back are for sale, also of goods that were put away as sold out. A seller can't change goods. They come
 * first: what a change does to balances belongs to its last command.
 */
export async function withReturnedGoods(
  commands: readonly CommandRequest[],
  movements: readonly StockMovement[],
  { writer, pendingChanges }: Pick<FinalizeOptions, 'writer' | 'pendingChanges'>,
): Promise<Pick<Change<unknown>, 'commands' | 'basis'>> {
  if (writer.role === 'seller') return { commands };
  const pieces = sumByKey(
    movements,
    ({ variantId }) => variantId,
    ({ quantityDelta }) => quantityDelta,
    'Returned quantity',
  );
  const returnedIds = [...pieces].flatMap(([variantId, quantity]) => (quantity > 0 ? [variantId] : []));
  const variants = await loadRecordsWhere('productVariants', 'id', returnedIds, pendingChanges);
  const putAway = variants.filter(({ isActive, mergedIntoVariantId }) => !isActive && !mergedIntoVariantId);
  if (putAway.length === 0) return { commands };
  const offers = putAway.map(
    (variant) =>
      ({
        type: 'sku.setActive',
        payload: { variant: { ...variant, isActive: true, updatedAt: Date.now() } },
        baseUpdatedAt: variant.updatedAt,
      }) as const,
  );
  return { commands: [...offers, ...commands], basis: putAway };
}
