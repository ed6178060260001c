import type { SyncSnapshotStageState, SyncState } from '../../domain/commands/sync-records';
import { SnapshotProtocolDowngradeError } from '../../store/snapshot-staging';

type ServerBinding = Pick<SyncState | SyncSnapshotStageState, 'businessGeneration' | 'databaseEpoch'>;

/** How the server's data relate to those that the device knew. */
export interface HistoryChange {
  /** The data were replaced by others. */
  isGenerationChanged: boolean;
  /** The data from before generations were counted are closed for good. */
  isTimelineClosed: boolean;
  /** The database was restored from a backup. */
  isEpochChanged: boolean;
}

export function compareServerHistory(
  known: ServerBinding | null,
  stage: ServerBinding & Pick<SyncSnapshotStageState, 'legacyTimelineClosed'>,
): HistoryChange {
  const isBound = Boolean(known?.businessGeneration || known?.databaseEpoch);
  if (isBound && !(stage.businessGeneration && stage.databaseEpoch)) {
    throw new SnapshotProtocolDowngradeError();
  }
  return {
    isGenerationChanged: isReplaced(known?.businessGeneration, stage.businessGeneration),
    isTimelineClosed:
      !known?.businessGeneration && Boolean(stage.businessGeneration) && stage.legacyTimelineClosed === true,
    isEpochChanged: isReplaced(known?.databaseEpoch, stage.databaseEpoch),
  };
}

export function isSameServerBinding(left: ServerBinding, right: ServerBinding): boolean {
  return (
    (left.businessGeneration ?? null) === (right.businessGeneration ?? null) &&
    (left.databaseEpoch ?? null) === (right.databaseEpoch ?? null)
  );
}

function isReplaced(before: string | null | undefined, after: string | null | undefined): boolean {
  return Boolean(before && after) && before !== after;
}
