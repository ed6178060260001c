import { generateUuid } from '../../domain/records/ids';
import type { ProductVariant } from '../../domain/records/products';
import { type StockLot, stockLotSchema } from '../../domain/records/stock';
import { assertPositiveUnitCost, assertStockValueCountable } from '../operation-store';

/** Pieces that were not in the books come in at what the variant costs now. */
export function buildNewLot(
  { id: variantId, defaultUnitCost: unitCost }: Pick<ProductVariant, 'id' | 'defaultUnitCost'>,
  {
    pieces,
    ...lot
  }: { originType: 'receive' | 'adjustment'; pieces: number } & Pick<StockLot, 'note' | 'createdAt'>,
): StockLot {
  assertPositiveUnitCost(unitCost, lot.originType);
  assertStockValueCountable(unitCost, pieces);
  return stockLotSchema.parse({ id: generateUuid(), variantId, unitCost, originRef: null, ...lot });
}
