// One row that this build can't read would keep all others, and whatever is unsent, waiting for ever. It stays as the
// phone knows it, and the next build loads everything anew.
import type { SyncSnapshotStageState, SyncState } from '../../domain/commands/sync-records';
import { pause } from '../../platform/idle';
import { currentBuild, isReadableChange } from '../../store/change-writer';
import { readStagedChanges, stageRecordIdsOf } from './snapshot-overlap';

export function mayReadMore({ unreadRowsBuild }: SyncState): boolean {
  return Boolean(unreadRowsBuild) && unreadRowsBuild !== currentBuild;
}

/** Of a snapshot's changes, by table. Looked for only where one has stopped it. */
export async function findUnreadRows({
  snapshotId,
}: SyncSnapshotStageState): Promise<ReadonlyMap<string, ReadonlySet<string>>> {
  const unread = new Map<string, Set<string>>();
  for (const id of await stageRecordIdsOf(snapshotId)) {
    await pause();
    for (const change of await readStagedChanges(id)) {
      if (isReadableChange(change)) continue;
      unread.set(change.table, (unread.get(change.table) ?? new Set()).add(change.recordId));
    }
  }
  return unread;
}
