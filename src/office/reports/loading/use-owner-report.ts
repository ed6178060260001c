// The report of a period as the screen shows it. The figures of the period come first; what it is compared with and what
// holds now are read once they stand there.
import { useMemo, useState } from 'react';
import type { ReportRange } from '../../../accounting/report/report-periods';
import type { ReportSummary } from '../../../accounting/report/report-summary-types';
import { buildMovementFigures, type MovementFigures } from '../../../accounting/report/stock-figures';
import { useCurrentStore } from '../../../session/use-current-store';
import { useLocale } from '../../../ui/LocaleProvider';
import { useLiveQuery } from '../../../ui/use-live-query';
import {
  type RecordScope,
  type ReportStoreOption,
  type ReportStoreScope,
  resolveReportScope,
} from '../scope/report-scope';
import { buildOwnerReport } from './build-owner-report';
import { loadPeriodMovements } from './load-period-movements';
import { loadPreviousPeriodSummary, type PreviousPeriodSummary } from './load-previous-period';
import { createLoadProgressStore, type LoadProgressStore } from './load-progress';
import {
  loadNamedSoldGoods,
  loadReportData,
  type NamedSoldGoods,
  type ReportData,
  withSoldGoods,
} from './load-report-data';
import { buildStockSnapshot, loadStockSnapshotData, type StockSnapshot } from './load-stock-snapshot';
import { buildStoreComparisonRows, type StoreComparisonRow } from './store-comparison-rows';
import { type SalesHistory, useSalesHistory } from './use-sales-history';
import { useSteady } from './use-steady';

/** While a sync brings one change after another, the figures wait for the last. */
const rerunDelayMs = 500;

export interface OwnerReport extends ReportSummary {
  storeComparisonRows: StoreComparisonRow[];
}

export interface OwnerReportState {
  /** Null while it is worked out, and when that failed. */
  report: OwnerReport | null;
  /**
   * True once the present request has come back and no report could be made of it, because loading
   * failed or building threw. It stays false during loading, when the report is null as well.
   */
  hasFailed: boolean;
  retry: () => void;
  loadProgress: LoadProgressStore;
  /** Null when there is nothing to compare with. */
  comparison: PreviousPeriodSummary | null;
  /**
   * Tells the two meanings of a null comparison apart: true while it is still to be read, false
   * once the read is over and found nothing or failed.
   */
  isComparisonPending: boolean;
  /** Null until they are there, as the movements. */
  stock: StockSnapshot | null;
  movements: MovementFigures | null;
  sales: SalesHistory;
}

interface ReportRequest {
  range: ReportRange;
  scope: RecordScope;
  retryCount: number;
}

/**
 * Works in steps. The scope is resolved, a request is formed from it, the figures are loaded and
 * the report is built; only a finished report lets the comparison, the stock, the movements and
 * the sales start. Each of these falls back to null by itself, so a failure in one leaves the
 * report and the others standing.
 */
export function useOwnerReport(
  shownRange: ReportRange,
  storeScope: ReportStoreScope,
  stores: readonly ReportStoreOption[] | undefined,
): OwnerReportState {
  const { locale } = useLocale();
  const [retryCount, setRetryCount] = useState(0);
  // The function itself is passed as the initialiser, so one progress store is made per mount and
  // kept for all requests that follow.
  const [loadProgress] = useState(createLoadProgressStore);
  const range = useSteady(shownRange);
  const scope = useRecordScope(storeScope, stores);
  // The object is replaced only when the range, the scope or the retry count changes. Results are
  // matched to it by identity further down, so it doubles as the token that tells present data
  // from that of an earlier request. Null while the scope is unknown.
  const request = useMemo(() => scope && { range, scope, retryCount }, [range, scope, retryCount]);

  const loaded = useLiveQuery(
    async () => {
      // Without a request nothing is returned, so the screen counts as loading and not as failed.
      if (!request) return;
      loadProgress.start(request);
      const onProgress = (progress: Parameters<LoadProgressStore['publish']>[1]) =>
        loadProgress.publish(request, progress);
      // The request travels with its data. A failed load gives data of null instead of a
      // rejection, which keeps "failed" apart from "not there yet".
      return { request, data: await nullWhenFailed(loadReportData(request.range, onProgress)) };
    },
    [request, loadProgress],
    undefined,
    rerunDelayMs,
  );
  // A result that was read for an earlier request counts as not loaded, so figures of the former
  // period never appear under the new one.
  const current = loaded && loaded.request === request ? loaded : null;
  const laterGoods = useLaterGoods(current);
  const report = useMemo(() => {
    if (!current?.data) return null;
    const { request, data } = current;
    // Goods that arrive later are merged into the data here and the report is built anew; until
    // then it is built without them.
    const context = { ...request, data: laterGoods ? withSoldGoods(data, laterGoods) : data };
    return nullWhenThrown(() => ({
      ...buildOwnerReport(context, locale),
      storeComparisonRows: buildStoreComparisonRows(context, stores ?? [], locale),
    }));
  }, [current, laterGoods, stores, locale]);
  // This is the same object as the request, held back until the report exists. The reads below
  // depend on it, and their results can still be compared with the request by identity.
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
    // A higher count changes nothing but the identity of the request, and that is enough to run
    // the whole load again.
    retry: () => setRetryCount(retryCount + 1),
    loadProgress,
    comparison: isComparisonPending ? null : compared.previous,
    isComparisonPending,
    stock: useStockSnapshot(shown),
    movements: useMovementFigures(shown),
    sales: useSalesHistory(shown, current?.data, rerunDelayMs),
  };
}

/** Those of a long period, which come after its figures. */
function useLaterGoods(
  loaded: { request: ReportRequest; data: ReportData | null } | null,
): NamedSoldGoods | null {
  // Null unless the books came without goods, and then the query below reads nothing.
  const wanted = loaded?.data && loaded.data.books.goods === null ? loaded.request : null;
  const counted = useLiveQuery(
    async () => wanted && { wanted, goods: await nullWhenFailed(loadNamedSoldGoods(wanted.range)) },
    [wanted],
    undefined,
    rerunDelayMs,
  );
  // A failed read gives null too, so the report simply stays without these goods.
  return wanted && counted?.wanted === wanted ? counted.goods : null;
}

function useRecordScope(scope: ReportStoreScope, stores: readonly ReportStoreOption[] | undefined) {
  const currentStoreContext = useCurrentStore();
  // Both the stores and the current store must be known first. Until then the scope is null, which
  // holds back the request and everything that waits for it.
  const isKnown = stores !== undefined && currentStoreContext !== undefined;
  // The scope is resolved on every render. Keeping the former object while the content is equal
  // stops a mere render from making a new request, and lets the stock compare scopes by identity.
  return useSteady(isKnown ? resolveReportScope({ scope, stores, currentStoreContext }) : null);
}

/** Another period needs no other stock. */
function useStockSnapshot(shown: ReportRequest | null): StockSnapshot | null {
  const { locale } = useLocale();
  // The request whose stock is held. It lags behind the shown one on purpose and moves on only
  // when the scope differs or the last read failed.
  const [wanted, setWanted] = useState(shown);
  const loaded = useLiveQuery(
    async () => wanted && { wanted, data: await nullWhenFailed(loadStockSnapshotData(wanted.scope)) },
    [wanted],
    undefined,
    rerunDelayMs,
  );
  // Going from one month to another keeps the scope object, so nothing is missing and the stock
  // stays. After a failed read the next request tries again. The comparison with the wanted
  // request in the line below matters: without it, a failed read would set state during every
  // render without end.
  const isMissing = shown !== null && (shown.scope !== wanted?.scope || loaded?.data === null);
  if (isMissing && shown !== wanted) setWanted(shown);

  // Stock of another scope is hidden while its replacement is being read.
  const isOfScope = shown !== null && shown.scope === loaded?.wanted.scope;
  const data = isOfScope ? loaded.data : null;
  return useMemo(() => data && nullWhenThrown(() => buildStockSnapshot(data, locale)), [data, locale]);
}

function useMovementFigures(shown: ReportRequest | null): MovementFigures | null {
  const { locale } = useLocale();
  const loaded = useLiveQuery(
    async () => shown && { shown, data: await nullWhenFailed(loadPeriodMovements(shown)) },
    [shown],
    undefined,
    rerunDelayMs,
  );
  // Unlike the stock, movements belong to one period, so the whole request must match and not just
  // its scope.
  const data = loaded && loaded.shown === shown ? loaded.data : null;
  return useMemo(() => data && nullWhenThrown(() => buildMovementFigures(data, locale)), [data, locale]);
}

/**
 * The reason of the failure is dropped here; callers learn only that there is no result.
 */
const nullWhenFailed = <Result>(work: Promise<Result>): Promise<Result | null> => work.catch(() => null);

/**
 * The counterpart for work that runs at once, used where figures are built during a render.
 */
function nullWhenThrown<Result>(work: () => Result): Result | null {
  try {
    return work();
  } catch {
    return null;
  }
}
