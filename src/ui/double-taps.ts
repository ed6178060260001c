import { subscribeToSheets } from './scroll-lock';

/** Whoever taps again sooner than this means what he tapped before. */
const hurryMs = 400;
/** The same for one who has gone on tapping after it was gone: he is not looking. */
const blindHurryMs = 600;
/** By then he has seen what came instead, and means it. */
const blindnessMs = 1_000;
/** Nobody sees what a closing sheet uncovers and aims at it sooner than this. */
const surpriseMs = 300;
const thumbWidth = 32;
const clickDelayMs = 1_000;

interface Place {
  x: number;
  y: number;
}

interface Aim {
  /** What stood there when the thumb first came down. */
  control: Element | null;
  /** Those that looked like it then: a line that moves up brings its own «Удалить» along. */
  others: readonly Element[];
  /** Whether it had opened what it opens; null where it opens nothing. */
  expanded: string | null;
}

interface Tap extends Place, Aim {
  pointerId: number;
  /** Until then another tap is meant for the same control. */
  until: number;
  /** When he first tapped on what had come in its place. */
  strayingSince: number | null;
}

/**
 * A thumb in a hurry taps twice. When the first tap took its button away, the second one would press whatever came
 * in its place: a customer in the list that has just opened, the navigation under the sheet that saved, or the next
 * draft's ×. Such a tap does nothing, and neither do those that follow it without a pause. Nor does the second half of
 * a double click: it would close the sheet that the first has opened.
 */
export function ignoreTapsOnNewcomers(): () => void {
  let last: Tap | null = null;
  /** Without their click yet: a busy phone hears of several taps before it gets to the first click. */
  let openTaps: readonly Tap[] = [];
  /** What the first of several clicks of a mouse was for. */
  let clicked: Aim | null = null;
  let sheetsChangedAt = Number.NEGATIVE_INFINITY;

  // Unlike a click it also comes from a disabled button, which is what most impatient taps meet.
  function onPointerDown({
    clientX: x,
    clientY: y,
    pointerId,
    pointerType,
    target,
    timeStamp,
  }: PointerEvent) {
    if (pointerType !== 'touch' || !(target instanceof Element)) return;
    const isHurried = (tap: Tap) => timeStamp < tap.until || timeStamp - sheetsChangedAt < surpriseMs;
    const isMeantFor = (tap: Tap) =>
      isHurried(tap) && distance(tap, { x, y }) < thumbWidth && !isStillIt(controlAt(tap), tap);
    const tap =
      last !== null && isMeantFor(last)
        ? strayed(last, pointerId, timeStamp)
        : { x, y, pointerId, ...controlBefore(target), until: timeStamp + hurryMs, strayingSince: null };
    last = tap;
    openTaps = [...openTaps.filter(({ until }) => timeStamp < until + clickDelayMs), tap];
  }

  function onPointerCancel({ pointerId }: PointerEvent) {
    openTaps = openTaps.filter((tap) => tap.pointerId !== pointerId);
  }

  /** A tap brings a mouse press along, which would open the keyboard for a field. */
  function onMouseDown(event: MouseEvent) {
    const place = { x: event.clientX, y: event.clientY };
    const tap = [...openTaps].reverse().find((open) => distance(open, place) < thumbWidth);
    if (tap) stopStray(event, tap);
    else if (event.detail > 1) stopSecondClick(event);
    else clicked = event.target instanceof Element ? controlBefore(event.target) : null;
  }

  function stopSecondClick(event: MouseEvent) {
    if (clicked && event.detail > 1) stopStray(event, clicked);
  }

  function onClick(event: MouseEvent) {
    const tap = openTaps.find(
      ({ pointerId }) => event instanceof PointerEvent && event.pointerId === pointerId,
    );
    if (!tap) return stopSecondClick(event);
    // What was tapped earlier had no click of its own.
    openTaps = openTaps.slice(openTaps.indexOf(tap) + 1);
    stopStray(event, tap);
  }

  const stopWatchingSheets = subscribeToSheets(() => {
    // Until it is painted, nobody sees the change at all.
    sheetsChangedAt = Number.POSITIVE_INFINITY;
    requestAnimationFrame(() =>
      setTimeout(() => {
        sheetsChangedAt = performance.now();
      }),
    );
  });
  document.addEventListener('pointerdown', onPointerDown, true);
  document.addEventListener('pointercancel', onPointerCancel, true);
  document.addEventListener('mousedown', onMouseDown, true);
  document.addEventListener('click', onClick, true);
  return () => {
    stopWatchingSheets();
    document.removeEventListener('pointerdown', onPointerDown, true);
    document.removeEventListener('pointercancel', onPointerCancel, true);
    document.removeEventListener('mousedown', onMouseDown, true);
    document.removeEventListener('click', onClick, true);
  };
}

function strayed(last: Tap, pointerId: number, now: number): Tap {
  const strayingSince = last.strayingSince ?? now;
  const isBlind = now - strayingSince < blindnessMs;
  return { ...last, pointerId, strayingSince, until: now + (isBlind ? blindHurryMs : hurryMs) };
}

function stopStray(event: MouseEvent, aim: Aim): void {
  if (event.target instanceof Element && isStillIt(controlOf(event.target), aim)) return;
  event.preventDefault();
  event.stopPropagation();
}

export const controlOf = (element: Element | null) =>
  element?.closest('button, a, label, input, select, textarea, summary, [role="button"]') ?? null;

const controlAt = ({ x, y }: Place) => controlOf(document.elementFromPoint(x, y));

const distance = (left: Place, right: Place) => Math.hypot(left.x - right.x, left.y - right.y);

function controlBefore(target: Element): Aim {
  const control = controlOf(target);
  const others = control ? [...document.getElementsByClassName(control.className)] : [];
  return { control, others, expanded: control?.ariaExpanded ?? null };
}

/**
 * For the eye «Далее» stays «Далее», also when the next step has drawn it anew, unless it has another id. What has just
 * opened something would close it now.
 */
function isStillIt(control: Element | null, { control: tapped, others, expanded }: Aim): boolean {
  if (control === null || tapped === null) return control === tapped;
  if (control === tapped) return control.ariaExpanded === expanded;
  return wordsOf(control) === wordsOf(tapped) && control.id === tapped.id && !others.includes(control);
}

const wordsOf = (control: Element) => control.getAttribute('aria-label') ?? (control.textContent || control);
