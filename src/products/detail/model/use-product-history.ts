import { useMemo } from 'react';
import { buildProductHistory, type ProductHistory } from '../../../catalog/summary/product-history';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { loadRecordsWhere, loadVariantMovements } from '../../../store/table-readers';
import { useLiveQuery } from '../../../ui/use-live-query';
import type { ProductDetail } from './product-detail';

export interface ProductHistoryReading {
  /**
   * Null until it has been read: after ten years a best seller has tens of thousands of movements, and his page does not
   * wait for them.
   */
  history: ProductHistory | null;
  hasFailed: boolean;
}

export function useProductHistory(detail: ProductDetail | null, attempt: number): ProductHistoryReading {
  // The list is made anew with every change, mostly of the same variants.
  const joinedIds = detail?.variantIds.join(' ') ?? '';
  const loaded = useLiveQuery(
    async () =>
      joinedIds ? { attempt, rows: await loadHistoryRows(joinedIds.split(' ')).catch(() => null) } : null,
    [joinedIds, attempt],
    null,
  );
  const rows = loaded?.rows;
  const scope = detail?.historyScope;
  const history = useMemo(
    () => (rows && scope ? buildProductHistory({ ...scope, ...rows }) : null),
    [rows, scope],
  );
  return { history, hasFailed: loaded?.attempt === attempt && rows === null };
}

async function loadHistoryRows(variantIds: readonly string[]) {
  const pendingChanges = await loadOverlayPendingChanges();
  const [movements, purchaseReceipts] = await Promise.all([
    loadVariantMovements(variantIds, pendingChanges),
    loadRecordsWhere('purchaseReceipts', 'variantId', variantIds, pendingChanges),
  ]);
  return { movements, purchaseReceipts };
}
