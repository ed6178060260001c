import { isDraftInStoreScope } from '../../accounting/drafts/draft-rules';
import { loadOpenSaleDrafts } from '../../accounting/drafts/draft-store';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { loadLocalCustomerDebtProjections, loadLocalCustomers } from '../../store/table-readers';
import type { CustomerListSource } from '../balances/customer-list-rows';
import { loadAllAccountingRows } from '../balances/load-customer-ledger';

export async function loadCustomerList(
  currentStore: LocalCurrentStoreContext | null,
): Promise<CustomerListSource> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [customers, customerDebtProjections, drafts, rows] = await Promise.all([
    loadLocalCustomers(pendingChanges),
    loadLocalCustomerDebtProjections(pendingChanges),
    loadOpenSaleDrafts(),
    loadAllAccountingRows(pendingChanges),
  ]);
  return {
    ...rows,
    customers,
    customerDebtProjections,
    drafts: drafts.filter((draft) => isDraftInStoreScope(draft, currentStore)),
    // Without the time at which it was worked out, so that the same store stays the same.
    currentStore: currentStore && { storeId: currentStore.storeId, source: currentStore.source },
    pendingCustomerIds: pendingChanges
      .filter(({ table, operation }) => table === 'customers' && operation === 'upsert')
      .map(({ recordId }) => recordId),
    useSellerVisibleSettlementVoidFallback: currentStore?.source === 'seller-assignment',
  };
}
