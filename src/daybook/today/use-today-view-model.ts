import { useMemo } from 'react';
import { toDayKey } from '../../domain/format/days';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { useCurrentStore } from '../../session/use-current-store';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { useLocale } from '../../ui/LocaleProvider';
import { useLiveQuery } from '../../ui/use-live-query';
import { loadTodayRecords } from './load-today-records';
import { buildTodayViewModel } from './today-view-model';
import type { TodayViewModel } from './today-view-model-types';

/** Undefined until the day has been read. */
export function useTodayViewModel(): TodayViewModel | undefined {
  const { locale } = useLocale();
  const { canViewReports: isOwner } = useCurrentCapabilities();
  const currentStoreContext = useCurrentStore();
  const dayKey = toDayKey(Date.now());
  const loaded = useLiveQuery(async () => {
    const pendingChanges = await loadOverlayPendingChanges();
    return { dayKey, pendingChanges, records: await loadTodayRecords(dayKey, pendingChanges) };
  }, [dayKey]);
  return useMemo(
    () =>
      loaded && currentStoreContext !== undefined
        ? buildTodayViewModel({ ...loaded, currentStoreContext, isOwner, locale })
        : undefined,
    [loaded, currentStoreContext, isOwner, locale],
  );
}
