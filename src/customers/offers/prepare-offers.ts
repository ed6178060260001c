import { loadLastSales } from '../../store/last-sales';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { loadStockSums } from '../../store/stock-sums';

/** Beforehand, or the first goods in a cart would have all sales of the shop looked through, and all stock counted. */
export async function prepareOffers(): Promise<void> {
  const pendingChanges = await loadOverlayPendingChanges();
  await loadStockSums(pendingChanges);
  await loadLastSales(pendingChanges);
}
