import { loadOpenSaleDrafts } from '../../accounting/drafts/draft-store';
import { isOpenSaleDraft } from '../../domain/records/sale-drafts';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { loadRecordsWhere } from '../../store/table-readers';

export interface OpenCart {
  id: string;
  customerName: string | null;
  itemCount: number;
  total: number;
}

/** The carts that are being filled, in whatever store, newest first. They exist on this phone only. */
export async function loadOpenCarts(): Promise<OpenCart[]> {
  const drafts = (await loadOpenSaleDrafts()).filter(isOpenSaleDraft);
  const customerIds = drafts.flatMap(({ customerId }) => customerId ?? []);
  const customers = await loadRecordsWhere('customers', 'id', customerIds, await loadOverlayPendingChanges());
  const names = new Map<string | null, string>(customers.map(({ id, name }) => [id, name]));
  return drafts
    .toSorted((left, right) => right.updatedAt - left.updatedAt)
    .map(({ id, customerId, lines, total }) => ({
      id,
      customerName: names.get(customerId) ?? null,
      itemCount: lines.reduce((sum, { quantity }) => sum + quantity, 0),
      total,
    }));
}
