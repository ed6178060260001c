import type { StockLot } from '../../domain/records/stock';

export interface CountedPlace {
  /** What each lot has at the place, the oldest lot first. Cancelled moves can leave a lot below 0. */
  lots: readonly { lot: Pick<StockLot, 'id'>; pieces: number }[];
  /** What the books say lies there, with the pieces that no lot accounts for. */
  onHand: number;
  counted: number;
}

export interface PlaceCorrection {
  /** Null: pieces without a lot. */
  changes: { lotId: string | null; quantityDelta: number }[];
  newLotPieces: number;
}

/**
 * Afterwards the place holds what was counted, all of it in lots: pieces without a lot can't be sold, and a lot below 0
 * hides others.
 */
export function correctPlace({ lots, onHand, counted }: CountedPlace): PlaceCorrection {
  const inAllLots = lots.reduce((sum, { pieces }) => sum + pieces, 0);
  const inStockedLots = lots.reduce((sum, { pieces }) => sum + Math.max(pieces, 0), 0);
  const changes: PlaceCorrection['changes'] = lots
    .filter(({ pieces }) => pieces < 0)
    .map(({ lot, pieces }) => ({ lotId: lot.id, quantityDelta: -pieces }));
  if (onHand !== inAllLots) changes.push({ lotId: null, quantityDelta: inAllLots - onHand });

  let missing = Math.max(inStockedLots - counted, 0);
  for (const { lot, pieces } of lots) {
    const taken = Math.min(Math.max(pieces, 0), missing);
    if (taken > 0) changes.push({ lotId: lot.id, quantityDelta: -taken });
    missing -= taken;
  }
  return { changes, newLotPieces: Math.max(counted - inStockedLots, 0) };
}
