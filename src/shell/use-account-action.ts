import { useState } from 'react';

/**
 * Which of its actions an account screen has started. A second tap finds the first still running, even
 * before the session reports itself busy.
 */
export function useAccountAction<Action extends string>() {
  const [running, setRunning] = useState<Action | null>(null);

  async function run(action: Action, operation: () => Promise<void>) {
    if (running !== null) return;
    setRunning(action);
    try {
      await operation();
    } catch {
      // The session has recorded the failure and hands its text back to the screen.
    } finally {
      setRunning(null);
    }
  }

  return { running, run };
}
