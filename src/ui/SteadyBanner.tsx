import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
import { isAnySheetOpen } from './scroll-lock';
import { scrollPageSteadily } from './steady-page';

/** Room for a banner that comes and goes by itself: the page under it stays where it was, in the very same frame. */
export function SteadyBanner({ page, children }: { page: string; children: ReactNode }) {
  const slotRef = useRef<HTMLDivElement>(null);
  const heightRef = useRef(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another page begins without the room of a banner that went
  useLayoutEffect(() => {
    if (slotRef.current === null) return;
    slotRef.current.style.minHeight = '';
    heightRef.current = slotRef.current.offsetHeight;
  }, [page]);

  useLayoutEffect(() => fitSlot(slotRef.current, heightRef));
  // At the top of the page the room of a banner that went is kept, until nobody sees it go.
  useEffect(() => {
    const fit = () => void fitSlot(slotRef.current, heightRef);
    document.addEventListener('scrollend', fit);
    document.addEventListener('visibilitychange', fit);
    return () => {
      document.removeEventListener('scrollend', fit);
      document.removeEventListener('visibilitychange', fit);
    };
  }, []);

  return <div ref={slotRef}>{children}</div>;
}

function fitSlot(slot: HTMLElement | null, height: { current: number }): (() => void) | undefined {
  if (slot === null) return;
  const root = document.documentElement;
  const isUnseen = isAnySheetOpen() || document.hidden;
  // The browser would do half of it too.
  root.style.overflowAnchor = 'none';
  slot.style.minHeight = '';
  const grownBy = slot.offsetHeight - height.current;
  if (isUnseen || root.scrollTop + grownBy >= 0) {
    height.current += grownBy;
    if (grownBy !== 0 && !isUnseen) scrollPageSteadily(grownBy);
  } else {
    slot.style.minHeight = `${height.current}px`;
  }
  const letBrowserHelpAgain = () => {
    root.style.overflowAnchor = '';
  };
  const frame = requestAnimationFrame(letBrowserHelpAgain);
  return () => {
    cancelAnimationFrame(frame);
    letBrowserHelpAgain();
  };
}
