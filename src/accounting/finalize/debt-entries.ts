import { generateOrderedUuid } from '../../domain/records/ids';
import { type Sale, saleSchema } from '../../domain/records/sales';
import type { FinalizerFields } from '../ledger/finalizer';

/** A debt without goods is kept as a sale of nothing that is owed in full. */
export function buildDebtEntry({
  amount,
  now,
  finalizerFields,
  ...entry
}: Pick<Sale, 'storeId' | 'customerId' | 'dayKey' | 'note'> &
  Partial<Pick<Sale, 'saleType' | 'correctsSaleId'>> & {
    amount: number;
    now: number;
    finalizerFields: FinalizerFields;
  }): Sale {
  return saleSchema.parse({
    saleType: 'wholesale',
    correctsSaleId: null,
    ...entry,
    id: generateOrderedUuid(),
    status: 'finalized',
    originType: 'opening-balance',
    subtotal: amount,
    total: amount,
    paidTotal: 0,
    debtRemaining: amount,
    voidedBySaleId: null,
    voidsSaleId: null,
    voidReason: null,
    ...finalizerFields,
    createdAt: now,
    updatedAt: now,
    finalizedAt: now,
  });
}
