import { addSafeIntegers, subtractSafeIntegers, sumSafeIntegers } from '../domain/format/integers';
import type { Payment } from '../domain/records/payments';
import { type CustomerDebtProjection, customerDebtProjectionSchema } from '../domain/records/projections';
import type { AuthSession } from '../domain/records/session';
import type { LocalPendingChange } from '../domain/records/sync';
import { posDatabase } from '../store/database';
import { loadOverlayPendingChanges } from '../store/overlay';
import { loadRecordsWhere } from '../store/table-readers';
import { loadCustomerAccountingRows, loadCustomerDebtProjection } from './accounting-rows';
import { beginAccountingWrite, inTurn, queueAccountingCommand } from './accounting-write';
import { applyCreditOffsetLocally, buildCreditOffsetAllocations } from './credit-offset';
import { offsetCreditAgainstDebt } from './debt-projection-rules';
import {
  buildSettlementVoidRecords,
  previewSettlementVoid,
  type SettlementVoidRecords,
  type SettlementVoidRows,
} from './settlement-void-rules';

export async function voidSettlement(paymentId: string): Promise<void> {
  const { session } = await beginAccountingWrite('canVoidPayments');
  return session === null
    ? voidSettlementLocally(paymentId)
    : inTurn(() => queueSettlementVoid(paymentId, session));
}

async function queueSettlementVoid(paymentId: string, session: AuthSession): Promise<void> {
  const pendingChanges = await loadOverlayPendingChanges();
  const rows = await loadSettlementForVoid(paymentId, pendingChanges);
  const { customerId, storeId } = rows.payment;
  const records = prepareSettlementVoid(rows);
  const projection = customerId && (await loadCustomerDebtProjection(customerId, pendingChanges));
  const projected = projection ? projectDebtAfterSettlementVoid({ projection, ...records }) : null;
  const creditOffsetAllocations = await buildCreditOffsetAllocations({
    customerId,
    pendingChanges,
    records: {
      payments: records.reversalPayments,
      paymentAllocations: records.reversalPaymentAllocations,
    },
    offsetAt: latestReversalTime(rows.payment, records.reversalPayments),
    fallbackStoreId: storeId ?? null,
    expectedBalanceAfter: projected,
  });
  await queueAccountingCommand(
    session,
    {
      type: 'payment.void-settlement',
      payload: { ...records, ...(creditOffsetAllocations.length > 0 && { creditOffsetAllocations }) },
    },
    [projected],
  );
}

export function voidSettlementLocally(paymentId: string): Promise<void> {
  const { sales, payments, paymentAllocations } = posDatabase;
  return posDatabase.transaction('rw', [sales, payments, paymentAllocations], async () => {
    const rows = await loadSettlementForVoid(paymentId, []);
    const { reversalPayments, reversalPaymentAllocations } = prepareSettlementVoid(rows);
    await payments.bulkAdd(reversalPayments);
    await paymentAllocations.bulkAdd(reversalPaymentAllocations);
    await applyCreditOffsetLocally({
      customerId: rows.payment.customerId,
      offsetAt: latestReversalTime(rows.payment, reversalPayments),
      fallbackStoreId: rows.payment.storeId ?? null,
    });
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

export function latestReversalTime(payment: Payment, reversalPayments: readonly Payment[]): number {
  return Math.max(payment.createdAt, ...reversalPayments.map(({ createdAt }) => createdAt));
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
