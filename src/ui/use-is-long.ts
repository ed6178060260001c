import { useEffect, useState } from 'react';

export const shortPatienceMs = 300;

/** Whether something has been going on for long enough to be worth a word; before that the word would only flicker. */
export function useIsLong(isGoingOn: boolean, patienceMs = shortPatienceMs): boolean {
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    if (!isGoingOn) return;
    const timer = window.setTimeout(() => setLong(true), patienceMs);
    return () => {
      window.clearTimeout(timer);
      setLong(false);
    };
  }, [isGoingOn, patienceMs]);
  return isGoingOn && isLong;
}
