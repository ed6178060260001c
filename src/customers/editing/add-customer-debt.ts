import { buildDebtEntry } from '../../accounting/finalize/debt-entries';
import { assertActiveCustomer, loadOrStartDebtProjection } from '../../accounting/ledger/accounting-rows';
import { settledChange } from '../../accounting/ledger/credit-offset';
import { projectDebtAfterSale } from '../../accounting/ledger/debt-projection-rules';
import { finalizerFieldsOf } from '../../accounting/ledger/finalizer';
import { normalizeTypedNote } from '../../accounting/ledger/reversal-links';
import { toDayKey } from '../../domain/format/days';
import { beginWrite } from '../../session/begin-write';
import { loadRecordsWhere } from '../../store/table-readers';
import { writeChange } from '../../sync/queue/write-change';

export interface CustomerDebtInput {
  customerId: string;
  /** Above 0. */
  amount: number;
  /** Empty or absent: today. */
  dayKey?: string | null;
  note?: string | null;
}

/** A debt that no goods stand for, an old one that comes into the book for example. */
export async function addCustomerDebt({
  customerId,
  amount,
  dayKey,
  note,
}: CustomerDebtInput): Promise<void> {
  const writer = await beginWrite('canRecordPayments');
  const { session, user, storeId } = writer;
  return writeChange(session, async (pendingChanges) => {
    const [customer] = await loadRecordsWhere('customers', 'id', [customerId], pendingChanges);
    assertActiveCustomer(customer);
    const now = Date.now();
    const sale = buildDebtEntry({
      storeId,
      customerId,
      dayKey: dayKey || toDayKey(now),
      note: normalizeTypedNote(note),
      amount,
      now,
      finalizerFields: finalizerFieldsOf(user),
    });
    const projection = await loadOrStartDebtProjection(customerId, writer, pendingChanges, now);
    const projected =
      projection && projectDebtAfterSale({ projection, sale, payment: null, paymentAllocations: [] });
    return {
      ...(await settledChange(
        { type: 'customer.add-debt', payload: { sale } },
        { session, customerId, storeId, pendingChanges, projected },
      )),
      result: undefined,
    };
  });
}
