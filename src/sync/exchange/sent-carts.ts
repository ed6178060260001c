import type { ChangeRecord } from '../../domain/commands/change-records';
import type { VisibilityIdentity } from '../../domain/commands/sync-records';
import { isCorrectionDraft, type SaleDraft, saleDraftSchema } from '../../domain/records/sale-drafts';
import { posDatabase } from '../../store/database';

/** The server holds a cart as it was last sent, or as a sale by now. */
export function isOlderCart(sent: SaleDraft, here: SaleDraft): boolean {
  return sent.status === 'draft' && sent.updatedAt < here.updatedAt;
}

/** What was put into a cart since it was sent stays in it. Runs inside the transaction that applies the changes. */
export async function withoutOlderCarts(changes: readonly ChangeRecord[]): Promise<ChangeRecord[]> {
  const carts = changes.filter(({ table, operation }) => table === 'saleDrafts' && operation === 'upsert');
  const stored = await posDatabase.saleDrafts.bulkGet(carts.map(({ recordId }) => recordId));
  const older = new Set(
    carts.filter(({ payload }, index) => {
      const here = stored[index];
      return here !== undefined && isOlderCart(saleDraftSchema.parse(payload), here);
    }),
  );
  return changes.filter((change) => !older.has(change));
}

/** A member who was moved goes on with his cart where he works now. A correction belongs to the store of its sale. */
export function inReachableStore(draft: SaleDraft, identity: VisibilityIdentity | null): SaleDraft {
  if (!identity || !draft.storeId || isCorrectionDraft(draft)) return draft;
  const isOwner = identity.role === 'owner';
  const storeId = isOwner ? identity.selectedStoreId : identity.assignedStoreId;
  const isReachable = isOwner
    ? identity.activeStoreIds.includes(draft.storeId)
    : draft.storeId === identity.assignedStoreId;
  return isReachable || !storeId ? draft : { ...draft, storeId };
}
