import { useEffect, useState } from 'react';
import { loadAuthSession } from '../../sync/queue/sync-state';
import { useIsLong } from '../../ui/use-is-long';

/** A phone that is merely slow has answered by then. */
const patienceMs = 10_000;

/** Whether the start waits in vain for the first thing that it asks the database. */
export function useSilentDatabase(): boolean {
  const [hasAnswered, setAnswered] = useState(false);
  useEffect(() => {
    const note = () => setAnswered(true);
    loadAuthSession().then(note, note);
  }, []);
  return useIsLong(!hasAnswered, patienceMs);
}
