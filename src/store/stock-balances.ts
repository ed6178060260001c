import { addToSum, sumByKey } from '../domain/collections';
import { defaultStoreLocationId, type StockLocation } from '../domain/records/locations';
import type { StockAvailabilityProjection } from '../domain/records/projections';
import type { StockMovement } from '../domain/records/stock';

/** Pieces of a variant in one place, as the server or another store counts them. */
export type ProjectedStock = Pick<
  StockAvailabilityProjection,
  'storeId' | 'locationId' | 'variantId' | 'quantityOnHand'
>;

/** What a movement does to the stock, or many of them together. */
export type MovedPieces = Pick<StockMovement, 'storeId' | 'variantId' | 'locationId' | 'quantityDelta'>;

/** The same, told by lot. */
export type MovedLotPieces = MovedPieces & Pick<StockMovement, 'lotId'>;

/** An absent list does not restrict; a present one, even an empty one, admits only what it names. */
export type MovementFilter = {
  locationIds?: readonly string[];
  variantIds?: readonly string[];
  lotIds?: readonly string[];
};

export type ProjectionFilter = {
  storeIds?: readonly string[];
  locationIds?: readonly string[];
  variantIds?: readonly string[];
};

export type QuantityByLocation = Map<string, number>;

export function stockBalanceByVariant(
  movements: readonly MovedLotPieces[],
  filter: MovementFilter = {},
): Map<string, number> {
  return sumByKey(movements.filter(movementTest(filter)), variantOf, movedPieces, 'Остаток товара');
}

export function stockBalanceByVariantAndLocation(
  movements: readonly MovedPieces[],
): Map<string, QuantityByLocation> {
  return sumByVariantAndLocation(movements, locationOf, movedPieces, 'Остаток товара в локации');
}

export function stockBalanceByLot(
  movements: readonly MovedLotPieces[],
  filter: MovementFilter = {},
): Map<string, number> {
  const isAdmitted = movementTest(filter);
  const inLots = movements.filter((movement) => movement.lotId && isAdmitted(movement));
  return sumByKey(inLots, ({ lotId }) => lotId ?? '', movedPieces, 'Остаток партии');
}

export function projectedStockByVariant(
  projections: readonly ProjectedStock[],
  filter: ProjectionFilter = {},
): Map<string, number> {
  const admitted = projections.filter(projectionTest(filter));
  return sumByKey(admitted, variantOf, projectedPieces, 'Сводный остаток товара');
}

export function projectedStockByVariantAndLocation(
  projections: readonly ProjectedStock[],
  filter: ProjectionFilter = {},
): Map<string, QuantityByLocation> {
  const admitted = projections.filter(projectionTest(filter));
  const placeOf = ({ locationId }: ProjectedStock) => locationId;
  return sumByVariantAndLocation(admitted, placeOf, projectedPieces, 'Сводный остаток товара в локации');
}

/** In one go: a year of a busy shop has more than a hundred thousand movements. */
function sumByVariantAndLocation<Row extends { variantId: string }>(
  rows: readonly Row[],
  placeOf: (row: Row) => string,
  piecesOf: (row: Row) => number,
  label: string,
): Map<string, QuantityByLocation> {
  const balances = new Map<string, QuantityByLocation>();
  for (const row of rows) {
    const quantities: QuantityByLocation = balances.get(row.variantId) ?? new Map();
    if (quantities.size === 0) balances.set(row.variantId, quantities);
    addToSum(quantities, placeOf(row), piecesOf(row), label);
  }
  return balances;
}

/** The server's count of a store's stock, with what was moved there since. */
export function withLaterMovements(
  projections: readonly ProjectedStock[],
  movements: readonly StockMovement[],
): ProjectedStock[] {
  const countedStores = new Set(projections.map(({ storeId }) => storeId));
  const moved = movements.flatMap((movement) =>
    movement.storeId && countedStores.has(movement.storeId) ? movedStock(movement, movement.storeId) : [],
  );
  return [...projections, ...moved];
}

/** What a movement adds to the stock of a store. */
export function movedStock(movement: MovedPieces, storeId: string): ProjectedStock {
  const { variantId, quantityDelta } = movement;
  return { storeId, locationId: locationOf(movement), variantId, quantityOnHand: quantityDelta };
}

const variantOf = ({ variantId }: { variantId: string }) => variantId;
const movedPieces = ({ quantityDelta }: MovedPieces) => quantityDelta;
const projectedPieces = ({ quantityOnHand }: ProjectedStock) => quantityOnHand;

export function onHandOfVariant(
  movements: readonly MovedLotPieces[],
  variantId: string,
  filter: MovementFilter = {},
): number {
  return stockBalanceByVariant(movements, { ...filter, variantIds: [variantId] }).get(variantId) ?? 0;
}

export function onHandAtLocation(
  movements: readonly MovedLotPieces[],
  variantId: string,
  locationId: string,
): number {
  return onHandOfVariant(movements, variantId, { locationIds: [locationId] });
}

export function warehouseContainerIds(locations: readonly StockLocation[] = []): string[] {
  return locations.filter((location) => location.kind === 'warehouse-container').map(({ id }) => id);
}

/** Movements written before there were locations happened in the built-in store. */
export function locationOf(movement: MovedPieces): string {
  return movement.locationId ?? defaultStoreLocationId;
}

function movementTest(filter: MovementFilter): (movement: MovedLotPieces) => boolean {
  const isLocationAdmitted = membershipTest(filter.locationIds);
  const isVariantAdmitted = membershipTest(filter.variantIds);
  const isLotAdmitted = membershipTest(filter.lotIds);
  return (movement) =>
    isVariantAdmitted(movement.variantId) &&
    isLocationAdmitted(locationOf(movement)) &&
    isLotAdmitted(movement.lotId);
}

function projectionTest(filter: ProjectionFilter): (projection: ProjectedStock) => boolean {
  const isStoreAdmitted = membershipTest(filter.storeIds);
  const isLocationAdmitted = membershipTest(filter.locationIds);
  const isVariantAdmitted = membershipTest(filter.variantIds);
  return (projection) =>
    isVariantAdmitted(projection.variantId) &&
    isLocationAdmitted(projection.locationId) &&
    isStoreAdmitted(projection.storeId);
}

function membershipTest(
  admitted: readonly string[] | undefined,
): (value: string | null | undefined) => boolean {
  if (!admitted) return () => true;
  const values = new Set(admitted);
  return (value) => value !== null && value !== undefined && values.has(value);
}
