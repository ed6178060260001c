import { computeProductEarnings, type ProductEarnings } from '../../../catalog/summary/product-earnings';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { loadRecordsWhere } from '../../../store/table-readers';
import { useLiveQuery } from '../../../ui/use-live-query';

/** Null until it has been counted. */
export function useProductEarnings(variantIds: readonly string[]): ProductEarnings | null {
  // The list is made anew with every change, mostly of the same variants.
  const joinedIds = variantIds.join(' ');
  return useLiveQuery(() => loadProductEarnings(joinedIds.split(' ')), [joinedIds], null);
}

/** Revenue takes each sale whole: its discount is shared by all its lines. */
async function loadProductEarnings(variantIds: readonly string[]): Promise<ProductEarnings> {
  const pendingChanges = await loadOverlayPendingChanges();
  const ownLines = await loadRecordsWhere('saleLines', 'variantId', variantIds, pendingChanges, {
    mayBeMany: true,
  });
  const saleIds = ownLines.map(({ saleId }) => saleId);
  const [sales, saleLines] = await Promise.all([
    loadRecordsWhere('sales', 'id', saleIds, pendingChanges),
    loadRecordsWhere('saleLines', 'saleId', saleIds, pendingChanges),
  ]);
  return computeProductEarnings(new Set(variantIds), sales, saleLines);
}
