// The report of a period as the screen shows it. The figures of the period come first; what it is compared with and what
// holds now are read once they stand there.
import { useMemo, useState } from 'react';
import type { ReportRange } from '../../../accounting/report/report-periods';
import type { ReportSummary } from '../../../accounting/report/report-summary-types';
import type { SalesHistoryRow } from '../../../accounting/report/sales-history-rows';
import { lazily } from '../../../domain/format/lazily';
import { useCurrentStore } from '../../../session/use-current-store';
import { useLocale } from '../../../ui/LocaleProvider';
import { useLiveQuery } from '../../../ui/use-live-query';
import {
  type RecordScope,
  type ReportStoreOption,
  type ReportStoreScope,
  resolveReportScope,
} from '../scope/report-scope';
import { buildOwnerReport, buildReportSalesRows } from './build-owner-report';
import { buildCurrentFigures, buildScopedMovementFigures, type StockSnapshot } from './build-stock-snapshot';
import { loadPreviousPeriodSummary, type PreviousPeriodSummary } from './load-previous-period';
import { createLoadProgressStore, type LoadProgressStore } from './load-progress';
import { loadReportData } from './load-report-data';
import { loadStockSnapshotData } from './load-stock-snapshot';
import { buildStoreComparisonRows, type StoreComparisonRow } from './store-comparison-rows';
import { useSteady } from './use-steady';

/** While a sync brings one change after another, the figures wait for the last. */
const rerunDelayMs = 500;

export interface OwnerReport extends ReportSummary {
  storeComparisonRows: StoreComparisonRow[];
}

export interface OwnerReportState {
  /** Null while it is worked out, and when that failed. */
  report: OwnerReport | null;
  hasFailed: boolean;
  retry: () => void;
  loadProgress: LoadProgressStore;
  /** Null when there is nothing to compare with. */
  comparison: PreviousPeriodSummary | null;
  isComparisonPending: boolean;
  /** Null until it is there. */
  stock: StockSnapshot | null;
  /** Works the rows out when they are first asked for. */
  getSalesRows: () => readonly SalesHistoryRow[];
}

interface ReportRequest {
  range: ReportRange;
  scope: RecordScope;
  retryCount: number;
}

export function useOwnerReport(
  shownRange: ReportRange,
  storeScope: ReportStoreScope,
  stores: readonly ReportStoreOption[] | undefined,
): OwnerReportState {
  const { locale } = useLocale();
  const [retryCount, setRetryCount] = useState(0);
  const [loadProgress] = useState(createLoadProgressStore);
  const range = useSteady(shownRange);
  const scope = useRecordScope(storeScope, stores);
  const request = useMemo(() => scope && { range, scope, retryCount }, [range, scope, retryCount]);

  const loaded = useLiveQuery(
    async () => {
      if (!request) return;
      loadProgress.start(request);
      const onProgress = (progress: Parameters<LoadProgressStore['publish']>[1]) =>
        loadProgress.publish(request, progress);
      return { request, data: await nullWhenFailed(loadReportData({ ...request, onProgress })) };
    },
    [request, loadProgress],
    undefined,
    rerunDelayMs,
  );
  const current = loaded && loaded.request === request ? loaded : null;
  const report = useMemo(() => {
    if (!current?.data) return null;
    const context = { ...current.request, data: current.data };
    return nullWhenThrown(() => ({
      ...buildOwnerReport(context, locale),
      storeComparisonRows: buildStoreComparisonRows(context, stores ?? [], locale),
    }));
  }, [current, stores, locale]);
  const getSalesRows = useMemo(
    () =>
      lazily(() =>
        current?.data ? buildReportSalesRows({ ...current.request, data: current.data }, locale) : [],
      ),
    [current, locale],
  );

  const shown = report && request;
  const compared = useLiveQuery(
    async () => shown && { request: shown, previous: await nullWhenFailed(loadPreviousPeriodSummary(shown)) },
    [shown],
    undefined,
    rerunDelayMs,
  );
  const isComparisonPending = !compared || compared.request !== request;
  return {
    report,
    hasFailed: current !== null && report === null,
    retry: () => setRetryCount(retryCount + 1),
    loadProgress,
    comparison: isComparisonPending ? null : compared.previous,
    isComparisonPending,
    stock: useStockSnapshot(shown),
    getSalesRows,
  };
}

function useRecordScope(scope: ReportStoreScope, stores: readonly ReportStoreOption[] | undefined) {
  const currentStoreContext = useCurrentStore();
  const isKnown = stores !== undefined && currentStoreContext !== undefined;
  return useSteady(isKnown ? resolveReportScope({ scope, stores, currentStoreContext }) : null);
}

/** Another period needs no other stock, only other movements of it. */
function useStockSnapshot(shown: ReportRequest | null): StockSnapshot | null {
  const { locale } = useLocale();
  const [wanted, setWanted] = useState(shown);
  const loaded = useLiveQuery(
    async () => wanted && { wanted, data: await nullWhenFailed(loadStockSnapshotData(wanted.scope)) },
    [wanted],
    undefined,
    rerunDelayMs,
  );
  const isMissing = shown !== null && (shown.scope !== wanted?.scope || loaded?.data === null);
  if (isMissing && shown !== wanted) setWanted(shown);

  const data = loaded?.data;
  const figures = useMemo(
    () => data && nullWhenThrown(() => buildCurrentFigures(data, locale)),
    [data, locale],
  );
  const movements = useMemo(
    () => data && shown && nullWhenThrown(() => buildScopedMovementFigures(data, shown, locale)),
    [data, shown, locale],
  );
  const isOfScope = shown !== null && shown.scope === loaded?.wanted.scope;
  return useMemo(
    () => (isOfScope && figures && movements ? { ...figures, ...movements } : null),
    [isOfScope, figures, movements],
  );
}

const nullWhenFailed = <Result>(work: Promise<Result>): Promise<Result | null> => work.catch(() => null);

function nullWhenThrown<Result>(work: () => Result): Result | null {
  try {
    return work();
  } catch {
    return null;
  }
}
