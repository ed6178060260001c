import { type RefObject, useEffect, useLayoutEffect, useState } from 'react';
import type { ShownWidth } from './map-rows';

const stepPx = 256;
const wholeWidth: ShownWidth = { from: 0, to: 1 };

/** Which part of a wide map its frame shows, with some room at both sides. */
export function useShownWidth(frameRef: RefObject<HTMLElement | null>, isWide: boolean): ShownWidth {
  const [shown, setShown] = useState(wholeWidth);
  useLayoutEffect(() => {
    const frame = frameRef.current;
    if (!frame || !isWide) return setShown(wholeWidth);
    function look() {
      if (!frame) return;
      const first = Math.floor(frame.scrollLeft / stepPx) - 1;
      const last = Math.ceil((frame.scrollLeft + frame.clientWidth) / stepPx) + 1;
      const from = (first * stepPx) / frame.scrollWidth;
      const to = (last * stepPx) / frame.scrollWidth;
      setShown((now) => (now.from === from && now.to === to ? now : { from, to }));
    }
    look();
    const sizes = new ResizeObserver(look);
    sizes.observe(frame);
    frame.addEventListener('scroll', look, { passive: true });
    return () => {
      sizes.disconnect();
      frame.removeEventListener('scroll', look);
    };
  }, [frameRef, isWide]);
  return shown;
}

/** The height that a row keeps while it is too far away to be drawn; null near what is seen. */
export function useFarHeight(rowRef: RefObject<HTMLElement | null>, estimate: string | null): string | null {
  const [height, setHeight] = useState(estimate);
  useEffect(() => {
    const row = rowRef.current;
    if (!row) return;
    const watcher = new IntersectionObserver(
      (entries) => {
        const last = entries.at(-1);
        if (last) setHeight(last.isIntersecting ? null : `${last.boundingClientRect.height}px`);
      },
      { root: row.closest('[data-mobile-sheet-scroll]'), rootMargin: '600px 0px' },
    );
    watcher.observe(row);
    return () => watcher.disconnect();
  }, [rowRef]);
  return height;
}
