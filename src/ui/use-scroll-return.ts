import { type MouseEvent, useLayoutEffect, useRef, useState } from 'react';

/** Puts the page where it stood when the user left its list; null leaves it alone. */
export function useScrollReturn(scrollY: number | null, isListReady: boolean): void {
  const target = useRef(scrollY);
  useLayoutEffect(() => {
    if (!isListReady || target.current === null) return;
    window.scrollTo({ top: target.current, left: 0, behavior: 'instant' });
    target.current = null;
  }, [isListReady]);
}

const leftAt = new Map<string, number>();

/** Whoever goes back to a page finds it where he left it. For a page that has all it shows; `visit` is the location's key. */
export function usePageScrollReturn(visit: string): void {
  const [scrollY] = useState(() => leftAt.get(visit) ?? null);
  useScrollReturn(scrollY, true);
  useLayoutEffect(() => () => void leftAt.set(visit, window.scrollY), [visit]);
}

/** A tap that leads on in this window, not into another one. */
export function leadsOnHere(event: MouseEvent): boolean {
  const opensElsewhere =
    event.button !== 0 || event.metaKey || event.ctrlKey || event.shiftKey || event.altKey;
  return !event.defaultPrevented && !opensElsewhere;
}
