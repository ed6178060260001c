import { type RefObject, useLayoutEffect, useRef } from 'react';

/** The newest value, for work that goes on after a wait: by then the screen may show something else. */
export function useLatest<Value>(value: Value): RefObject<Value> {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
