// What was tapped stays where it is, whatever appears or goes above and below it.
import { controlOf } from './double-taps';
import { isTextField } from './keep-in-view';
import { isAnySheetOpen, subscribeToSheets } from './scroll-lock';
import { readVisibleArea } from './use-visual-viewport';

const pageScroller = () => document.documentElement;
const scrollerOf = (element: Element): HTMLElement =>
  element.closest<HTMLElement>('[data-mobile-sheet-scroll]') ?? pageScroller();

interface Tapped {
  control: Element;
  scroller: HTMLElement;
  /** Its place in the scroller's window. */
  top: number;
  /** How far the scroller could be scrolled. */
  range: number;
}

export function keepTappedInPlace(): () => void {
  let tapped: Tapped | null = null;
  let { height } = readVisibleArea();
  const sizes = new ResizeObserver(putBack);

  function forget() {
    sizes.disconnect();
    tapped = null;
  }

  /** Once the keyboard of a tapped field has gone, what it hid is seen again. */
  function onResize() {
    const formerHeight = height;
    height = readVisibleArea().height;
    const control = tapped?.control;
    const field = control instanceof HTMLLabelElement ? control.control : control;
    if (height > formerHeight && isTextField(field)) forget();
  }

  function remember(event: PointerEvent) {
    forget();
    const control = event.target instanceof Element ? controlOf(event.target) : null;
    if (control === null || isPinned(control)) return;
    const scroller = scrollerOf(control);
    tapped = { control, scroller, top: placeOf(control, scroller), range: rangeOf(scroller) };
    for (const content of [scroller, ...scroller.children]) sizes.observe(content);
  }

  function putBack() {
    if (!tapped?.control.isConnected) return;
    const { control, scroller, top } = tapped;
    const moved = Math.round(placeOf(control, scroller) - top);
    // A pressed button shrinks by a hair.
    if (Math.abs(moved) > 1) scrollSteadily(scroller, moved);
    tapped.range = rangeOf(scroller);
  }

  /** He scrolls himself, or is led somewhere: from there on that is the place to keep. */
  function follow({ target }: Event) {
    const scroller = target instanceof HTMLElement ? target : pageScroller();
    // Under a sheet only the browser does: its "back", caught for the sheet, shows for a moment where another page was.
    if (scroller === pageScroller() && isAnySheetOpen()) return;
    if (tapped?.scroller === scroller) {
      const range = rangeOf(scroller);
      // What got too short was pushed back by the browser, not by him.
      if (range < tapped.range && scroller.scrollTop >= range - 1) return putBack();
      tapped.top = placeOf(tapped.control, scroller);
      tapped.range = range;
    }
    if (scroller.style.getPropertyValue(keptHeight) !== '') keepHeight(scroller, scroller.scrollTop);
  }

  /**
   * What is done in a sheet may empty the page below: kept any longer, its room would be all that is seen. Where nothing
   * was tapped since the sheet opened, the page would only jump away and back.
   */
  function giveRoomBack() {
    const isPageUntouched = tapped?.scroller === pageScroller() && tapped.control.isConnected;
    if (!isAnySheetOpen() && !isPageUntouched) pageScroller().style.removeProperty(keptHeight);
  }

  document.addEventListener('pointerdown', remember, true);
  document.addEventListener('scroll', follow, true);
  window.visualViewport?.addEventListener('resize', onResize);
  const stopWatchingSheets = subscribeToSheets(giveRoomBack);
  return () => {
    stopWatchingSheets();
    sizes.disconnect();
    document.removeEventListener('pointerdown', remember, true);
    document.removeEventListener('scroll', follow, true);
    window.visualViewport?.removeEventListener('resize', onResize);
  };
}

/** Moves the page along with what came or went above it. */
export function scrollPageSteadily(by: number): void {
  scrollSteadily(pageScroller(), by);
}

/** A page that has become too short to be scrolled that far keeps some empty room at its end. */
function scrollSteadily(scroller: HTMLElement, by: number): void {
  const top = scroller.scrollTop + by;
  if (top > rangeOf(scroller)) keepHeight(scroller, top);
  scroller.scrollTop = top;
}

const rangeOf = (scroller: HTMLElement) => scroller.scrollHeight - scroller.clientHeight;

const keptHeight = '--kept-height';

function keepHeight(scroller: HTMLElement, scrollTop: number): void {
  const padding = Number.parseFloat(getComputedStyle(scroller).paddingBottom);
  scroller.style.setProperty(keptHeight, `${scrollTop + scroller.clientHeight - padding}px`);
}

function placeOf(control: Element, scroller: HTMLElement): number {
  const { top } = control.getBoundingClientRect();
  return scroller === pageScroller() ? top : top - scroller.getBoundingClientRect().top;
}

/** Bars that float don't move with the page. */
function isPinned(control: Element): boolean {
  for (let element: Element | null = control; element !== null; element = element.parentElement) {
    if (element.matches('[data-mobile-sheet-scroll]')) return false;
    if (['sticky', 'fixed'].includes(getComputedStyle(element).position)) return true;
  }
  return false;
}
