import { expect, it } from 'vitest';
import { sampleId, sampleMovement } from '../commands/sample-records';
import { extractSchemaIssues } from '../text/schema-issues';
import { type StockMovement, stockMovementSchema } from './stock';

const refSaleId = sampleId(6);
const transferGroupId = sampleId(60);

it.each<[Partial<StockMovement>, ...string[]]>([
  [{ movementType: 'adjustment', reason: 'damage', countedOnHand: 0, quantityDelta: 0 }],
  [{ movementType: 'sale-void', refSaleId }],
  [{ movementType: 'transfer-in', transferGroupId }],
  [{ movementType: 'merge-out', quantityDelta: -5 }],
  [
    { movementType: 'adjustment' },
    'stockMovement.adjustmentMissingReason',
    'stockMovement.adjustmentMissingCount',
  ],
  [{ movementType: 'return' }, 'stockMovement.saleMissingReference'],
  [{ movementType: 'transfer-out' }, 'stockMovement.transferMissingGroup'],
  [{ movementType: 'merge-in', lotId: null }, 'stockMovement.mergeMissingLot'],
  [
    { refSaleId, transferGroupId, reason: 'other', countedOnHand: 0 },
    'stockMovement.nonSaleHasReference',
    'stockMovement.nonTransferHasGroup',
    'stockMovement.nonAdjustmentHasReason',
    'stockMovement.nonAdjustmentHasCount',
  ],
])('movement with %j', (changes, ...codes) => {
  const { success, error } = stockMovementSchema.safeParse(sampleMovement(changes));
  expect(extractSchemaIssues(error).map(({ code }) => code)).toEqual(codes);
  expect(success).toBe(codes.length === 0);
});

it('puts movements from before there were locations into the store', () => {
  const { locationId, lotId, transferGroupId: group, ...old } = sampleMovement();
  expect(stockMovementSchema.parse(old)).toMatchObject({
    locationId: '00000000-0000-4000-8000-000000000001',
    lotId: null,
    transferGroupId: null,
  });
});
