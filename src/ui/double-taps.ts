const doubleTapMs = 400;
const doubleTapDistance = 32;

interface Tap {
  x: number;
  y: number;
  time: number;
  /** Null for the page itself. */
  sheet: Element | null;
}

/**
 * A thumb in a hurry taps twice. When the first tap opened or closed a sheet, the second one would press whatever
 * came in its place: a customer in the list that has just opened, or the navigation under the button that saved.
 */
export function ignoreTapsThroughSheets(): () => void {
  let previous: Tap | null = null;

  function onClick(event: Event) {
    if (!(event instanceof PointerEvent && event.target instanceof Element)) return;
    if (event.pointerType !== 'touch') return;
    const tap = {
      x: event.clientX,
      y: event.clientY,
      time: event.timeStamp,
      sheet: event.target.closest('[data-mobile-sheet-overlay]'),
    };
    if (previous !== null && previous.sheet !== tap.sheet && isDoubleTap(previous, tap)) {
      event.preventDefault();
      event.stopPropagation();
      // Whoever taps on and on means none of what came in between.
      previous = { ...tap, sheet: previous.sheet };
      return;
    }
    previous = tap;
  }

  document.addEventListener('click', onClick, true);
  return () => document.removeEventListener('click', onClick, true);
}

function isDoubleTap(first: Tap, second: Tap): boolean {
  return (
    second.time - first.time < doubleTapMs &&
    Math.hypot(second.x - first.x, second.y - first.y) < doubleTapDistance
  );
}
