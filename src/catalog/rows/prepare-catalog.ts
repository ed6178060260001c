import { toDayKey } from '../../domain/format/days';
import { loadSoldSums } from '../../store/figures/sold-sums';
import { loadStockSums } from '../../store/figures/stock-sums';
import { letGoIfLarge } from '../../store/kept-states';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { untilNobodyReads } from '../../ui/use-live-query';
import { describedProducts, loadGoodsDescriptions } from '../attributes/described-products';
import { goodsListAhead, isOwnersPhone } from './goods-list-ahead';
import { describeGoodsAhead, prepareProductCatalogData } from './product-catalog-data';

/** Reads and counts before anybody asks, so that the first visit of the list is as quick as the next. */
export async function prepareCatalog(): Promise<void> {
  await prepareGoodsList();
  if (await isOwnersPhone()) await prepareDescriptions();
}

export async function prepareGoodsList(): Promise<void> {
  const pendingChanges = await loadOverlayPendingChanges();
  // On a new phone they are counted first, which takes a while. A seller's stock mostly comes from the server.
  await loadSoldSums(pendingChanges, toDayKey(Date.now()));
  if (await isOwnersPhone()) await loadStockSums(pendingChanges);
  const { records, isOwner } = await goodsListAhead.renew();
  await describeGoodsAhead(records, isOwner);
  await prepareProductCatalogData(records, { isOwner, locale: 'ru' });
}

/** For the tag chat, which hardly anybody opens every day: with ten years of goods they leave the memory again. */
async function prepareDescriptions(): Promise<void> {
  await untilNobodyReads();
  const { products } = await loadGoodsDescriptions();
  await letGoIfLarge(describedProducts.name, products.length);
}
