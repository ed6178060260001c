import { useMemo } from 'react';
import { buildProductHistory, type ProductHistory } from '../../../catalog/summary/product-history';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { loadRecordsWhere, loadVariantMovements } from '../../../store/table-readers';
import { useLiveQuery } from '../../../ui/use-live-query';
import type { ProductDetail } from './product-detail';

/**
 * Null until it has been read: after ten years a best seller has tens of thousands of movements, and his page does not
 * wait for them.
 */
export function useProductHistory({ variantIds, historyScope }: ProductDetail): ProductHistory | null {
  // The list is made anew with every change, mostly of the same variants.
  const joinedIds = variantIds.join(' ');
  const rows = useLiveQuery(
    async () => {
      const ids = joinedIds.split(' ');
      const pendingChanges = await loadOverlayPendingChanges();
      const [movements, purchaseReceipts] = await Promise.all([
        loadVariantMovements(ids, pendingChanges),
        loadRecordsWhere('purchaseReceipts', 'variantId', ids, pendingChanges),
      ]);
      return { movements, purchaseReceipts };
    },
    [joinedIds],
    null,
  );
  return useMemo(() => rows && buildProductHistory({ ...historyScope, ...rows }), [rows, historyScope]);
}
