import type { SyncedTable } from '../domain/commands/change-records';
import type { SyncMutation } from '../domain/commands/sync-records';
import type { TableRecords } from '../domain/records/record-schemas';
import { storedMutation, testId, testNow } from '../store/test-device';
import type { RecordLookup } from './status/card-writer';
import type { UnresolvedMutationView } from './status/unresolved-mutations';

interface SaleFields {
  saleType?: string;
  customerId?: string;
  total?: number;
  paidTotal?: number;
  debtRemaining?: number;
  lines?: object[];
  method?: string;
}

/** The part of a sale's payload that its description is made of. */
export function salePayload({ lines, method = 'cash', ...fields }: SaleFields = {}): object {
  return {
    sale: {
      saleType: 'wholesale',
      finalizedAt: testNow,
      total: 500_000,
      paidTotal: 500_000,
      debtRemaining: 0,
      ...fields,
    },
    payment: { method },
    saleLines: lines ?? [{ itemLabel: 'Футболка', colorNote: null, quantity: 2, lineTotal: 500_000 }],
  };
}

export function refused(
  fields: Partial<SyncMutation> = {},
  command: { type?: string; payload?: object } = { type: 'sale.finalize', payload: salePayload() },
): UnresolvedMutationView {
  const mutation = storedMutation(command, { id: testId(10), status: 'rejected', ...fields });
  const known = { pendingChanges: [], recordOf: () => null, authorName: null, waiting: [] };
  return { ...mutation, ...known, isSourceGone: false, isOfFormerStore: false };
}

/** A phone that has these records, and no others. */
export function knownRecords(
  tables: { [Name in SyncedTable]?: readonly TableRecords[Name][] },
): RecordLookup {
  return (table, id) => tables[table]?.find((record) => record.id === id) ?? null;
}

export const historicalCostMessage =
  'Продажа отклонена: партии без себестоимости по позициям Куртка, Джинсы 501. Сначала исправьте приходы.';
export const missingCostMessage = 'Продажа отклонена: укажите текущую себестоимость по позициям Худи, Шорты.';
