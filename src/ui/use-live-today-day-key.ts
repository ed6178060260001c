import { useEffect, useState } from 'react';
import { type DayKey, msUntilTomorrow, toDayKey } from '../domain/format/days';
import { subscribeToAppState } from '../platform/native-shell';

const todayRefreshIntervalMs = 60_000;

const currentDayKey = () => toDayKey(Date.now());

/** Today in the shop, also on a screen that has been open since yesterday. */
export function useLiveTodayDayKey(): DayKey {
  const [, setToday] = useState(currentDayKey);

  useEffect(() => {
    const refresh = () => setToday(currentDayKey());
    const refreshWhenVisible = () => {
      if (document.visibilityState === 'visible') refresh();
    };
    let timer = 0;
    const refreshInTime = () => {
      refresh();
      timer = window.setTimeout(refreshInTime, Math.min(todayRefreshIntervalMs, msUntilTomorrow(Date.now())));
    };
    refreshInTime();
    window.addEventListener('focus', refresh);
    document.addEventListener('visibilitychange', refreshWhenVisible);
    const stopListening = subscribeToAppState((isActive) => {
      if (isActive) refresh();
    });
    return () => {
      stopListening();
      window.clearTimeout(timer);
      window.removeEventListener('focus', refresh);
      document.removeEventListener('visibilitychange', refreshWhenVisible);
    };
  }, []);

  // A screen that is drawn for another reason right after midnight need not wait for the timer.
  return currentDayKey();
}
