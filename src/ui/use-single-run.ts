import { useRef, useState } from 'react';

/** Runs one action at a time: what a second tap asks for while the first still runs is dropped. */
export function useSingleRun() {
  const [isRunning, setRunning] = useState(false);
  // Two quick taps can come before the next render, so the guard is not the state.
  const isRunningRef = useRef(false);

  async function run(action: () => Promise<void>) {
    if (isRunningRef.current) return;
    isRunningRef.current = true;
    setRunning(true);
    try {
      await action();
    } finally {
      isRunningRef.current = false;
      setRunning(false);
    }
  }

  return { isRunning, run };
}
