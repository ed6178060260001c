import { RefreshCw } from 'lucide-react';
import { readSnapshotStage } from '../../store/snapshot-staging';
import type { BootProgress } from '../../sync/queue/sync-progress';
import { awaitsFirstData, readSyncState } from '../../sync/queue/sync-state';
import { Band } from '../../ui/Band';
import { EmptyState } from '../../ui/EmptyState';
import { useLiveQuery } from '../../ui/use-live-query';
import { useText } from '../../ui/use-text';
import { translateBootText } from './boot-texts';
import { useStageText } from './use-stage-text';

/** Stands where a page would take data that are still to come for none. */
export function DataLoading() {
  const text = useText(translateBootText);
  const stage = useStageText(useLiveQuery(readProgress));
  return (
    <Band role="status">
      <EmptyState icon={<RefreshCw className="size-7" />} title={text('boot.heading')}>
        <p className="font-semibold text-ink">{stage?.label}</p>
        {stage?.detail}
      </EmptyState>
    </Band>
  );
}

async function readProgress(): Promise<BootProgress> {
  const [syncState, snapshot] = await Promise.all([readSyncState(), readSnapshotStage()]);
  if (!awaitsFirstData(syncState)) return { stage: 'complete', value: 92 };
  if (!snapshot?.pageCount) return { stage: 'connecting-to-server' };
  const { pageCount: pagesReceived, changeCount: changesReceived } = snapshot;
  return { stage: 'pulling-data', pagesReceived, changesReceived };
}
