// The days of all the years, without a look at their sales and payments.
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { DayKey } from '../../domain/format/days';
import { type KeptCount, type RowsBefore, readKeptCount } from '../../store/figures/kept-counts';
import { changedSales } from '../../store/figures/sold-sums';
import { inOrderOfIds, replaceFigures } from '../../store/figures/sums';
import type { Tables } from '../../store/stored-tables';
import { findChangedLedger } from '../ledger/changed-ledger';
import { countedPaymentsOf } from './counted-payments';
import { debtPaymentKinds, readDayRows, readDebtPayments } from './day-rows';
import { countReportDays, type DayRows, joinDays, type ReportDay } from './report-days';

export function loadReportDays(pendingChanges: readonly LocalPendingChange[]): Promise<readonly ReportDay[]> {
  return readKeptCount(reportDays, pendingChanges);
}

export const reportDays: KeptCount<ReportDay> = {
  name: 'reportDays',
  version: '1',
  tables: ['sales', 'saleLines', 'payments', 'paymentAllocations'],
  maxChanges: 10_000,
  countAll: async (tables) => {
    const days = new Map<string, ReportDay>();
    const add = (rows: DayRows) => {
      for (const day of countReportDays(rows)) {
        const known = days.get(day.id);
        days.set(day.id, known ? joinDays(known, day) : day);
      }
    };
    await tables.inParts('sales', async (sales, firstId, lastId) => {
      const [saleLines, paymentsOfSales] = await Promise.all([
        tables.between('saleLines', 'saleId', firstId, lastId),
        tables.between('payments', 'saleId', firstId, lastId),
      ]);
      const payments = paymentsOfSales.filter(({ kind }) => !debtPaymentKinds.includes(kind));
      add({
        sales,
        saleLines,
        countedPayments: countedPaymentsOf({ sales, payments, paymentAllocations: [] }),
      });
    });
    add({ sales: [], saleLines: [], countedPayments: await readDebtPayments(tables) });
    return inOrderOfIds(days.values());
  },
  correct: async (figures, changes, tables) => {
    const dayKeys = await findChangedDays(changes, tables);
    const now = countReportDays(await readDayRows(dayKeys, tables));
    const known = figures.filter(({ dayKey }) => dayKeys.has(dayKey));
    return replaceFigures(figures, new Set([...known, ...now].map(({ id }) => id)), now);
  },
};

/** Also the days of the payments whose sale has changed: the money of a voided sale counts on no day. */
async function findChangedDays(changes: RowsBefore, tables: Tables): Promise<ReadonlySet<DayKey>> {
  const [{ before, now }, { payments, saleIds }] = await Promise.all([
    changedSales(changes, tables),
    findChangedLedger(changes, tables),
  ]);
  const paymentsOfSales = await tables.byIndex('payments', 'saleId', saleIds);
  const changed = [...before.sales, ...now.sales, ...payments, ...paymentsOfSales];
  return new Set(changed.map(({ dayKey }) => dayKey));
}
