import { loadLastSales } from '../../store/last-sales';
import { loadOverlayPendingChanges } from '../../store/overlay';

/** Beforehand, or the first goods in a cart would have all sales of the shop looked through. */
export async function prepareOffers(): Promise<void> {
  await loadLastSales(await loadOverlayPendingChanges());
}
