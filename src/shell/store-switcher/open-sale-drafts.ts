import { loadOpenSaleDrafts } from '../../accounting/drafts/draft-store';
import { isOpenSaleDraft } from '../../domain/records/sale-drafts';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import { isInCurrentStore } from '../../store/store-scope';

export async function countOpenSaleDrafts(context: LocalCurrentStoreContext | null): Promise<number> {
  if (!context?.storeId) return 0;
  const drafts = await loadOpenSaleDrafts();
  return drafts.filter((draft) => isInCurrentStore(draft, context) && isOpenSaleDraft(draft)).length;
}
