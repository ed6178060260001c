import { useMemo } from 'react';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { useCurrentStore } from '../../session/use-current-store';
import { useLocale } from '../../ui/LocaleProvider';
import { useLiveQuery } from '../../ui/use-live-query';
import { useLiveTodayDayKey } from '../../ui/use-live-today-day-key';
import { loadCatalogRecords } from '../rows/load-catalog-records';
import { buildProductCatalogData, type ProductCatalogData } from '../rows/product-catalog-data';

/** Null until it has been read. Nothing of it depends on the search, the filters or the sorting. */
export function useProductCatalogData(): ProductCatalogData | null {
  const { isOwner } = useCurrentCapabilities();
  const { locale } = useLocale();
  const today = useLiveTodayDayKey();
  const currentStore = useCurrentStore();
  const records = useLiveQuery(
    async () => (currentStore === undefined ? null : loadCatalogRecords(currentStore, isOwner, today)),
    [currentStore, isOwner, today],
    null,
  );
  return useMemo(
    () => records && buildProductCatalogData(records, { isOwner, locale }),
    [records, isOwner, locale],
  );
}
