import { loadOpenSaleDrafts } from '../../accounting/drafts/draft-store';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import { isInCurrentStore } from '../../store/store-scope';

/** A draft that nobody has put anything into does not count as work in progress. */
export function isOpenSaleDraft({ status, lines, total, customerId, note }: SaleDraft): boolean {
  const isEmpty = lines.length === 0 && total === 0 && !customerId && !note?.trim();
  return status === 'draft' && !isEmpty;
}

export async function countOpenSaleDrafts(context: LocalCurrentStoreContext | null): Promise<number> {
  if (!context?.storeId) return 0;
  const drafts = await loadOpenSaleDrafts();
  return drafts.filter((draft) => isInCurrentStore(draft, context) && isOpenSaleDraft(draft)).length;
}
