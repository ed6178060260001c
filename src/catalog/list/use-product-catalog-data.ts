import { useMemo, useState } from 'react';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { useCurrentStore } from '../../session/use-current-store';
import { useLocale } from '../../ui/LocaleProvider';
import { useLiveQuery } from '../../ui/use-live-query';
import { useLiveTodayDayKey } from '../../ui/use-live-today-day-key';
import { goodsListAhead } from '../rows/goods-list-ahead';
import { loadCatalogRecords } from '../rows/load-catalog-records';
import { buildProductCatalogData, type ProductCatalogData } from '../rows/product-catalog-data';

/**
 * Null until it has been read. Nothing of it depends on the search, the places or the sorting. The archive is read when
 * somebody may want to see it; until then the goods in use stay.
 */
export function useProductCatalogData(withArchive: boolean): ProductCatalogData | null {
  const { isOwner } = useCurrentCapabilities();
  const { locale } = useLocale();
  const today = useLiveTodayDayKey();
  const [ahead] = useState(goodsListAhead.current);
  const isAheadWanted = ahead?.isOwner === isOwner && ahead.records.today === today && !withArchive;
  const currentStore = useCurrentStore(ahead?.currentStore);
  const records = useLiveQuery(
    async () =>
      currentStore === undefined ? null : loadCatalogRecords({ currentStore, isOwner, withArchive, today }),
    [currentStore, isOwner, withArchive, today],
    isAheadWanted ? ahead.records : null,
  );
  return useMemo(
    () => records && buildProductCatalogData(records, { isOwner, locale }),
    [records, isOwner, locale],
  );
}
