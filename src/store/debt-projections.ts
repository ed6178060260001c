import type { LocalPendingChange } from '../domain/commands/sync-records';
import { compareTexts } from '../domain/format/collation';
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
  const changes = pendingChangesOfTable(pendingChanges, 'customerDebtProjections').sort(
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
