import { z } from 'zod';
import { int32Schema, record, timestampSchema, trimmedText, uuidSchema } from './fields';
import { generateUuid } from './ids';
import { textLengthLimits } from './limits';
import type { LocalCurrentStoreContext } from './session';
import type { Store } from './stores';

export const defaultStoreLocationId = '00000000-0000-4000-8000-000000000001';
export const storeLocationKey = 'store';
export const defaultStoreLocationLabel = 'Магазин';
export const locationSortStep = 10;
export const maxLocationSortOrder = 2_000_000_000;
export const maxLocationKeyLength = 80;
export const locationKeyHashLength = 8;

export const defaultContainerLocations = [
  { id: '00000000-0000-4000-8000-000000000002', key: 'container-c1', label: 'C1', sortOrder: 10 },
  { id: '00000000-0000-4000-8000-000000000003', key: 'container-c2', label: 'C2', sortOrder: 20 },
  { id: '00000000-0000-4000-8000-000000000004', key: 'container-c3', label: 'C3', sortOrder: 30 },
] as const;

export const locationKindSchema = z.enum(['store', 'warehouse-container']);
export type LocationKind = z.infer<typeof locationKindSchema>;

/** Where stock lies: the shop floor of a store, or a container of the warehouse. */
export const stockLocationSchema = record(() => ({
  id: uuidSchema,
  key: trimmedText(maxLocationKeyLength),
  label: trimmedText(textLengthLimits.short),
  kind: locationKindSchema,
  /** One of the built-in locations. */
  isSystem: z.boolean(),
  isActive: z.boolean(),
  sortOrder: int32Schema,
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type StockLocation = z.infer<typeof stockLocationSchema>;

export function buildStoreLocation(
  now = Date.now(),
  overrides: Partial<Pick<StockLocation, 'id' | 'key' | 'label' | 'sortOrder'>> = {},
): StockLocation {
  return stockLocationSchema.parse({
    id: overrides.id ?? defaultStoreLocationId,
    key: overrides.key ?? storeLocationKey,
    label: overrides.label ?? defaultStoreLocationLabel,
    kind: 'store',
    isSystem: true,
    isActive: true,
    sortOrder: overrides.sortOrder ?? 0,
    createdAt: now,
    updatedAt: now,
  });
}

export function buildDefaultContainers(now = Date.now()): StockLocation[] {
  return defaultContainerLocations.map((container) =>
    stockLocationSchema.parse({
      ...container,
      kind: 'warehouse-container',
      isSystem: true,
      isActive: true,
      createdAt: now,
      updatedAt: now,
    }),
  );
}

export function buildContainerLocation(
  label: string,
  now = Date.now(),
  sortOrder: number = locationSortStep,
): StockLocation {
  return stockLocationSchema.parse({
    id: generateUuid(),
    key: containerKeyFromLabel(label),
    label,
    kind: 'warehouse-container',
    isSystem: false,
    isActive: true,
    sortOrder,
    createdAt: now,
    updatedAt: now,
  });
}

/** A place behind the others. Orders too high to count on from are passed over. */
export function nextLocationSortOrder(locations: readonly Pick<StockLocation, 'sortOrder'>[]): number {
  const highest = locations
    .map((location) => location.sortOrder)
    .filter((order) => Number.isSafeInteger(order) && order <= maxLocationSortOrder - locationSortStep)
    .reduce((left, right) => Math.max(left, right), 0);
  return highest + locationSortStep;
}

/** The same label gives the same key on every device; a long one is cut and told apart by its hash. */
export function containerKeyFromLabel(label: string): string {
  const key = `container-${label.trim().toLowerCase().replace(/\s+/g, '-')}`;
  if (key.length <= maxLocationKeyLength) return key;
  const start = key
    .slice(0, maxLocationKeyLength - locationKeyHashLength - 1)
    .replace(/[\ud800-\udbff]$/, '');
  return `${start}-${hashFnv1a32Hex(key)}`;
}

/** FNV-1a over whole UTF-16 code units, not bytes: stored keys depend on it. */
export function hashFnv1a32Hex(text: string): string {
  let hash = 2_166_136_261;
  for (let index = 0; index < text.length; index += 1) {
    hash = Math.imul(hash ^ text.charCodeAt(index), 16_777_619);
  }
  return (hash >>> 0).toString(16).padStart(locationKeyHashLength, '0');
}

export function isStoreLocation(location: Pick<StockLocation, 'id' | 'key' | 'kind'>): boolean {
  return (
    location.key === storeLocationKey || location.kind === 'store' || location.id === defaultStoreLocationId
  );
}

export function findStoreLocation<Location extends Pick<StockLocation, 'id' | 'key' | 'kind'>>(
  locations: readonly Location[],
): Location | null {
  return (
    locations.find((location) => location.key === storeLocationKey) ??
    locations.find((location) => location.kind === 'store') ??
    locations.find((location) => location.id === defaultStoreLocationId) ??
    null
  );
}

export function storeLocationIdOf(
  locations: readonly Pick<StockLocation, 'id' | 'key' | 'kind'>[],
  fallbackId: string = defaultStoreLocationId,
): string {
  return findStoreLocation(locations)?.id ?? fallbackId;
}

type NamedStore = Pick<Store, 'id' | 'name' | 'status' | 'primaryStockLocationId'>;

/** The place where a store keeps its goods goes by the name of the store, not by its own. */
export function labelStoreLocations<Location extends Pick<StockLocation, 'id' | 'label'>>(
  locations: readonly Location[],
  stores: readonly NamedStore[] = [],
  currentStoreId: string | null = null,
  currentStoreSuffix = ' (текущий)',
): Location[] {
  const storesByLocation = new Map(
    stores.filter(({ status }) => status === 'active').map((store) => [store.primaryStockLocationId, store]),
  );
  return locations.map((location) => {
    const store = storesByLocation.get(location.id);
    if (!store) return location;
    return { ...location, label: store.id === currentStoreId ? store.name + currentStoreSuffix : store.name };
  });
}

/** Where the current store keeps what it can sell; null when it has no usable place. */
export function currentStockLocationId({
  currentStoreContext,
  stores,
  locations,
}: {
  currentStoreContext?: Pick<LocalCurrentStoreContext, 'storeId'> | null;
  stores: readonly Pick<Store, 'id' | 'status' | 'primaryStockLocationId'>[];
  locations: readonly Pick<StockLocation, 'id' | 'key' | 'kind' | 'isActive'>[];
}): string | null {
  // Without a context there is one business on this device alone, as in the demo.
  if (!currentStoreContext) return storeLocationIdOf(locations);
  const store = stores.find(({ id, status }) => id === currentStoreContext.storeId && status === 'active');
  const location = locations.find(
    ({ id, isActive }) => id === store?.primaryStockLocationId && isActive !== false,
  );
  return location?.id ?? null;
}
