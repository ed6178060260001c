/** What a running sync tells its caller. */
export interface SyncProgress {
  phase: 'starting' | 'pulling' | 'applying' | 'complete' | 'pushing';
  isFullRefresh: boolean;
  pagesReceived: number;
  changesReceived: number;
  cursor: number;
  changesApplied?: number;
  changesTotal?: number;
}

/** Where the start of the app stands; the boot screen has a text for each stage. */
export type BootProgress =
  | {
      stage:
        | 'opening-local-database'
        | 'upgrading-local-database'
        | 'preparing-full-snapshot'
        | 'refreshing-data'
        | 'starting-full-sync'
        | 'starting-incremental-sync'
        | 'authenticating'
        | 'changing-password'
        | 'checking-pending-changes'
        | 'complete';
      value: number;
    }
  | { stage: 'connecting-to-server'; value?: undefined }
  | { stage: 'pulling-data'; value?: undefined; changesReceived: number; pagesReceived: number }
  | {
      stage: 'applying-data' | 'applying-empty';
      value: number;
      changesApplied: number;
      changesTotal: number;
    };

export type BootStage = BootProgress['stage'];

export function syncProgressToBootStage(progress: SyncProgress): BootProgress {
  switch (progress.phase) {
    case 'starting':
      return {
        stage: progress.isFullRefresh ? 'starting-full-sync' : 'starting-incremental-sync',
        value: 28,
      };
    case 'pulling':
      return progress.pagesReceived > 0
        ? {
            stage: 'pulling-data',
            changesReceived: progress.changesReceived,
            pagesReceived: progress.pagesReceived,
          }
        : { stage: 'connecting-to-server' };
    case 'applying':
      return applyingStage(progress);
    case 'pushing':
      return { stage: 'checking-pending-changes', value: 94 };
    case 'complete':
      return { stage: 'complete', value: 92 };
  }
}

function applyingStage(progress: SyncProgress): BootProgress {
  const changesTotal = progress.changesTotal ?? progress.changesReceived;
  if (changesTotal === 0) return { stage: 'applying-empty', value: 90, changesApplied: 0, changesTotal };
  const changesApplied = Math.min(progress.changesApplied ?? 0, changesTotal);
  const value = Math.round(70 + (20 * changesApplied) / changesTotal);
  return { stage: 'applying-data', value, changesApplied, changesTotal };
}
