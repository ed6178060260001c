import { useEffect, useState } from 'react';
import type { Box, ViewportSize } from './spotlight';
import type { TourStep } from './tour-steps';

const targetLookupRetryMs = 90;
const targetLookupRetryLimit = 12;
const smoothScrollMs = 180;

interface TourTarget {
  box: Box | null;
  isMissing: boolean;
  viewport: ViewportSize;
}

/** Finds the control of a step, brings it into view and keeps following it. Nothing while its page is not open. */
export function useTourTarget({ id, target }: TourStep, isPageOpen: boolean): TourTarget {
  const [measured, setMeasured] = useState<(TourTarget & { stepId: string }) | null>(null);

  useEffect(() => {
    if (!isPageOpen || target === undefined) return;
    const stopFollowing = followTarget(target, (box) =>
      setMeasured({ stepId: id, box, isMissing: box === null, viewport: readViewportSize() }),
    );
    return () => {
      stopFollowing();
      setMeasured(null);
    };
  }, [id, target, isPageOpen]);

  if (measured?.stepId === id) return measured;
  return { box: null, isMissing: false, viewport: readViewportSize() };
}

function readViewportSize(): ViewportSize {
  const { visualViewport } = window;
  return {
    width: visualViewport?.width ?? window.innerWidth,
    height: visualViewport?.height ?? window.innerHeight,
  };
}

/** Reports null when the control is not there or has no size. */
function followTarget(selector: string, report: (box: Box | null) => void): () => void {
  let retriesLeft = targetLookupRetryLimit;
  let shouldScroll = true;
  let frame = 0;
  let timer = 0;

  function cancelPending() {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
  }

  function lookUpSoon() {
    cancelPending();
    frame = requestAnimationFrame(lookUp);
  }

  function lookUp() {
    const element = document.querySelector(selector);
    if (element) {
      timer = window.setTimeout(() => report(sizedBox(element)), shouldScroll ? bringIntoView(element) : 0);
      shouldScroll = false;
    } else if (retriesLeft > 0) {
      retriesLeft -= 1;
      timer = window.setTimeout(lookUpSoon, targetLookupRetryMs);
    } else {
      report(null);
    }
  }

  lookUpSoon();
  const { visualViewport } = window;
  window.addEventListener('resize', lookUpSoon);
  // Scrolling does not bubble, so every scrolling part of the page is heard on the way down.
  window.addEventListener('scroll', lookUpSoon, true);
  visualViewport?.addEventListener('resize', lookUpSoon);
  visualViewport?.addEventListener('scroll', lookUpSoon);
  return () => {
    cancelPending();
    window.removeEventListener('resize', lookUpSoon);
    window.removeEventListener('scroll', lookUpSoon, true);
    visualViewport?.removeEventListener('resize', lookUpSoon);
    visualViewport?.removeEventListener('scroll', lookUpSoon);
  };
}

/** Gives how long the movement takes. */
function bringIntoView(element: Element): number {
  const isCalm = window.matchMedia('(prefers-reduced-motion: reduce)').matches;
  element.scrollIntoView({ block: 'center', inline: 'nearest', behavior: isCalm ? 'instant' : 'smooth' });
  return isCalm ? 0 : smoothScrollMs;
}

function sizedBox(element: Element): Box | null {
  const box = element.getBoundingClientRect();
  return box.width > 0 && box.height > 0 ? box : null;
}
