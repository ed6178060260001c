// The sales behind the figures: all where they are few, otherwise the newest of those that are wanted.
import { useMemo, useState } from 'react';
import { buildStaffNameDirectory } from '../../../accounting/ledger/finalizer';
import type { ReportRange } from '../../../accounting/report/report-periods';
import { buildSalesHistoryRows, type SalesHistoryRow } from '../../../accounting/report/sales-history-rows';
import { lazily } from '../../../domain/format/lazily';
import { useLocale } from '../../../ui/LocaleProvider';
import { useLiveQuery } from '../../../ui/use-live-query';
import { isInReportScope, type RecordScope } from '../scope/report-scope';
import type { ReportData } from './load-report-data';
import { loadNewestSales, loadSalesHistory, newestSales, type WantedSales } from './load-sales-history';
import type { SalesFilter } from './sales-filter';

/** So many can be read at once, and searched with every letter. */
const maxWholeHistory = 300;

export interface SalesHistory {
  /** Null until they are there. */
  getRows: (() => readonly SalesHistoryRow[]) | null;
  /** Null where all are there. */
  countByFilter: Record<SalesFilter, number> | null;
  wanted: WantedSales;
  onWantedChange: (wanted: WantedSales) => void;
}

/**
 * Decides by the number of sales whether to read them whole or only the newest, then offers the
 * rows through a function. Nothing is read until both the shown report and its data are there.
 */
export function useSalesHistory(
  shown: { range: ReportRange; scope: RecordScope } | null,
  data: ReportData | null | undefined,
  restMs: number,
): SalesHistory {
  const { locale } = useLocale();
  // The choice remembers the report it was made for. When another report is shown it no longer
  // matches and the newest sales apply again, with no effect needed to reset it.
  const [choice, setChoice] = useState({ shown, wanted: newestSales });
  const wanted = choice.shown === shown ? choice.wanted : newestSales;
  const request = useMemo(() => {
    if (!shown || !data) return null;
    const { scope } = shown;
    // Only days within the scope are counted and read.
    return { scope, days: data.books.days.filter((day) => isInReportScope(day, scope)) };
  }, [shown, data]);
  // Days with 120, 150 and 40 rows add up to 310, which is over 300, so only the wanted sales are
  // read. Exactly 300 are still read whole.
  const salesCount = request?.days.reduce((count, { salesRowCount }) => count + salesRowCount, 0) ?? 0;
  // Null stands for reading everything.
  const asked = salesCount > maxWholeHistory ? wanted : null;
  const loaded = useLiveQuery(
    async () => {
      if (!request) return null;
      const read = asked ? loadNewestSales(request, asked, locale) : loadSalesHistory(request);
      // Spreading null adds nothing, so a failed read leaves a result without records, and the
      // rows stay null.
      return { shown, ...(await read.catch(() => null)) };
    },
    [shown, request, asked, locale],
    null,
    restMs,
  );
  const current = loaded?.shown === shown ? loaded : null;
  const records = current?.records;
  const names = data?.names;
  // The building is handed on as a function and not run in this render.
  const getRows = useMemo(
    () =>
      shown && records && names
        ? lazily(() =>
            buildSalesHistoryRows({
              ...names,
              ...records,
              range: shown.range,
              staffNames: buildStaffNameDirectory(names.staffProfiles ?? []),
              locale,
            }),
          )
        : null,
    [shown, records, names, locale],
  );
  return {
    getRows,
    countByFilter: current?.countByFilter ?? null,
    wanted,
    // Stored together with the report on screen, so that it lapses with it.
    onWantedChange: (next) => setChoice({ shown, wanted: next }),
  };
}
