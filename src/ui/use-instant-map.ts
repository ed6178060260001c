import { useMemo, useRef, useState } from 'react';

export interface InstantMap<Value> {
  /** As rendered. */
  entries: ReadonlyMap<string, Value>;
  /** As it is by now, also between a change and the next render. */
  now: () => ReadonlyMap<string, Value>;
  set: (key: string, value: Value | null) => void;
}

/** State for handlers that come in quicker succession than the screen is drawn. */
export function useInstantMap<Value>(): InstantMap<Value> {
  const [entries, setEntries] = useState<ReadonlyMap<string, Value>>(new Map());
  const latest = useRef(entries);
  const operations = useMemo(
    () => ({
      now: () => latest.current,
      set(key: string, value: Value | null) {
        const next = new Map(latest.current);
        if (value === null) next.delete(key);
        else next.set(key, value);
        latest.current = next;
        setEntries(next);
      },
    }),
    [],
  );
  return { entries, ...operations };
}
