import type { LocalPendingChange } from '../domain/commands/sync-records';
import { compareTexts } from '../domain/format/collation';
import { addSafeIntegers, subtractSafeIntegers } from '../domain/format/integers';
import { type CustomerDebtProjection, customerDebtProjectionSchema } from '../domain/records/projections';
import { comparePendingChanges, pendingChangesOfTable, rowOf } from './pending-changes';

/**
 * One projection for each customer whom the server knows: the newest pending one, else the newest
 * confirmed one. A customer without a confirmed projection has none.
 */
export function effectiveCustomerDebtProjections(
  projections: readonly CustomerDebtProjection[],
  pendingChanges: readonly LocalPendingChange[],
): CustomerDebtProjection[] {
  const pending = latestPendingUpserts(pendingChanges);
  return [...latestConfirmedProjections(projections).values()].map((confirmed) => {
    const change = pending.get(confirmed.customerId);
    return change ? rowOf(change, (payload) => customerDebtProjectionSchema.parse(payload)) : confirmed;
  });
}

export function effectiveDebtProjectionOf(input: {
  customerDebtProjections: readonly CustomerDebtProjection[];
  pendingChanges: readonly LocalPendingChange[];
  customerId: string;
}): CustomerDebtProjection | null {
  const effective = effectiveCustomerDebtProjections(input.customerDebtProjections, input.pendingChanges);
  return effective.find(({ customerId }) => customerId === input.customerId) ?? null;
}

/** Below 0 for money of his that the shop holds. */
export function owedBy(balance: CustomerDebtProjection | undefined): number {
  return balance ? subtractSafeIntegers(balance.outstandingBalance, balance.creditBalance) : 0;
}

/**
 * The server's balance may have changed since a command was made that still waits, and an earlier command may have been
 * refused. Returns the waiting balances that have to be others now.
 */
export function followServerBalances(
  projections: readonly CustomerDebtProjection[],
  pendingChanges: readonly LocalPendingChange[],
): LocalPendingChange[] {
  const owed = new Map(
    [...latestConfirmedProjections(projections)].map(([customerId, row]) => [customerId, owedBy(row)]),
  );
  return [...pendingChanges].sort(comparePendingChanges).flatMap((change) => {
    const payload = change.payload as CustomerDebtProjection;
    const before = owed.get(payload.customerId);
    // Commands of older versions don't tell what they change.
    if (before === undefined || change.balanceChange === undefined) {
      owed.delete(payload.customerId);
      return [];
    }
    const after = addSafeIntegers(before, change.balanceChange);
    owed.set(payload.customerId, after);
    if (after === owedBy(payload)) return [];
    const balance = { outstandingBalance: Math.max(after, 0), creditBalance: Math.max(-after, 0) };
    return { ...change, payload: { ...payload, ...balance } };
  });
}

function latestConfirmedProjections(
  projections: readonly CustomerDebtProjection[],
): Map<string, CustomerDebtProjection> {
  const latest = new Map<string, CustomerDebtProjection>();
  for (const projection of projections) {
    const known = latest.get(projection.customerId);
    if (!known || isNewer(projection, known)) {
      latest.set(projection.customerId, projection);
    }
  }
  return latest;
}

function isNewer(candidate: CustomerDebtProjection, known: CustomerDebtProjection): boolean {
  return (candidate.updatedAt - known.updatedAt || compareTexts(candidate.id, known.id)) > 0;
}

function latestPendingUpserts(
  pendingChanges: readonly LocalPendingChange[],
): Map<string, LocalPendingChange> {
  const changes = pendingChangesOfTable(pendingChanges, 'customerDebtProjections').toSorted(
    comparePendingChanges,
  );
  const byRecordId = new Map<string, LocalPendingChange>();
  for (const change of changes) {
    // Removed first, so that the map's order is the order of the last changes.
    byRecordId.delete(change.recordId);
    if (change.operation === 'upsert') byRecordId.set(change.recordId, change);
  }
  return new Map(
    [...byRecordId.values()].map((change) => [(change.payload as CustomerDebtProjection).customerId, change]),
  );
}
