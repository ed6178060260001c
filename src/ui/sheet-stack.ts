// A sheet may open another one: only the top one is live, and the focus finds its way back down.
import { focusCandidates, focusWithoutScroll, isUsableFocusTarget } from './focus';

const dialogOf = (overlay: HTMLElement) => overlay.querySelector<HTMLElement>('[role="dialog"]');

function openOverlays(): HTMLElement[] {
  return [...document.querySelectorAll<HTMLElement>('[data-mobile-sheet-overlay]')];
}

export function markStackedSheetsInert(): void {
  const overlays = openOverlays();
  const top = overlays.at(-1);
  for (const overlay of overlays) {
    const isTop = overlay === top;
    const dialog = dialogOf(overlay);
    overlay.toggleAttribute('inert', !isTop);
    dialog?.setAttribute('aria-modal', String(isTop));
    if (isTop) dialog?.removeAttribute('aria-hidden');
    else dialog?.setAttribute('aria-hidden', 'true');
  }
}

/** Called once a sheet has left the document; moves the focus only when it went down with the sheet. */
export function returnFocus(removedSheet: HTMLElement, target: HTMLElement | null): void {
  const focused = document.activeElement;
  const isLost =
    focused === null ||
    focused === document.body ||
    focused === document.documentElement ||
    !focused.isConnected ||
    removedSheet.contains(focused);
  if (!isLost) return;
  if (isUsableFocusTarget(target)) {
    focusWithoutScroll(target);
    return;
  }
  const top = openOverlays().at(-1);
  const dialog = top && dialogOf(top);
  if (dialog) focusWithoutScroll(focusCandidates(dialog)[0] ?? dialog);
}
