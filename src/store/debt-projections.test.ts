import { expect, it } from 'vitest';
import type { LocalPendingChange } from '../domain/commands/sync-records';
import type { CustomerDebtProjection } from '../domain/records/projections';
import { effectiveCustomerDebtProjections, effectiveDebtProjectionOf } from './debt-projections';

const customerId = '11111111-1111-4111-8111-111111111111';
const strangerId = '22222222-2222-4222-8222-222222222222';

function projection(lastDigit: string, outstandingBalance: number, customer = customerId) {
  return {
    id: `33333333-3333-4333-8333-33333333333${lastDigit}`,
    customerId: customer,
    outstandingBalance,
    creditBalance: 0,
    updatedAt: 1_000,
  } as CustomerDebtProjection;
}

function change(
  createdAt: number,
  operation: 'upsert' | 'delete',
  row: CustomerDebtProjection,
): LocalPendingChange {
  return {
    id: `44444444-4444-4444-8444-44444444444${createdAt}:0`,
    mutationId: `44444444-4444-4444-8444-44444444444${createdAt}`,
    table: 'customerDebtProjections',
    recordId: row.id,
    operation,
    payload: operation === 'upsert' ? row : null,
    changeIndex: 0,
    createdAt,
  };
}

const confirmed = [projection('b', 200), projection('a', 100)];

it.each([
  ['the greater id of two equally new rows', [], 200],
  [
    'the last pending row',
    [change(2, 'upsert', projection('a', 50)), change(1, 'upsert', confirmed[0]!)],
    50,
  ],
  [
    'the confirmed row again once the pending one is deleted',
    [change(1, 'upsert', projection('a', 50)), change(2, 'delete', projection('a', 50))],
    200,
  ],
])('uses %s', (_name, pendingChanges, balance) => {
  const effective = effectiveDebtProjectionOf({
    customerDebtProjections: confirmed,
    pendingChanges,
    customerId,
  });
  expect(effective?.outstandingBalance).toBe(balance);
});

it('knows no debt of a customer whom the server has not confirmed', () => {
  const pendingChanges = [change(1, 'upsert', projection('c', 70, strangerId))];
  expect(effectiveCustomerDebtProjections(confirmed, pendingChanges)).toEqual([confirmed[0]]);
  expect(
    effectiveDebtProjectionOf({ customerDebtProjections: [], pendingChanges, customerId: strangerId }),
  ).toBeNull();
});
