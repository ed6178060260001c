import { addSafeIntegers } from '../../format/integers';
import { nonNegativeInt32Schema } from '../fields';
import { defaultStoreLocationId } from '../locations';
import { normalizeOptionalText } from '../names';
import {
  adjustmentReasonSchema,
  buildStockLot,
  type StockLot,
  type StockMovement,
  stockMovementSchema,
} from '../stock';
import type { OldRow } from './old-row';

export type OldStockMovement = OldRow<
  StockMovement,
  'storeId' | 'locationId' | 'lotId' | 'transferGroupId' | 'reason' | 'countedOnHand'
>;

/** `onHandAfter` stands in for the counted stock of an adjustment that was stored without a usable one. */
export function upgradeLegacyStockMovement(movement: OldStockMovement, onHandAfter: number): StockMovement {
  const isAdjustment = movement.movementType === 'adjustment';
  return stockMovementSchema.parse({
    ...movement,
    locationId: movement.locationId ?? defaultStoreLocationId,
    lotId: movement.lotId ?? null,
    transferGroupId: movement.transferGroupId ?? null,
    reason: isAdjustment ? readAdjustmentReason(movement.reason) : null,
    countedOnHand: isAdjustment ? readCountedOnHand(movement.countedOnHand, onHandAfter) : null,
  });
}

function readAdjustmentReason(stored: string | null | undefined): StockMovement['reason'] {
  return adjustmentReasonSchema.safeParse(normalizeOptionalText(stored)).data ?? 'other';
}

function readCountedOnHand(stored: unknown, onHandAfter: number): number {
  return nonNegativeInt32Schema.safeParse(stored).data ?? Math.max(onHandAfter, 0);
}

/** For every movement, by id, how many pieces of its variant there were right after it. */
export function onHandAfterMovements(
  movements: readonly Pick<StockMovement, 'id' | 'variantId' | 'quantityDelta' | 'createdAt'>[],
): Map<string, number> {
  const onHandByVariant = new Map<string, number>();
  const onHandAfter = new Map<string, number>();
  for (const movement of movements.toSorted((left, right) => left.createdAt - right.createdAt)) {
    const onHand = addSafeIntegers(onHandByVariant.get(movement.variantId) ?? 0, movement.quantityDelta);
    onHandByVariant.set(movement.variantId, onHand);
    onHandAfter.set(movement.id, onHand);
  }
  return onHandAfter;
}

/** The lot of everything that was in stock before stock was kept in lots. */
export function buildLegacyImportLot(variantId: string, unitCost: number, createdAt: number): StockLot {
  return buildStockLot({
    variantId,
    unitCost,
    originType: 'legacy-import',
    note: 'Импорт из старой однолокационной модели',
    createdAt,
  });
}
