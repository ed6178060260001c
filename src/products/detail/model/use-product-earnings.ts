import { loadEverSoldGoods } from '../../../accounting/report/sold-goods';
import { computeProductEarnings, type ProductEarnings } from '../../../catalog/summary/product-earnings';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { useLiveQuery } from '../../../ui/use-live-query';

/** Null until it has been counted. */
export function useProductEarnings(variantIds: readonly string[]): ProductEarnings | null {
  // The list is made anew with every change, mostly of the same variants.
  const joinedIds = variantIds.join(' ');
  return useLiveQuery(
    async () => {
      const goods = await loadEverSoldGoods(await loadOverlayPendingChanges());
      return computeProductEarnings(new Set(joinedIds.split(' ')), goods);
    },
    [joinedIds],
    null,
  );
}
