import type { DayKey } from '../../domain/format/days';
import type { Identified } from '../row-journal';
import type { WholeTables } from '../stored-tables';
import { recentlySoldSums, type SoldSums, soldSums } from './sold-sums';

/** Tables that hold just these rows. */
export function tablesInTest(rowsByTable: Readonly<Record<string, readonly Identified[]>>): WholeTables {
  const rowsOf = <Row>(table: string, isWanted: (row: Identified) => boolean = () => true) =>
    (rowsByTable[table] ?? []).filter(isWanted) as readonly unknown[] as Row[];
  const among = (values: Iterable<unknown>) => {
    const wanted = new Set(values);
    return (value: unknown) => wanted.has(value);
  };
  return {
    byIds: async (table, ids) => {
      const isWanted = among(ids);
      return rowsOf(table, ({ id }) => isWanted(id));
    },
    byIndex: async (table, index, values) => {
      const isWanted = among(values);
      return rowsOf(table, (row) => isWanted(Reflect.get(row, index)));
    },
    between: async (table, index, first, last = '\uffff') =>
      rowsOf(table, (row) => {
        const value = String(Reflect.get(row, index));
        return value >= first && value <= last;
      }),
    inParts: async (table, use) => {
      await use(rowsOf(table), '', '\uffff');
    },
  };
}

export async function countSoldInTest(
  rows: { sales: readonly Identified[]; saleLines: readonly Identified[] },
  today: DayKey,
): Promise<SoldSums> {
  const tables = tablesInTest(rows);
  return {
    ofAllDays: await soldSums.countAll(tables),
    ofRecentDays: await recentlySoldSums(today).countAll(tables),
  };
}
