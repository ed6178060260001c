import { loadOpenSaleDrafts } from '../../../accounting/drafts/draft-store';
import {
  loadCustomerDebtProjection,
  withPurchasesElsewhere,
} from '../../../accounting/ledger/accounting-rows';
import type { LocalPendingChange } from '../../../domain/commands/sync-records';
import type { PaymentMethodLabels } from '../../../domain/records/app-settings';
import type { Customer } from '../../../domain/records/customers';
import type { Payment, PaymentAllocation } from '../../../domain/records/payments';
import type { CustomerDebtProjection } from '../../../domain/records/projections';
import type { SaleDraft } from '../../../domain/records/sale-drafts';
import type { Sale } from '../../../domain/records/sales';
import type { Store } from '../../../domain/records/stores';
import { loadStockOverview } from '../../../store/other-stores';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { pendingIdsOf } from '../../../store/pending-changes';
import { uniqueById } from '../../../store/record-lists';
import { loadLocalAppSettings, loadLocalStores, loadRecordsWhere } from '../../../store/table-readers';
import { loadCustomerLedger } from '../../balances/load-customer-ledger';

/** One customer's records of all stores, as far as this device holds them. What a sale consists of is read when it is opened. */
export interface CustomerDetailSource {
  customer: Customer | null;
  customerDebtProjection: CustomerDebtProjection | null;
  drafts: SaleDraft[];
  sales: Sale[];
  payments: Payment[];
  paymentAllocations: PaymentAllocation[];
  stores: Pick<Store, 'id' | 'name'>[];
  paymentMethodLabels: PaymentMethodLabels | undefined;
  /** What of them still waits for the server. */
  pendingSaleIds: ReadonlySet<string>;
  pendingPaymentIds: ReadonlySet<string>;
}

export async function loadCustomerDetailSource(customerId: string): Promise<CustomerDetailSource> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [[customer = null], customerDebtProjection, drafts, own, stores, settings] = await Promise.all([
    loadRecordsWhere('customers', 'id', [customerId], pendingChanges),
    loadCustomerDebtProjection(customerId, pendingChanges),
    loadOpenSaleDrafts(),
    loadCustomerLedger(customerId, pendingChanges),
    loadStoreNames(pendingChanges),
    loadLocalAppSettings(pendingChanges),
  ]);
  return {
    customer,
    customerDebtProjection,
    drafts: drafts.filter((draft) => draft.customerId === customerId),
    ...(await withPurchasesElsewhere(customerId, own, pendingChanges)),
    stores,
    paymentMethodLabels: settings?.paymentMethodLabels,
    pendingSaleIds: pendingIdsOf('sales', pendingChanges),
    pendingPaymentIds: pendingIdsOf('payments', pendingChanges),
  };
}

/** A seller's device knows the other stores from the stock overview only. */
async function loadStoreNames(
  pendingChanges: readonly LocalPendingChange[],
): Promise<CustomerDetailSource['stores']> {
  const [stores, overview] = await Promise.all([loadLocalStores(pendingChanges), loadStockOverview([])]);
  return uniqueById([...overview.stores, ...stores]);
}
