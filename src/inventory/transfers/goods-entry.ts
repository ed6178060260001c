// How much of a candidate is to go on the list, as it is typed: in packs, in single pieces or in both.
import { effectivePackSize, packAndLooseQuantity, parseTransferQuantityInput } from './transfer-quantities';

export interface TypedGoods {
  packSize: string;
  packs: string;
  pieces: string;
}

export const nothingTyped: TypedGoods = { packSize: '', packs: '', pieces: '' };

/** The product's own, else the one that was typed for this time. */
export function packSizeOf(typed: TypedGoods, piecesPerPack: number | null): number | null {
  return effectivePackSize(piecesPerPack) ?? effectivePackSize(parseTransferQuantityInput(typed.packSize));
}

export interface GoodsEntry {
  packSize: number | null;
  hasOwnPack: boolean;
  pieces: number;
  problem: 'packTooSmall' | 'tooLarge' | 'moreThanThere' | null;
}

export function readGoodsEntry(
  typed: TypedGoods,
  { piecesPerPack, available }: { piecesPerPack: number | null; available: number },
): GoodsEntry {
  const packSize = packSizeOf(typed, piecesPerPack);
  const pieces = packAndLooseQuantity(typed, packSize);
  return {
    packSize,
    hasOwnPack: effectivePackSize(piecesPerPack) !== null,
    pieces: pieces ?? 0,
    problem: problemOf(packSize === null && typed.packSize !== '', pieces, available),
  };
}

function problemOf(isPackTooSmall: boolean, pieces: number | null, available: number): GoodsEntry['problem'] {
  if (isPackTooSmall) return 'packTooSmall';
  if (pieces === null) return 'tooLarge';
  return pieces > available ? 'moreThanThere' : null;
}
