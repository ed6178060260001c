import { loadMovementDays } from '../../../accounting/report/movement-days';
import { recentMovementLimit } from '../../../accounting/report/movement-rows';
import { rowsOfPeriod } from '../../../accounting/report/period-sales';
import type { ReportRange } from '../../../accounting/report/report-periods';
import { compareNewestFirst } from '../../../accounting/report/rows-by-time';
import type { PeriodMovements } from '../../../accounting/report/stock-figures';
import { loadGoodsOf } from '../../../store/figures/current-goods';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { loadRecordsWhere } from '../../../store/table-readers';
import { isInReportScope, type RecordScope } from '../scope/report-scope';
import { loadNewest } from './load-newest';

/** How the goods of the report's stores moved in the period. */
export async function loadPeriodMovements({
  range,
  scope,
}: {
  range: ReportRange;
  scope: RecordScope;
}): Promise<PeriodMovements> {
  const pending = await loadOverlayPendingChanges();
  const days = rowsOfPeriod(await loadMovementDays(pending), range).filter((day) =>
    isInReportScope(day, scope),
  );
  const newest = await loadNewest({
    days,
    daysPerPart: 1,
    count: recentMovementLimit,
    load: async (dayKeys) => {
      const movements = await loadRecordsWhere('stockMovements', 'dayKey', dayKeys, pending);
      return movements.filter((movement) => isInReportScope(movement, scope));
    },
    timeOf: ({ createdAt }) => createdAt,
    compare: compareNewestFirst,
  });
  const variantIds = newest.map(({ variantId }) => variantId);
  return { days, newest, ...(await loadGoodsOf(variantIds, pending)) };
}
