import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import { beginWrite } from '../../session/begin-write';
import { loadRecordsWhere } from '../../store/table-readers';
import { writeChange } from '../../sync/queue/write-change';
import { loadCustomerAccountingRows, loadCustomerDebtProjection } from '../ledger/accounting-rows';
import { settledChange } from '../ledger/credit-offset';
import { sumAmounts } from '../ledger/customer-ledger';
import { changeBalance } from '../ledger/debt-projection-rules';
import {
  buildSettlementVoidRecords,
  previewSettlementVoid,
  type SettlementVoidRecords,
  type SettlementVoidRows,
} from './settlement-void-rules';

export async function voidSettlement(paymentId: string): Promise<void> {
  const { session } = await beginWrite('canVoidPayments');
  return writeChange(session, async (pendingChanges) => {
    const rows = await loadSettlementForVoid(paymentId, pendingChanges);
    const { customerId, storeId } = rows.payment;
    const records = prepareSettlementVoid(rows);
    const projection = customerId ? await loadCustomerDebtProjection(customerId, pendingChanges) : null;
    const projected = projection && projectDebtAfterSettlementVoid(projection, records);
    return {
      ...(await settledChange(
        { type: 'payment.void-settlement', payload: records },
        { session, customerId, storeId, pendingChanges, projected },
      )),
      result: undefined,
    };
  });
}

export async function loadSettlementForVoid(
  paymentId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<SettlementVoidRows> {
  const [[payment], own] = await Promise.all([
    loadRecordsWhere('payments', 'id', [paymentId], pendingChanges),
    loadRecordsWhere('paymentAllocations', 'paymentId', [paymentId], pendingChanges),
  ]);
  if (payment === undefined) throw new Error('Платеж не найден.');
  if (payment.kind !== 'settlement' || payment.customerId === null) {
    return { payment, allPayments: [payment], paymentAllocations: own, sales: [] };
  }
  const rows = await loadCustomerAccountingRows({
    customerId: payment.customerId,
    pendingChanges,
    additionalSaleIds: own.map(({ saleId }) => saleId),
    additionalPaymentIds: [paymentId],
    allocationPaymentIds: [paymentId],
  });
  return {
    payment,
    allPayments: rows.payments,
    paymentAllocations: rows.paymentAllocations,
    sales: rows.sales,
  };
}

export function prepareSettlementVoid(
  rows: SettlementVoidRows,
): SettlementVoidRecords & { paymentId: string; paymentAllocationIds: string[] } {
  const { paymentId, allocationIds, eligibility } = previewSettlementVoid(rows);
  if (!eligibility.canVoid) {
    throw new Error(eligibility.blockingReason ?? 'Это погашение нельзя аннулировать.');
  }
  const records = buildSettlementVoidRecords({ ...rows, now: Date.now() });
  return { paymentId, paymentAllocationIds: allocationIds, ...records };
}

function projectDebtAfterSettlementVoid(
  projection: CustomerDebtProjection,
  { reversalPayments, reversalPaymentAllocations }: SettlementVoidRecords,
): CustomerDebtProjection {
  return changeBalance(projection, {
    debt: sumAmounts(reversalPaymentAllocations),
    credit: -sumAmounts(reversalPayments.filter(({ saleId }) => saleId === null)),
    at: Math.max(...reversalPayments.map(({ createdAt }) => createdAt)),
  });
}
