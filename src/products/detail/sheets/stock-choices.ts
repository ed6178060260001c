// What the stock sheets of a product offer to choose from, and what they begin with.
import { labelCatalogLocations, stockEntryLocations } from '../../../catalog/list/catalog-location-options';
import type { ProductVariantRow } from '../../../catalog/summary/product-detail-summary';
import { findStoreLocation, type LocationKind } from '../../../domain/records/locations';
import type { UiLocale } from '../../../domain/text/translate';
import { isPickableStockLocation } from '../../../inventory/store-locations';
import type { ProductDetail } from '../model/product-detail';

export interface StockPlace {
  id: string;
  label: string;
  kind: LocationKind;
}

export type StockVariant = Pick<
  ProductVariantRow,
  'id' | 'color' | 'sizeRangeText' | 'variantLabel' | 'onHandByLocationId'
>;

export interface StockChoices {
  /** Those in use. */
  variants: readonly StockVariant[];
  /** Where goods are received and counted: the current store and the warehouses. */
  ownPlaces: readonly StockPlace[];
  /** Between which goods are carried. */
  allPlaces: readonly StockPlace[];
  /** Goods are most often booked in the store where the phone is, and brought there. */
  storePlaceId: string | null;
}

export function stockChoicesOf({ summary, places }: ProductDetail, locale: UiLocale): StockChoices {
  const pickable = places.locations.filter(isPickableStockLocation);
  return {
    variants: summary.variantRows.filter(({ isActive }) => isActive),
    ownPlaces: labelCatalogLocations(stockEntryLocations(places), places, locale),
    allPlaces: labelCatalogLocations(pickable, places, locale),
    storePlaceId: summary.currentStoreLocationId ?? findStoreLocation(pickable)?.id ?? null,
  };
}

/** The only variant needs no choosing; in place of one that has gone meanwhile no other is taken. */
export function chosenVariant(variants: readonly StockVariant[], id: string | null): StockVariant | null {
  if (id === null) return (variants.length === 1 && variants[0]) || null;
  return variants.find((variant) => variant.id === id) ?? null;
}

/** A place that has gone meanwhile gives way to the store's own. */
export function chosenOwnPlace(
  { ownPlaces, storePlaceId }: StockChoices,
  id: string | null,
): StockPlace | null {
  const find = (wanted: string | null) => ownPlaces.find((place) => place.id === wanted);
  return find(id) ?? find(storePlaceId) ?? ownPlaces[0] ?? null;
}

export const variantOptionOnHand = (variant: StockVariant, placeId: string) =>
  variant.onHandByLocationId[placeId] ?? 0;

export interface TransferRoute {
  fromId: string | null;
  toId: string | null;
}

/** Goods come from where they lie, from a warehouse rather than from a shop. */
export function defaultTransferRoute(choices: StockChoices, variant: StockVariant | null): TransferRoute {
  const fromId = defaultTransferSourceLocation(choices, variant);
  return { fromId, toId: defaultTransferTargetLocation(choices, fromId) };
}

/** Another variant may lie elsewhere; what the user has chosen stays as long as there is some of it. */
export function applyTransferVariantChange(
  route: TransferRoute,
  choices: StockChoices,
  variant: StockVariant,
): TransferRoute {
  const hasAny = (placeId: string | null) => placeId !== null && variantOptionOnHand(variant, placeId) > 0;
  const fromId = defaultTransferSourceLocation(choices, variant);
  if (hasAny(route.fromId) || !hasAny(fromId)) return route;
  return {
    fromId,
    toId: route.toId === fromId ? defaultTransferTargetLocation(choices, fromId) : route.toId,
  };
}

function defaultTransferSourceLocation(
  { allPlaces, variants }: StockChoices,
  variant: StockVariant | null,
): string | null {
  const wanted = variant ? [variant] : variants;
  const hasGoods = ({ id }: StockPlace) => wanted.some((candidate) => variantOptionOnHand(candidate, id) > 0);
  const isWarehouse = ({ kind }: StockPlace) => kind === 'warehouse-container';
  const source =
    allPlaces.find((place) => isWarehouse(place) && hasGoods(place)) ??
    allPlaces.find(hasGoods) ??
    allPlaces.find(isWarehouse) ??
    allPlaces[0];
  return source?.id ?? null;
}

function defaultTransferTargetLocation(
  { allPlaces, storePlaceId }: StockChoices,
  fromId: string | null,
): string | null {
  const target =
    allPlaces.find(({ id }) => id === storePlaceId && id !== fromId) ??
    allPlaces.find(({ id }) => id !== fromId) ??
    allPlaces[0];
  return target?.id ?? null;
}
