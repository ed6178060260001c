import { z } from 'zod';
import { toDayKey } from '../format/days';
import { addSchemaIssue } from '../text/schema-issues';
import {
  dayKeySchema,
  linkedIdSchema,
  moneySchema,
  nonNegativeInt32Schema,
  optionalTextSchema,
  record,
  signedQuantitySchema,
  timestampSchema,
  trimmedText,
  uuidSchema,
} from './fields';
import { generateUuid } from './ids';
import { textLengthLimits } from './limits';
import { defaultStoreLocationId } from './locations';

export const stockLotOriginTypeSchema = z.enum([
  'opening',
  'receive',
  'adjustment',
  'legacy-import',
  'return',
]);
export type StockLotOriginType = z.infer<typeof stockLotOriginTypeSchema>;

export const movementTypeSchema = z.enum([
  'opening',
  'sale',
  'return',
  'adjustment',
  'receive',
  'sale-void',
  'transfer-in',
  'transfer-out',
  'merge-out',
  'merge-in',
]);
export type MovementType = z.infer<typeof movementTypeSchema>;

export const adjustmentReasonSchema = z.enum(['count-correction', 'damage', 'missing', 'other']);
export type AdjustmentReason = z.infer<typeof adjustmentReasonSchema>;

/** Pieces of one variant that came in together, at one cost; the oldest are sold first. */
export const stockLotSchema = record(() => ({
  id: uuidSchema,
  variantId: uuidSchema,
  unitCost: moneySchema,
  originType: stockLotOriginTypeSchema,
  /** The record that brought the lot in, such as the product, return sale or purchase line. */
  originRef: trimmedText(textLengthLimits.name).nullable(),
  note: optionalTextSchema,
  createdAt: timestampSchema,
}));
export type StockLot = z.infer<typeof stockLotSchema>;

type NewLot = Pick<StockLot, 'variantId' | 'unitCost' | 'originType' | 'createdAt'>;

export function buildStockLot(lot: NewLot & Partial<StockLot>): StockLot {
  return stockLotSchema.parse({ id: generateUuid(), originRef: null, note: null, ...lot });
}

const stockMovementFieldsSchema = record(() => ({
  id: uuidSchema,
  storeId: linkedIdSchema,
  variantId: uuidSchema,
  locationId: uuidSchema.default(defaultStoreLocationId),
  lotId: linkedIdSchema,
  dayKey: dayKeySchema,
  movementType: movementTypeSchema,
  quantityDelta: signedQuantitySchema,
  reason: adjustmentReasonSchema.nullable(),
  countedOnHand: nonNegativeInt32Schema.nullable(),
  note: optionalTextSchema,
  refSaleId: uuidSchema.nullable(),
  /** Pairs what left one location with what reached the other. */
  transferGroupId: linkedIdSchema,
  createdAt: timestampSchema,
}));
export type StockMovement = z.infer<typeof stockMovementFieldsSchema>;

export const stockMovementSchema = stockMovementFieldsSchema.superRefine((movement, context) => {
  if (movement.movementType === 'adjustment') checkAdjustment(movement, context);
  else checkOtherMovement(movement, context);
});

type MovedStock = Pick<
  StockMovement,
  'storeId' | 'variantId' | 'locationId' | 'lotId' | 'movementType' | 'quantityDelta' | 'createdAt'
>;

/** Pieces that come or go at this moment. Members that only some types of movement have may be left out. */
export function buildStockMovement(moved: MovedStock & Partial<StockMovement>): StockMovement {
  return stockMovementSchema.parse({
    id: generateUuid(),
    dayKey: toDayKey(moved.createdAt),
    reason: null,
    countedOnHand: null,
    note: null,
    refSaleId: null,
    transferGroupId: null,
    ...moved,
  });
}

/** Pieces that come in are a lot of their own, at their own cost. */
export function buildReceivedStock({
  quantity,
  unitCost,
  originRef = null,
  note = null,
  ...received
}: Pick<MovedStock, 'storeId' | 'variantId' | 'locationId' | 'createdAt'> &
  Partial<Pick<StockLot, 'originRef' | 'note'>> &
  Partial<Pick<StockMovement, 'dayKey'>> & { quantity: number; unitCost: number }): {
  lot: StockLot;
  movement: StockMovement;
} {
  const { variantId, createdAt } = received;
  const lot = buildStockLot({ variantId, unitCost, originType: 'receive', originRef, note, createdAt });
  const movement = buildStockMovement({
    ...received,
    lotId: lot.id,
    movementType: 'receive',
    quantityDelta: quantity,
    note,
  });
  return { lot, movement };
}

const saleMovementTypes: readonly MovementType[] = ['sale', 'sale-void', 'return'];
const transferMovementTypes: readonly MovementType[] = ['transfer-in', 'transfer-out'];
const mergeMovementTypes: readonly MovementType[] = ['merge-out', 'merge-in'];

function checkAdjustment({ reason, countedOnHand }: StockMovement, context: z.RefinementCtx): void {
  if (reason === null) addSchemaIssue(context, 'stockMovement.adjustmentMissingReason', ['reason']);
  if (countedOnHand === null) {
    addSchemaIssue(context, 'stockMovement.adjustmentMissingCount', ['countedOnHand']);
  }
}

function checkOtherMovement(movement: StockMovement, context: z.RefinementCtx): void {
  const { movementType, refSaleId, transferGroupId, lotId, reason, countedOnHand } = movement;
  const isSaleMovement = saleMovementTypes.includes(movementType);
  const isTransfer = transferMovementTypes.includes(movementType);
  if (isSaleMovement && refSaleId === null) {
    addSchemaIssue(context, 'stockMovement.saleMissingReference', ['refSaleId']);
  }
  if (isTransfer && transferGroupId === null) {
    addSchemaIssue(context, 'stockMovement.transferMissingGroup', ['transferGroupId']);
  }
  if (mergeMovementTypes.includes(movementType) && lotId === null) {
    addSchemaIssue(context, 'stockMovement.mergeMissingLot', ['lotId']);
  }
  if (!isSaleMovement && refSaleId !== null) {
    addSchemaIssue(context, 'stockMovement.nonSaleHasReference', ['refSaleId']);
  }
  if (!isTransfer && transferGroupId !== null) {
    addSchemaIssue(context, 'stockMovement.nonTransferHasGroup', ['transferGroupId']);
  }
  if (reason !== null) addSchemaIssue(context, 'stockMovement.nonAdjustmentHasReason', ['reason']);
  if (countedOnHand !== null) {
    addSchemaIssue(context, 'stockMovement.nonAdjustmentHasCount', ['countedOnHand']);
  }
}
