import { useSearchParams } from 'react-router';
import { useOptionalSyncContext } from '../../session/SyncProvider';
import type { CatalogStatusFilter } from '../rows/catalog-rows';
import {
  type ProductSortOption,
  parseSortParam,
  productSortStorageKey,
  readStoredSortOption,
  storeSortOption,
} from '../rows/product-sort';
import { parseCatalogStatusParam, withFilters, withSort } from './catalog-address';

/** What the user has asked for; it stands in the address, and his last sorting on the device as well. */
export interface ListChoice {
  statusFilter: CatalogStatusFilter;
  /** As the address names them; there may be no such place any more. */
  namedLocationIds: readonly string[];
  sortOption: ProductSortOption;
  setFilters: (status: CatalogStatusFilter, locationIds: readonly string[] | null) => void;
  setSortOption: (option: ProductSortOption) => void;
}

export function useListChoice(): ListChoice {
  const [address, setAddress] = useSearchParams();
  const user = useOptionalSyncContext()?.session?.user;
  const storageKey = productSortStorageKey({
    surface: 'mobile-products',
    businessId: user?.businessId,
    userId: user?.id,
  });
  return {
    statusFilter: parseCatalogStatusParam(address.get('catalog')),
    namedLocationIds: address.getAll('location'),
    sortOption: parseSortParam(address.get('sort')) ?? readStoredSortOption(storageKey),
    setFilters: (status, locationIds) =>
      setAddress(withFilters(address, status, locationIds), { replace: true }),
    setSortOption(option) {
      storeSortOption(storageKey, option);
      setAddress(withSort(address, option), { replace: true });
    },
  };
}
