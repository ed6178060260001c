import type { PaymentAllocation } from '../records/payments';
import type { ChangeRecord, SyncedTable } from './change-records';

export function buildUpsertChange(
  table: SyncedTable,
  recordId: string,
  payload: unknown,
  changedAt: number,
): ChangeRecord {
  return { version: 0, table, recordId, operation: 'upsert', payload, changedAt };
}

export function buildDeleteChange(table: SyncedTable, recordId: string, changedAt: number): ChangeRecord {
  return { version: 0, table, recordId, operation: 'delete', payload: null, changedAt };
}

/** Members that a command may leave out, and lists that older commands lack, give no change. */
export function upserts<Row extends { id: string }>(
  table: SyncedTable,
  records: readonly (Row | null | undefined)[] | null | undefined,
  time: number | ((record: Row) => number),
): ChangeRecord[] {
  return (records ?? [])
    .filter((record) => record !== null && record !== undefined)
    .map((record) =>
      buildUpsertChange(table, record.id, record, typeof time === 'number' ? time : time(record)),
    );
}

export function deletes(
  table: SyncedTable,
  recordIds: readonly string[] | undefined,
  changedAt: number,
): ChangeRecord[] {
  return (recordIds ?? []).map((recordId) => buildDeleteChange(table, recordId, changedAt));
}

export function buildPaymentAllocationChanges(
  allocations: readonly PaymentAllocation[] | null | undefined,
): ChangeRecord[] {
  return upserts('paymentAllocations', allocations, atCreation);
}

export function atUpdate(record: { updatedAt: number }): number {
  return record.updatedAt;
}

export function atCreation(record: { createdAt: number }): number {
  return record.createdAt;
}
