import type { SaleDraft } from '../../domain/records/sale-drafts';

/** What was tapped shows at once. On a busy phone the cart on screen is an older one for a while longer. */
export interface AskedEdit {
  /** The `updatedAt` of the cart that was stored with it. */
  storedAt: number;
}

export const notStoredYet = Number.POSITIVE_INFINITY;

/** Whether the cart on screen lacks the edit. */
export function isAheadOf(cart: Pick<SaleDraft, 'updatedAt'> | null, { storedAt }: AskedEdit): boolean {
  return (cart?.updatedAt ?? 0) < storedAt;
}
