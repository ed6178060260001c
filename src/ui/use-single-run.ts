import { useRef, useState } from 'react';

export interface SingleRun {
  isRunning: boolean;
  /** The same between a tap and the next render. */
  isRunningNow: () => boolean;
  /** What is asked for while the last action still runs is dropped. */
  run: (action: () => Promise<void>) => Promise<void>;
}

/**
 * Runs one action at a time, so that a second tap does nothing twice. One that mostly ends sooner than a screen is drawn
 * anew shows as running only when it takes longer.
 */
export function useSingleRun(patienceMs = 0): SingleRun {
  const [isRunning, setRunning] = useState(false);
  // Two quick taps can come before the next render, so the guard is not the state.
  const isRunningRef = useRef(false);

  async function run(action: () => Promise<void>) {
    if (isRunningRef.current) return;
    isRunningRef.current = true;
    const timer = window.setTimeout(setRunning, patienceMs, true);
    if (patienceMs === 0) setRunning(true);
    try {
      await action();
    } finally {
      window.clearTimeout(timer);
      isRunningRef.current = false;
      setRunning(false);
    }
  }

  return { isRunning, isRunningNow: () => isRunningRef.current, run };
}
