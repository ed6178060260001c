import { isRemoteSyncEnabled } from '../../platform/run-mode';

/** Where the pieces of a new product may be put. */
export interface StockEntryPlaces {
  activeLocations: readonly { id: string; label: string }[];
  /** The current store's own place. */
  storeLocationId: string;
}

export function pickAvailableLocation({
  requestedLocationId,
  storeLocationId,
  activeLocations,
}: StockEntryPlaces & { requestedLocationId: string }): string | null {
  const ids = activeLocations.map(({ id }) => id);
  return [requestedLocationId, storeLocationId].find((id) => ids.includes(id)) ?? ids[0] ?? null;
}

/** What the list of places shows as chosen: a place that has gone meanwhile gives way to the store's own. */
export function shownStockEntryLocation(locationId: string, places: StockEntryPlaces): string {
  return pickAvailableLocation({ ...places, requestedLocationId: locationId }) ?? places.storeLocationId;
}

/** In the demo the store's place may come into being with the first goods; a server wants to know it before. */
export function resolveStockEntryLocation(locationId: string, places: StockEntryPlaces): string | null {
  const available = pickAvailableLocation({ ...places, requestedLocationId: locationId });
  return available ?? (isRemoteSyncEnabled() ? null : places.storeLocationId);
}

/** Where pieces go that were typed for another place: a list from one store opens again in the other. */
export function findOtherPlace(locationId: string, places: StockEntryPlaces) {
  const bookedAt = pickAvailableLocation({ ...places, requestedLocationId: locationId });
  return places.activeLocations.find(({ id }) => id === bookedAt && id !== locationId);
}

/** Pieces belong where they are typed. What was typed before them, maybe in another store, has no place yet. */
export function placeFirstPieces<Product extends { locationId: string }>(
  product: Product,
  hasPieces: boolean,
  places: StockEntryPlaces,
): Product {
  if (hasPieces) return product;
  return { ...product, locationId: shownStockEntryLocation(product.locationId, places) };
}
