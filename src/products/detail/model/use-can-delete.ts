/*
 * Answers live whether a product may be deleted, by taking a snapshot of its records together with
 * the pending changes and checking that no block message comes out of it.
 */
import {
  loadProductDeleteSnapshot,
  productDeleteBlockers,
  productDeleteBlockMessage,
} from '../../../catalog/editing/remove-product';
import { isRemoteSyncEnabled } from '../../../platform/run-mode';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { useLiveQuery } from '../../../ui/use-live-query';

/** Whether nothing in the books names the product yet. With a server products stay. */
export function useCanDeleteProduct(productId: string): boolean {
  return useLiveQuery(
    async () => {
      // Asked before any read, so with remote sync on no snapshot is loaded.
      if (isRemoteSyncEnabled()) return false;
      const snapshot = await loadProductDeleteSnapshot(productId, await loadOverlayPendingChanges());
      return productDeleteBlockMessage(productDeleteBlockers(snapshot)) === null;
    },
    [productId],
    false,
  );
}
