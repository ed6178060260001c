import { groupBy } from '../../domain/collections';
import { compareTexts } from '../../domain/format/collation';
import { subtractSafeIntegers, sumSafeIntegers } from '../../domain/format/integers';
import { generateUuid } from '../../domain/records/ids';
import { collectionSizeLimits } from '../../domain/records/limits';
import type { ProductVariant } from '../../domain/records/products';
import {
  buildStockMovement,
  type StockLot,
  type StockMovement,
  stockLotSchema,
} from '../../domain/records/stock';
import type { StockRows } from '../../store/figures/variant-stock';
import { locationOf, stockBalanceByLot } from '../../store/stock-balances';
import { mergeRefusal } from './merge-refusals';

/** Pieces of one lot in one place, which have to move to the main product. */
export interface MergeLotBalance {
  locationId: string;
  lot: StockLot;
  quantity: number;
  /** The store that moved anything there last. */
  storeId: string | null;
}

/** Only the movements themselves tell which store was the last. */
export interface MergeStockRows extends StockRows {
  stockMovements: readonly StockMovement[];
}

/** Also where a lot's surplus hides another one's shortage. */
export function hasStockBalance(variantMovements: readonly StockMovement[]): boolean {
  return [...groupBy(variantMovements, locationOf).values()].some((movements) =>
    [onHandOf(movements), ...stockBalanceByLot(movements).values()].some((pieces) => pieces !== 0),
  );
}

function onHandOf(movements: readonly StockMovement[]): number {
  return sumSafeIntegers(
    movements.map(({ quantityDelta }) => quantityDelta),
    'Остаток товара в локации',
  );
}

/** Only what lies in lots, nowhere below zero, can change hands without a loss. */
export function mergeSourceLotBalances({ stockLots, stockMovements }: MergeStockRows): MergeLotBalance[] {
  const places = [...groupBy(stockMovements, locationOf)];
  const balances = places.flatMap(([locationId, movements]) =>
    balancesAt(locationId, movements, new Map(stockLots.map((lot) => [lot.id, lot]))),
  );
  for (const [locationId, movements] of places) {
    const onHand = onHandOf(movements);
    if (onHand < 0) {
      throw mergeRefusal('stockBelowZero');
    }
    const inLots = balances.filter((balance) => balance.locationId === locationId);
    const quantities = inLots.map(({ quantity }) => quantity);
    if (subtractSafeIntegers(onHand, sumSafeIntegers(quantities, 'Остаток партий'), 'Остаток без партии')) {
      throw mergeRefusal('stockWithoutLot');
    }
  }
  if (balances.length > collectionSizeLimits.productMergeStockRows) {
    throw mergeRefusal('tooManyLots');
  }
  return balances.sort(
    (left, right) =>
      compareTexts(left.locationId, right.locationId) ||
      left.lot.createdAt - right.lot.createdAt ||
      compareTexts(left.lot.id, right.lot.id),
  );
}

function balancesAt(
  locationId: string,
  movements: readonly StockMovement[],
  lots: ReadonlyMap<string, StockLot>,
): MergeLotBalance[] {
  const latest = movements.reduce((left, right) =>
    (left.createdAt - right.createdAt || compareTexts(left.id, right.id)) < 0 ? right : left,
  );
  return [...stockBalanceByLot(movements)].flatMap(([lotId, quantity]) => {
    if (quantity < 0) {
      throw mergeRefusal('lotBelowZero');
    }
    if (quantity === 0) return [];
    const lot = lots.get(lotId);
    if (!lot) {
      throw mergeRefusal('lotMissing');
    }
    return [{ locationId, lot, quantity, storeId: latest.storeId }];
  });
}

/** Each lot leaves the duplicate and comes to the main product as a copy, with its cost and its age. */
export function buildMergeStockMovements({
  sourceVariant,
  targetVariant,
  now,
  ...stock
}: MergeStockRows & { sourceVariant: ProductVariant; targetVariant: ProductVariant; now: number }): {
  createdStockLots: StockLot[];
  createdStockMovements: StockMovement[];
} {
  const moved = mergeSourceLotBalances(stock).map(({ lot, quantity, ...place }) => {
    const copy = stockLotSchema.parse({ ...lot, id: generateUuid(), variantId: targetVariant.id });
    const movements = [
      buildStockMovement({
        ...place,
        variantId: sourceVariant.id,
        lotId: lot.id,
        movementType: 'merge-out',
        quantityDelta: -quantity,
        createdAt: now,
      }),
      buildStockMovement({
        ...place,
        variantId: targetVariant.id,
        lotId: copy.id,
        movementType: 'merge-in',
        quantityDelta: quantity,
        createdAt: now,
      }),
    ];
    return { copy, movements };
  });
  return {
    createdStockLots: moved.map(({ copy }) => copy),
    createdStockMovements: moved.flatMap(({ movements }) => movements),
  };
}
