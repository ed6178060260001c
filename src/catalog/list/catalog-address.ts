// The address of the list keeps its status, sorting and places, so that a link or the way back shows the same goods.
import type { CatalogStatusFilter } from '../rows/catalog-rows';
import type { ProductSortOption } from '../rows/product-sort';

export function parseCatalogStatusParam(value: string | null): CatalogStatusFilter {
  return value === 'archived' ? 'archived' : 'active';
}

export function withSort(address: URLSearchParams, option: ProductSortOption): URLSearchParams {
  const next = new URLSearchParams(address);
  next.set('sort', option);
  return next;
}

/** Without places the list has all products. */
export function withFilters(
  address: URLSearchParams,
  status: CatalogStatusFilter,
  locationIds: readonly string[] | null,
): URLSearchParams {
  const next = new URLSearchParams(address);
  next.delete('catalog');
  next.delete('location');
  if (status === 'archived') next.set('catalog', status);
  for (const id of locationIds ?? []) next.append('location', id);
  return next;
}
