import { useEffect, useEffectEvent } from 'react';
import type { AuthSession } from '../domain/records/session';
import { runSync, syncIntervalMs } from '../sync/exchange/run-sync';

/**
 * Keeps the device up to date while it is in use: at every tick, and at once when the network or the person
 * comes back. A refreshed session starts the period anew.
 */
export function usePeriodicSync(
  isActive: boolean,
  session: AuthSession | null | undefined,
  onFailure: (error: unknown) => void,
): void {
  const sync = useEffectEvent((resetRetryTimers: boolean) => {
    runSync(resetRetryTimers ? { resetRetryTimers } : {}).catch(onFailure);
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: a rewritten session restarts the timer.
  useEffect(() => {
    if (!isActive) return;
    const syncWhenVisible = () => {
      if (document.visibilityState === 'visible') sync(true);
    };
    const syncOnline = () => sync(true);
    const timer = window.setInterval(() => {
      if (document.visibilityState !== 'hidden') sync(false);
    }, syncIntervalMs);
    window.addEventListener('online', syncOnline);
    document.addEventListener('visibilitychange', syncWhenVisible);
    return () => {
      window.clearInterval(timer);
      window.removeEventListener('online', syncOnline);
      document.removeEventListener('visibilitychange', syncWhenVisible);
    };
  }, [isActive, session]);
}
