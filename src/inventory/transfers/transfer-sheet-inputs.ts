// What the sheet of transfer lists is opened with: a seller only moves goods into his store or out of it.
import type { StockLocation } from '../../domain/records/locations';
import type { StockOverviewStore } from '../../domain/records/projections';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import type { TransferDraft, TransferDraftLine } from '../../domain/records/transfer-drafts';
import { isInCurrentStore } from '../../store/store-scope';
import { isTransferRouteAllowed, visibleStockLocations } from '../store-locations';
import type { TransferRow } from '../transfer-rows';

export interface TransferSheetSources {
  rows: readonly TransferRow[];
  transferDrafts: readonly TransferDraft[];
  /** All that the catalogue counts stock at, in the order of the current store. */
  locations: readonly StockLocation[];
  stores: readonly StockOverviewStore[];
  currentStoreContext: Pick<LocalCurrentStoreContext, 'storeId' | 'source'> | null;
  /** The built-in one where the current store has none. */
  currentStoreLocationId: string;
  isSeller: boolean;
  currentStoreSuffix: string;
}

export interface TransferSheetInputs {
  drafts: TransferDraft[];
  historyDrafts: TransferDraft[];
  historyLocations: readonly StockLocation[];
  /** Where a list may fetch from and bring to. */
  locationOptions: readonly StockLocation[];
  /** Empty where there is no such place. */
  defaultFromLocationId: string;
  defaultToLocationId: string;
}

export function transferSheetInputs(sources: TransferSheetSources): TransferSheetInputs {
  const locationOptions = visibleStockLocations(sources);
  return {
    drafts: openDrafts(sources, locationOptions),
    historyDrafts: closedDrafts(sources),
    historyLocations: nameByStores(sources),
    locationOptions,
    ...proposeRoute(sources, locationOptions),
  };
}

/** Nothing to move and nothing to look back at. */
export function isTransferDisabled({
  hasGoods,
  ...sources
}: Omit<TransferSheetSources, 'rows'> & { hasGoods: boolean }): boolean {
  const options = visibleStockLocations(sources);
  const isAllowed = routeRuleOf(sources);
  const hasRoute = options.some((from) => options.some((to) => isAllowed(from.id, to.id)));
  return !(hasGoods && hasRoute) && closedDrafts(sources).length === 0;
}

function routeRuleOf({
  isSeller,
  currentStoreLocationId,
}: Pick<TransferSheetSources, 'isSeller' | 'currentStoreLocationId'>) {
  const sellerStoreLocationId = isSeller ? currentStoreLocationId : null;
  return (fromLocationId: string, toLocationId: string) =>
    isTransferRouteAllowed({ fromLocationId, toLocationId, sellerStoreLocationId });
}

/** From a warehouse that has something, into the store. */
function proposeRoute(
  { rows, isSeller, currentStoreLocationId }: TransferSheetSources,
  options: readonly StockLocation[],
): Pick<TransferSheetInputs, 'defaultFromLocationId' | 'defaultToLocationId'> {
  const isCurrentStore = ({ id }: StockLocation) => id === currentStoreLocationId;
  const candidates = isSeller
    ? [...options.filter((option) => !isCurrentStore(option)), ...options.filter(isCurrentStore)]
    : options;
  const stocked = candidates.filter(({ id }) => rows.some((row) => (row.onHandByLocationId[id] ?? 0) > 0));
  const from = stocked.find(({ kind }) => kind === 'warehouse-container') ?? stocked[0] ?? candidates[0];
  const destinations = options.filter((option) => option !== from);
  const to = destinations.find(isCurrentStore) ?? destinations[0];
  return { defaultFromLocationId: from?.id ?? '', defaultToLocationId: to?.id ?? '' };
}

function openDrafts(sources: TransferSheetSources, options: readonly StockLocation[]): TransferDraft[] {
  const optionIds = new Set(options.map(({ id }) => id));
  const isAllowed = routeRuleOf(sources);
  const isOpenTo = ({ fromLocationId: from, toLocationId: to }: TransferDraftLine) =>
    optionIds.has(from) && optionIds.has(to) && isAllowed(from, to);
  return sources.transferDrafts
    .filter(
      (draft) =>
        draft.status === 'draft' &&
        !draft.deletedAt &&
        isInCurrentStore(draft, sources.currentStoreContext) &&
        (!sources.isSeller || (draft.lines.length > 0 && draft.lines.every(isOpenTo))),
    )
    .sort((left, right) => right.updatedAt - left.updatedAt);
}

/** An owner sees those of all stores, a seller what touched his own, whoever moved it. */
function closedDrafts({
  transferDrafts,
  currentStoreContext,
  currentStoreLocationId,
  isSeller,
}: Omit<TransferSheetSources, 'rows'>): TransferDraft[] {
  const touchesStore = ({ fromLocationId, toLocationId }: TransferDraftLine) =>
    fromLocationId === currentStoreLocationId || toLocationId === currentStoreLocationId;
  const concernsSeller = (draft: TransferDraft) =>
    (isInCurrentStore(draft, currentStoreContext) && draft.lines.every(touchesStore)) ||
    (draft.status === 'completed' && draft.lines.some(touchesStore));
  const closedAt = ({ completedAt, updatedAt }: TransferDraft) => completedAt ?? updatedAt;
  return transferDrafts
    .filter((draft) => draft.status !== 'draft' && !draft.deletedAt && (!isSeller || concernsSeller(draft)))
    .sort((left, right) => closedAt(right) - closedAt(left));
}

/** Old lists also name stores that are closed by now. */
function nameByStores({ locations, stores }: TransferSheetSources): StockLocation[] {
  const names = new Map(stores.map((store) => [store.primaryStockLocationId, store.name]));
  return locations.map((location) => ({ ...location, label: names.get(location.id) ?? location.label }));
}
