import { useMemo } from 'react';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { useCurrentStore } from '../../session/use-current-store';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { useLocale } from '../../ui/LocaleProvider';
import { useLiveQuery } from '../../ui/use-live-query';
import { useLiveTodayDayKey } from '../../ui/use-live-today-day-key';
import { loadTodayRecords } from './load-today-records';
import { buildTodayViewModel } from './today-view-model';
import type { TodayViewModel } from './today-view-model-types';

/** Undefined until the day has been read. */
export function useTodayViewModel(): TodayViewModel | undefined {
  const { locale } = useLocale();
  const { canViewReports: isOwner } = useCurrentCapabilities();
  const currentStoreContext = useCurrentStore();
  const dayKey = useLiveTodayDayKey();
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
