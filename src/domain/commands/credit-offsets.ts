import { z } from 'zod';
import { collectionSizeLimits } from '../records/limits';
import { type PaymentAllocation, paymentAllocationSchema } from '../records/payments';
import { rejectRepeatedIds } from './collection-rules';

/** Spends the customer's unspent credit on his open sales, once the command's own records are in place. */
export const creditOffsetAllocationsSchema = z
  .array(paymentAllocationSchema)
  .max(collectionSizeLimits.accountingAllocations)
  .optional();

export function checkCreditOffsetAllocations(
  payload: { readonly creditOffsetAllocations?: readonly PaymentAllocation[] | undefined },
  context: z.RefinementCtx,
): void {
  rejectRepeatedIds(context, payload, 'creditOffsetAllocations');
}
