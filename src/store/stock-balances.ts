import { addToSum, sumByKey } from '../domain/collections';
import type { RowDifference } from '../domain/follow-rows';
import { multiplyMoneyAmount, sumMoneyAmounts } from '../domain/format/money';
import { defaultStoreLocationId, type StockLocation } from '../domain/records/locations';
import type { ProductVariant } from '../domain/records/products';
import type { StockAvailabilityProjection } from '../domain/records/projections';
import type { StockLot, StockMovement } from '../domain/records/stock';

/** Pieces of a variant in one place, as the server or another store counts them. */
export type ProjectedStock = Pick<
  StockAvailabilityProjection,
  'storeId' | 'locationId' | 'variantId' | 'quantityOnHand'
>;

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
  movements: readonly StockMovement[],
  filter: MovementFilter = {},
): Map<string, number> {
  return sumByKey(movements.filter(movementTest(filter)), variantOf, movedPieces, 'Остаток товара');
}

export function stockBalanceByVariantAndLocation(
  movements: readonly StockMovement[],
  filter: MovementFilter = {},
): Map<string, QuantityByLocation> {
  const admitted = movements.filter(movementTest(filter));
  return sumByVariantAndLocation(admitted, locationOf, movedPieces, 'Остаток товара в локации');
}

/** The balances once some movements have come and others gone; those handed in stay as they are. */
export function changedStockBalances(
  balances: ReadonlyMap<string, QuantityByLocation>,
  { gone, come }: RowDifference<StockMovement>,
): Map<string, QuantityByLocation> {
  const changed = new Map(balances);
  const changes = sumByVariantAndLocation(
    [...come, ...gone.map((movement) => ({ ...movement, quantityDelta: -movement.quantityDelta }))],
    locationOf,
    movedPieces,
    'Остаток товара в локации',
  );
  for (const [variantId, moved] of changes) {
    const quantities = new Map(balances.get(variantId));
    for (const [locationId, pieces] of moved) {
      addToSum(quantities, locationId, pieces, 'Остаток товара в локации');
    }
    changed.set(variantId, quantities);
  }
  return changed;
}

export function stockBalanceByLot(
  movements: readonly StockMovement[],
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
export function movedStock(movement: StockMovement, storeId: string): ProjectedStock {
  const { variantId, quantityDelta } = movement;
  return { storeId, locationId: locationOf(movement), variantId, quantityOnHand: quantityDelta };
}

const variantOf = ({ variantId }: { variantId: string }) => variantId;
const movedPieces = ({ quantityDelta }: StockMovement) => quantityDelta;
const projectedPieces = ({ quantityOnHand }: ProjectedStock) => quantityOnHand;

export function onHandOfVariant(
  movements: readonly StockMovement[],
  variantId: string,
  filter: MovementFilter = {},
): number {
  return stockBalanceByVariant(movements, { ...filter, variantIds: [variantId] }).get(variantId) ?? 0;
}

export function onHandAtLocation(
  movements: readonly StockMovement[],
  variantId: string,
  locationId: string,
): number {
  return onHandOfVariant(movements, variantId, { locationIds: [locationId] });
}

export function warehouseContainerIds(locations: readonly StockLocation[] = []): string[] {
  return locations.filter((location) => location.kind === 'warehouse-container').map(({ id }) => id);
}

/** Stock of a lot is worth the lot's cost, stock without a lot the variant's default cost. */
export function onHandStockValueAtCost(input: {
  stockLots: readonly StockLot[];
  variants: readonly ProductVariant[];
  stockMovements: readonly StockMovement[];
}): number {
  const lotCosts = new Map(input.stockLots.map((lot) => [lot.id, lot.unitCost]));
  const variantCosts = new Map(input.variants.map((variant) => [variant.id, variant.defaultUnitCost]));
  const lotBalances = new Map<string, number>();
  const lotlessBalances = new Map<string, number>();
  for (const movement of input.stockMovements) {
    if (movement.lotId) {
      addToSum(lotBalances, movement.lotId, movement.quantityDelta, 'Остаток партии');
    } else {
      addToSum(lotlessBalances, movement.variantId, movement.quantityDelta, 'Остаток товара без партии');
    }
  }
  return sumMoneyAmounts([
    ...valuesAtCost(lotBalances, lotCosts),
    ...valuesAtCost(lotlessBalances, variantCosts),
  ]);
}

function valuesAtCost(balances: Map<string, number>, unitCosts: Map<string, number>): number[] {
  const values: number[] = [];
  for (const [id, quantity] of balances) {
    const unitCost = unitCosts.get(id);
    if (unitCost !== undefined && quantity > 0) {
      values.push(multiplyMoneyAmount(unitCost, quantity));
    }
  }
  return values;
}

/** Movements written before there were locations happened in the built-in store. */
export function locationOf(movement: StockMovement): string {
  return movement.locationId ?? defaultStoreLocationId;
}

function movementTest(filter: MovementFilter): (movement: StockMovement) => boolean {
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
