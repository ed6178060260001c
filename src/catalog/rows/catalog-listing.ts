import { sumSafeIntegers } from '../../domain/format/integers';
import {
  type CatalogRow,
  type CatalogStatusFilter,
  type SearchableCatalogRow,
  searchCatalogRows,
} from './catalog-rows';
import { type ProductSortOption, sortCatalogRows } from './product-sort';

/** The list as it is shown. */
export interface CatalogListing {
  rows: readonly CatalogRow[];
  /** Pieces at the chosen places; null while none are chosen. */
  selectedOnHand: ReadonlyMap<string, number> | null;
  totalOnHand: number;
}

export interface CatalogIndex {
  rows: readonly SearchableCatalogRow[];
  /** In the order of the names as the language has it; only some lists ask for it. */
  rowsByName: () => readonly SearchableCatalogRow[];
}

export function listCatalogRows(
  index: CatalogIndex,
  {
    query,
    statusFilter,
    selectedLocationIds,
    sortOption,
  }: {
    query: string;
    statusFilter: CatalogStatusFilter;
    selectedLocationIds: readonly string[] | null;
    sortOption: ProductSortOption;
  },
): CatalogListing {
  const isAlphabetical = sortOption === 'name' && query.trim() === '';
  const found = searchCatalogRows(isAlphabetical ? index.rowsByName() : index.rows, query, statusFilter);
  const { rows, selectedOnHand } = filterRowsBySelectedLocations(
    found.map(({ row }) => row),
    selectedLocationIds,
  );
  return {
    rows: sortCatalogRows(rows, sortOption, selectedOnHand ?? undefined),
    selectedOnHand,
    totalOnHand: sumSafeIntegers(
      rows.map(({ id, totalOnHand }) => selectedOnHand?.get(id) ?? totalOnHand),
      'Catalog stock total',
    ),
  };
}

function filterRowsBySelectedLocations(
  rows: readonly CatalogRow[],
  selectedLocationIds: readonly string[] | null,
): Pick<CatalogListing, 'rows' | 'selectedOnHand'> {
  if (selectedLocationIds === null) return { rows, selectedOnHand: null };
  const selectedOnHand = new Map(
    rows.map(({ id, onHandByLocationId }) => [
      id,
      sumSafeIntegers(
        selectedLocationIds.map((locationId) => onHandByLocationId[locationId] ?? 0),
        'Selected catalog locations on-hand quantity',
      ),
    ]),
  );
  return { rows: rows.filter(({ id }) => (selectedOnHand.get(id) ?? 0) > 0), selectedOnHand };
}
