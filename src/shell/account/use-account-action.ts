import { type SubmitEvent, useState } from 'react';
import { focusWithoutScroll } from '../../ui/focus';
import { useSingleRun } from '../../ui/use-single-run';

/**
 * Which of its actions an account screen has started. A second tap finds the first still running, even
 * before the session reports itself busy.
 */
export function useAccountAction<Action extends string>() {
  const [started, setStarted] = useState<Action | null>(null);
  const single = useSingleRun();

  const run = (action: Action, operation: () => Promise<void>) =>
    single.run(async () => {
      setStarted(action);
      // The session has recorded a failure and hands its text back to the screen.
      await operation().catch(() => undefined);
    });

  return { running: single.isRunning ? started : null, run };
}

/** The fields are disabled while the server answers, and would lose the focus; the button keeps it. */
export function focusSubmitButton({ nativeEvent }: SubmitEvent): void {
  if (nativeEvent.submitter) focusWithoutScroll(nativeEvent.submitter);
}
