import { loadLastSales } from '../../store/figures/last-sales';
import { loadStockSums } from '../../store/figures/stock-sums';
import { loadOverlayPendingChanges } from '../../store/overlay';

/** Beforehand, or the first goods in a cart would have all sales of the shop looked through, and all stock counted. */
export async function prepareOffers(): Promise<void> {
  const pendingChanges = await loadOverlayPendingChanges();
  await loadStockSums(pendingChanges);
  await loadLastSales(pendingChanges);
}
