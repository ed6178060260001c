import { isDraftInStoreScope } from '../../accounting/drafts/draft-rules';
import { loadOpenSaleDrafts } from '../../accounting/drafts/draft-store';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { computeStoreContextAhead } from '../../store/store-context';
import { loadLocalCustomerDebtProjections, loadLocalCustomers } from '../../store/table-readers';
import { keptReading } from '../../ui/kept-reading';
import { loadCustomerFigures } from '../balances/customer-figures';
import type { CustomerListSource } from '../balances/customer-list-rows';

export async function loadCustomerList(
  currentStore: LocalCurrentStoreContext | null,
): Promise<CustomerListSource> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [customers, customerDebtProjections, drafts, figures] = await Promise.all([
    loadLocalCustomers(pendingChanges),
    loadLocalCustomerDebtProjections(pendingChanges),
    loadOpenSaleDrafts(),
    loadCustomerFigures(pendingChanges, currentStore?.source === 'seller-assignment'),
  ]);
  return {
    customers,
    customerDebtProjections,
    figures,
    drafts: drafts.filter((draft) => isDraftInStoreScope(draft, currentStore)),
    pendingCustomerIds: pendingChanges
      .filter(({ table, operation }) => table === 'customers' && operation === 'upsert')
      .map(({ recordId }) => recordId),
  };
}

export const customerListAhead = keptReading(async () => {
  const currentStore = await computeStoreContextAhead();
  return { currentStore, source: await loadCustomerList(currentStore) };
});
