import { addSafeIntegers, subtractSafeIntegers, sumSafeIntegers } from '../../domain/format/integers';
import { type CustomerDebtProjection, customerDebtProjectionSchema } from '../../domain/records/projections';
import type { LocalPendingChange } from '../../domain/records/sync';
import { loadRecordsWhere } from '../../store/table-readers';
import { writeChange } from '../../sync/queue/write-change';
import { beginAccountingWrite } from '../accounting-write';
import { loadCustomerAccountingRows, loadCustomerDebtProjection } from '../ledger/accounting-rows';
import { withCreditOffset } from '../ledger/credit-offset';
import { offsetCreditAgainstDebt } from '../ledger/debt-projection-rules';
import {
  buildSettlementVoidRecords,
  previewSettlementVoid,
  type SettlementVoidRecords,
  type SettlementVoidRows,
} from './settlement-void-rules';

export async function voidSettlement(paymentId: string): Promise<void> {
  const { session } = await beginAccountingWrite('canVoidPayments');
  return writeChange(session, async (pendingChanges) => {
    const rows = await loadSettlementForVoid(paymentId, pendingChanges);
    const { customerId, storeId } = rows.payment;
    const records = prepareSettlementVoid(rows);
    const projection = customerId ? await loadCustomerDebtProjection(customerId, pendingChanges) : null;
    const projected = projection && projectDebtAfterSettlementVoid({ projection, ...records });
    return {
      request: await withCreditOffset(
        { type: 'payment.void-settlement', payload: records },
        { session, customerId, storeId, pendingChanges, projected },
      ),
      balances: [projected],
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

export function projectDebtAfterSettlementVoid({
  projection,
  reversalPayments,
  reversalPaymentAllocations,
}: SettlementVoidRecords & { projection: CustomerDebtProjection }): CustomerDebtProjection {
  const reopened = sumSafeIntegers(
    reversalPaymentAllocations.map(({ amount }) => amount),
    'Optimistic voided settlement allocation total',
  );
  const credit = sumSafeIntegers(
    reversalPayments.filter(({ saleId }) => saleId === null).map(({ amount }) => amount),
    'Optimistic voided settlement credit',
  );
  const creditLabel = 'Optimistic customer credit balance after settlement void';
  return customerDebtProjectionSchema.parse(
    offsetCreditAgainstDebt({
      ...projection,
      outstandingBalance: addSafeIntegers(
        projection.outstandingBalance,
        reopened,
        'Optimistic customer outstanding balance after settlement void',
      ),
      creditBalance: Math.max(0, subtractSafeIntegers(projection.creditBalance, credit, creditLabel)),
      updatedAt: Math.max(projection.updatedAt, ...reversalPayments.map(({ createdAt }) => createdAt)),
    }),
  );
}
