import { withCurrentDay } from '../../accounting/drafts/draft-store';
import {
  loadCustomerDebtProjection,
  loadCustomerWithAccountingRows,
  withPurchasesElsewhere,
} from '../../accounting/ledger/accounting-rows';
import { customerBalance } from '../../accounting/ledger/customer-balance';
import { hasOpenBalance, isCustomerDeleted } from '../../accounting/ledger/hidden-customers';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { Customer } from '../../domain/records/customers';
import { saleDraftSchema } from '../../domain/records/sale-drafts';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { beginWrite } from '../../session/begin-write';
import { posDatabase } from '../../store/database';
import { writeChange } from '../../sync/queue/write-change';

export const hideCustomerWithBalanceMessage =
  'Нельзя скрыть клиента, пока у него открытый долг или кредит. Сначала доведите баланс до нуля.';

export interface CustomerRemoval {
  mode: 'soft-delete' | 'hard-delete';
  clearedDraftCount: number;
}

/**
 * Whoever ever bought or paid is only hidden, so that his sales and payments keep their customer. With a server so is
 * everybody: another phone may have sold to him and not been able to say so yet.
 */
export function customerRemovalMode(hasHistory: boolean): CustomerRemoval['mode'] {
  return hasHistory || isRemoteSyncEnabled() ? 'soft-delete' : 'hard-delete';
}

export async function deleteCustomer(customerId: string): Promise<CustomerRemoval> {
  const { session } = await beginWrite('canEditCustomers');
  return writeChange(session, async (pendingChanges) => {
    const { customer, ...facts } = await loadCustomerBalanceFacts(customerId, pendingChanges);
    if (customer === null) throw new Error('Клиент не найден.');
    if (isCustomerDeleted(customer)) throw new Error('Этот клиент уже скрыт.');
    if (facts.hasOpenBalance) throw new Error(hideCustomerWithBalanceMessage);

    const removal: CustomerRemoval = {
      mode: customerRemovalMode(facts.hasSales || facts.hasPayments),
      clearedDraftCount: 0,
    };
    return {
      commands: [
        removal.mode === 'soft-delete'
          ? {
              type: 'customer.upsert',
              payload: { customer: markCustomerDeleted(customer) },
              baseUpdatedAt: customer.updatedAt,
            }
          : { type: 'customer.delete', payload: { customerId } },
      ],
      inTransaction: {
        tables: [posDatabase.saleDrafts],
        run: async () => {
          removal.clearedDraftCount = await detachCustomerDrafts(customerId);
        },
      },
      result: removal,
    };
  });
}

function markCustomerDeleted(customer: Customer): Customer {
  const now = Date.now();
  return { ...customer, updatedAt: now, deletedAt: now };
}

interface CustomerBalanceFacts {
  customer: Customer | null;
  /** Of any kind and state, a voided one as well. */
  hasSales: boolean;
  hasPayments: boolean;
  hasOpenBalance: boolean;
}

async function loadCustomerBalanceFacts(
  customerId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<CustomerBalanceFacts> {
  const { customer, ...own } = await loadCustomerWithAccountingRows({ customerId, pendingChanges });
  const projection = await loadCustomerDebtProjection(customerId, pendingChanges);
  const rows = await withPurchasesElsewhere(customerId, own, pendingChanges);
  return {
    customer,
    hasSales: rows.sales.length > 0,
    hasPayments: rows.payments.length > 0,
    hasOpenBalance: hasOpenBalance(projection ?? customerBalance(customerId, rows)),
  };
}

/** Open carts stay, without a customer. They lie on this device only. */
async function detachCustomerDrafts(customerId: string): Promise<number> {
  const { saleDrafts } = posDatabase;
  const drafts = await saleDrafts.where({ customerId }).toArray();
  const open = drafts.filter(({ status }) => status === 'draft');
  const now = Date.now();
  await saleDrafts.bulkPut(
    // Each has a time of its own: the newest cart is the one that opens.
    open.map((draft, index) =>
      saleDraftSchema.parse({ ...withCurrentDay(draft, now), customerId: null, updatedAt: now + index }),
    ),
  );
  return open.length;
}
