import { isAnySheetOpen, subscribeToSheets } from '../../ui/scroll-lock';
import { closeTopmostModalDialog } from './close-topmost-dialog';

/** The router numbers its entries in the browser's history. */
const entryNumber = (): number => window.history.state?.idx ?? 0;

/** Below the first entry lies another page or none: a step from there could not be caught. */
const repeatFirstEntry = () => window.history.pushState({ ...window.history.state, idx: 1 }, '');

/**
 * A browser's "back" is a step in its history: it would take the page away from under an open sheet, and what was typed
 * there with it. As in the Android app the sheet closes instead. Start it before the router: whoever listens first can
 * keep the step from the other.
 */
export function keepPageUnderSheets(): void {
  let entryUnderSheet = 0;
  let isReturning = false;

  subscribeToSheets(() => {
    if (isReturning) return;
    if (isAnySheetOpen() && entryNumber() === 0) repeatFirstEntry();
    entryUnderSheet = entryNumber();
  });
  window.addEventListener('popstate', (event) => {
    const stepsBack = entryUnderSheet - entryNumber();
    const isCaught = isReturning || (isAnySheetOpen() && stepsBack > 0 && closeTopmostModalDialog());
    if (!isCaught) return;
    event.stopImmediatePropagation();
    isReturning = stepsBack > 0;
    if (isReturning) window.history.go(stepsBack);
  });
}
