import { z } from 'zod';
import { nonBlankTextSchema, nonNegativeSafeIntegerSchema, record, timestampSchema } from '../records/fields';
import { recordSchemas, type TableRecords } from '../records/record-schemas';

export type SyncedTable = keyof TableRecords;
export const syncedTableSchema = z.enum(Object.keys(recordSchemas) as [SyncedTable, ...SyncedTable[]]);

export const changeOperationSchema = z.enum(['upsert', 'delete']);
export type ChangeOperation = z.infer<typeof changeOperationSchema>;

/** One change of one row. Its row is checked against the table's own schema when it is applied. */
export const changeRecordSchema = record(() => ({
  version: nonNegativeSafeIntegerSchema,
  table: syncedTableSchema,
  recordId: nonBlankTextSchema,
  operation: changeOperationSchema,
  payload: z.unknown().optional(),
  changedAt: timestampSchema,
}));
export type ChangeRecord = z.infer<typeof changeRecordSchema>;
