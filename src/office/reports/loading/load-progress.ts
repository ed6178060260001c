// How far the reading of a report has come.

export interface ReportLoadProgress {
  completedQueries: number;
  totalQueries: number;
  recordsRead: number;
}

export const reportQueryCount = 6;

/** Hands on what a query has found, once it is there, and counts it. */
export type QueryTracker = <Rows extends readonly unknown[]>(
  query: PromiseLike<Rows> | Rows,
) => Promise<Rows>;

export function createQueryProgressTracker(
  onProgress: (progress: ReportLoadProgress) => void = () => undefined,
): QueryTracker {
  let completedQueries = 0;
  let recordsRead = 0;
  return async (query) => {
    const rows = await query;
    completedQueries += 1;
    recordsRead += rows.length;
    onProgress({ completedQueries, totalQueries: reportQueryCount, recordsRead });
    return rows;
  };
}

/** Outside of the page's state, so that only the progress is drawn anew with each step. */
export interface LoadProgressStore {
  subscribe: (listener: () => void) => () => void;
  getSnapshot: () => ReportLoadProgress | null;
  /** What was reported for an earlier request counts no longer. */
  start: (request: object) => void;
  publish: (request: object, progress: ReportLoadProgress) => void;
}

export function createLoadProgressStore(): LoadProgressStore {
  const listeners = new Set<() => void>();
  let current: object | null = null;
  let snapshot: ReportLoadProgress | null = null;
  function show(next: ReportLoadProgress | null) {
    snapshot = next;
    for (const listener of listeners) listener();
  }
  return {
    subscribe: (listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    getSnapshot: () => snapshot,
    start: (request) => {
      if (request === current) return;
      current = request;
      if (snapshot) show(null);
    },
    publish: (request, progress) => {
      const isNews = progress.completedQueries > (snapshot?.completedQueries ?? 0);
      if (request === current && isNews) show(progress);
    },
  };
}
