// The goods that can still be put on the list, with what each place has of them.
import { groupBy } from '../../domain/collections';
import { sortByLocalizedLabel } from '../../domain/format/collation';
import type { StockLocation } from '../../domain/records/locations';
import { holdsEveryWord, normalizeForSearch } from '../../domain/records/names';
import type { UiLocale } from '../../domain/text/translate';
import { isTransferRouteAllowed } from '../store-locations';
import type { TransferRow } from '../transfer-rows';
import type { TransferDraftForm } from './transfer-form';
import { sumTransferQuantities } from './transfer-quantities';

export type LocationOption = Pick<StockLocation, 'id' | 'label' | 'kind'>;

export interface TransferCandidateSource extends LocationOption {
  available: number;
  /** Already on the list from there. */
  planned: number;
  availableToAdd: number;
}

export interface TransferCandidate extends TransferRow {
  sources: TransferCandidateSource[];
  plannedQuantity: number;
}

interface Routes {
  locationOptions: readonly LocationOption[];
  /** Null for an owner, who may go any way. */
  sellerStoreLocationId: string | null;
}

export function isRouteAllowedForSeller(
  from: Pick<LocationOption, 'id'>,
  to: Pick<LocationOption, 'id'>,
  sellerStoreLocationId: string | null,
): boolean {
  return isTransferRouteAllowed({
    fromLocationId: from.id,
    toLocationId: to.id,
    sellerStoreLocationId,
  });
}

/** Where all lines of the list may go. */
export function allowedTransferDestinations(
  { lines }: Pick<TransferDraftForm, 'lines'>,
  { locationOptions, sellerStoreLocationId }: Routes,
): LocationOption[] {
  const usedIds = new Set(lines.map(({ fromLocationId }) => fromLocationId));
  const isAllowed = (from: LocationOption, to: LocationOption) =>
    isRouteAllowedForSeller(from, to, sellerStoreLocationId);
  const used = locationOptions.filter(({ id }) => usedIds.has(id));
  return locationOptions.filter((to) =>
    usedIds.size === 0
      ? locationOptions.some((from) => isAllowed(from, to))
      : used.length === usedIds.size && used.every((from) => isAllowed(from, to)),
  );
}

/** Thousands of names: they are sorted and made ready once for all letters of a search. */
export function prepareTransferRows(rows: readonly TransferRow[], locale: UiLocale): TransferRow[] {
  return sortByLocalizedLabel({
    items: rows.map((row) => ({ ...row, searchText: normalizeForSearch(row.searchText) })),
    labelOf: ({ productLabel, variantLabel }) => `${productLabel} ${variantLabel}`,
    stableKeyOf: ({ variantId }) => variantId,
    locale,
  });
}

export function buildTransferCandidates(
  { lines, toLocationId }: Pick<TransferDraftForm, 'lines' | 'toLocationId'>,
  { preparedRows, locationOptions, sellerStoreLocationId }: Routes & { preparedRows: readonly TransferRow[] },
): TransferCandidate[] {
  const to = locationOptions.find(({ id }) => id === toLocationId);
  if (!to) return [];
  const sources = locationOptions.filter((from) => isRouteAllowedForSeller(from, to, sellerStoreLocationId));
  const linesByVariant = groupBy(lines, ({ variantId }) => variantId);
  return preparedRows.flatMap((row) => {
    const ofVariant = linesByVariant.get(row.variantId) ?? [];
    const stocked = sources.flatMap((source): TransferCandidateSource[] => {
      const available = row.onHandByLocationId[source.id] ?? 0;
      if (available <= 0) return [];
      const fromHere = ofVariant.filter(({ fromLocationId }) => fromLocationId === source.id);
      const planned = sumTransferQuantities(fromHere.map(({ quantity }) => quantity)) ?? 0;
      return [{ ...source, available, planned, availableToAdd: Math.max(available - planned, 0) }];
    });
    if (stocked.length === 0) return [];
    stocked.sort((left, right) => right.availableToAdd - left.availableToAdd);
    const plannedQuantity = sumTransferQuantities(stocked.map(({ planned }) => planned)) ?? 0;
    return [{ ...row, sources: stocked, plannedQuantity }];
  });
}

export function findTransferCandidates(
  candidates: readonly TransferCandidate[],
  query: string,
): readonly TransferCandidate[] {
  const wanted = normalizeForSearch(query);
  return wanted === ''
    ? candidates
    : candidates.filter(({ searchText }) => holdsEveryWord(searchText, wanted));
}
