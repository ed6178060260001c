import { compareTexts } from '../domain/collections';
import { type CustomerDebtProjection, customerDebtProjectionSchema } from '../domain/records/projections';
import type { LocalPendingChange } from '../domain/records/sync';
import { comparePendingChanges, pendingChangesOfTable } from './pending-changes';

/**
 * One projection for each customer whom the server knows: the newest pending one, else the newest
 * confirmed one. A customer without a confirmed projection has none.
 */
export function effectiveCustomerDebtProjections(
  projections: readonly CustomerDebtProjection[],
  pendingChanges: readonly LocalPendingChange[],
): CustomerDebtProjection[] {
  const pending = latestPendingProjections(pendingChanges);
  return [...latestConfirmedProjections(projections).values()].map(
    (confirmed) => pending.get(confirmed.customerId) ?? confirmed,
  );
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

function latestPendingProjections(
  pendingChanges: readonly LocalPendingChange[],
): Map<string, CustomerDebtProjection> {
  const changes = pendingChangesOfTable(pendingChanges, 'customerDebtProjections').sort(
    comparePendingChanges,
  );
  const byRecordId = new Map<string, CustomerDebtProjection>();
  for (const change of changes) {
    // Removed first, so that the map's order is the order of the last changes.
    byRecordId.delete(change.recordId);
    if (change.operation === 'upsert') {
      byRecordId.set(change.recordId, customerDebtProjectionSchema.parse(change.payload));
    }
  }
  return new Map([...byRecordId.values()].map((projection) => [projection.customerId, projection]));
}
