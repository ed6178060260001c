import { useEffect, useState } from 'react';
import { type DayKey, toDayKey } from '../domain/format/days';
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
    const timer = window.setInterval(refresh, todayRefreshIntervalMs);
    window.addEventListener('focus', refresh);
    document.addEventListener('visibilitychange', refreshWhenVisible);
    const stopListening = subscribeToAppState((isActive) => {
      if (isActive) refresh();
    });
    return () => {
      stopListening();
      window.clearInterval(timer);
      window.removeEventListener('focus', refresh);
      document.removeEventListener('visibilitychange', refreshWhenVisible);
    };
  }, []);

  // A screen that is drawn for another reason right after midnight need not wait for the timer.
  return currentDayKey();
}
