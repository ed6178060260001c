import { toDayKey } from '../../domain/format/days';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { resolveSessionRole } from '../../session/roles';
import { loadSoldSums } from '../../store/figures/sold-sums';
import { loadStockSums } from '../../store/figures/stock-sums';
import { letGoIfLarge } from '../../store/kept-states';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { computeCurrentStoreContext } from '../../store/store-context';
import { loadAuthSession } from '../../sync/queue/sync-state';
import { untilNobodyReads } from '../../ui/use-live-query';
import { describedProducts, loadGoodsDescriptions } from '../attributes/described-products';
import { loadCatalogRecords } from './load-catalog-records';
import { prepareProductCatalogData } from './product-catalog-data';

/** Reads and counts before anybody asks, so that the first visit of the list is as quick as the next. */
export async function prepareCatalog(): Promise<void> {
  await prepareGoodsList();
  if (await isOwnersPhone()) await prepareDescriptions();
}

const isOwnersPhone = async () =>
  resolveSessionRole(await loadAuthSession(), isRemoteSyncEnabled()) === 'owner';

export async function prepareGoodsList(): Promise<void> {
  const isOwner = await isOwnersPhone();
  const pendingChanges = await loadOverlayPendingChanges();
  // On a new phone they are counted first, which takes a while. A seller's stock mostly comes from the server.
  await loadSoldSums(pendingChanges, toDayKey(Date.now()));
  if (isOwner) await loadStockSums(pendingChanges);
  const records = await loadCatalogRecords({
    currentStore: await computeCurrentStoreContext(),
    isOwner,
    withArchive: false,
  });
  await prepareProductCatalogData(records, { isOwner, locale: 'ru' });
}

/** For the tag chat, which hardly anybody opens every day: with ten years of goods they leave the memory again. */
async function prepareDescriptions(): Promise<void> {
  await untilNobodyReads();
  const { products } = await loadGoodsDescriptions();
  await letGoIfLarge(describedProducts.name, products.length);
}
