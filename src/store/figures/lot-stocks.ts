import { addToSum, byId, sumByKey } from '../../domain/collections';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { multiplyMoneyAmount, sumMoneyAmounts } from '../../domain/format/money';
import type { ProductVariant } from '../../domain/records/products';
import type { StockMovement } from '../../domain/records/stock';
import { findRow } from '../row-copies';
import type { Identified } from '../row-journal';
import { changedIds, type KeptCount, readKeptCount, rowsBefore } from './kept-counts';
import { inOrderOfIds, replaceFigures } from './sums';

/** What is left of a lot, wherever it lies, or of a variant's stock without a lot; nothing is said of an empty one. */
export interface LotStock extends Identified {
  /** Null in a lot. */
  variantId: string | null;
  /** Below 0 where more was sold than there was. */
  pieces: number;
  /** Null without a lot, and of one that is not on this device. */
  unitCost: number | null;
}

export function loadLotStocks(pendingChanges: readonly LocalPendingChange[]): Promise<readonly LotStock[]> {
  return readKeptCount(lotStocks, pendingChanges);
}

/** Stock of a lot is worth the lot's cost, stock without a lot the variant's default cost. */
export function stockValueAtCost(stocks: readonly LotStock[], variants: readonly ProductVariant[]): number {
  const variantsById = byId(variants);
  const values = stocks.flatMap(({ variantId, pieces, unitCost }) => {
    const cost = variantId === null ? unitCost : variantsById.get(variantId)?.defaultUnitCost;
    return pieces > 0 && typeof cost === 'number' ? multiplyMoneyAmount(cost, pieces) : [];
  });
  return sumMoneyAmounts(values);
}

export const lotStocks: KeptCount<LotStock> = {
  name: 'lotStocks',
  version: '1',
  tables: ['stockLots', 'stockMovements'],
  maxChanges: 20_000,
  countAll: async (tables) => {
    const unitCosts = new Map<string, number>();
    await tables.inParts('stockLots', (lots) => {
      for (const { id, unitCost } of lots) unitCosts.set(id, unitCost);
    });
    const pieces = new Map<string, number>();
    await tables.inParts('stockMovements', (movements) => {
      for (const movement of movements) addToSum(pieces, idOf(movement), movement.quantityDelta, piecesLabel);
    });
    return inOrderOfIds([...pieces].flatMap(([id, count]) => lotStock(id, count, unitCosts.get(id))));
  },
  correct: async (stocks, changes, tables) => {
    const come = await tables.byIds('stockMovements', changedIds('stockMovements', changes));
    const gone = rowsBefore('stockMovements', [], changes);
    const moved = [...come, ...gone.map((row) => ({ ...row, quantityDelta: -row.quantityDelta }))];
    const pieces = sumByKey(moved, idOf, ({ quantityDelta }) => quantityDelta, piecesLabel);
    for (const id of changedIds('stockLots', changes)) addToSum(pieces, id, 0, piecesLabel);
    for (const id of pieces.keys()) {
      addToSum(pieces, id, findRow(id, stocks)?.pieces ?? 0, piecesLabel);
    }
    const lots = byId(await tables.byIds('stockLots', pieces.keys()));
    const fresh = [...pieces].flatMap(([id, count]) => lotStock(id, count, lots.get(id)?.unitCost));
    return replaceFigures(stocks, pieces.keys(), fresh);
  },
};

const piecesLabel = 'Остаток партии';
const withoutLot = 'variant ';

const idOf = ({ lotId, variantId }: StockMovement) => lotId || `${withoutLot}${variantId}`;

function lotStock(id: string, pieces: number, unitCost: number | null = null): LotStock[] {
  const variantId = id.startsWith(withoutLot) ? id.slice(withoutLot.length) : null;
  return pieces === 0 ? [] : [{ id, variantId, pieces, unitCost }];
}
