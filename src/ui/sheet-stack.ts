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

/** What had the focus when a sheet opened. */
const openers = new WeakMap<Element, HTMLElement>();

/** What the focus goes back to once a sheet that opens now is closed. */
export function currentOpener(): HTMLElement | null {
  const focused = document.activeElement;
  if (focused instanceof HTMLElement && focused !== document.body) return focused;
  // Its button may have gone before the sheet came.
  const top = openOverlays().at(-1);
  return top ? dialogOf(top) : null;
}

export function rememberOpener(sheet: HTMLElement, opener: HTMLElement | null): void {
  if (opener) openers.set(sheet, opener);
}

/** One sheet may have given way to the next: then the focus goes back to what opened the first. */
function openerOf(removedSheet: Element): HTMLElement | undefined {
  const opener = openers.get(removedSheet);
  const formerSheet = opener?.closest('[role="dialog"]');
  return formerSheet?.isConnected === false ? openerOf(formerSheet) : opener;
}

/** A control that vanishes while focused would take the focus, and a screen reader's place, out of the sheet. */
export function keepFocusInside(sheet: HTMLElement): () => void {
  const onFocusOut = ({ relatedTarget }: FocusEvent) => {
    if (relatedTarget !== null) return;
    requestAnimationFrame(() => {
      if (document.activeElement === document.body && isUsableFocusTarget(sheet)) focusWithoutScroll(sheet);
    });
  };
  sheet.addEventListener('focusout', onFocusOut);
  return () => sheet.removeEventListener('focusout', onFocusOut);
}

/** Called once a sheet has left the document; moves the focus only when it went down with the sheet. */
export function returnFocus(removedSheet: HTMLElement): void {
  const focused = document.activeElement;
  const isLost =
    focused === null ||
    focused === document.body ||
    focused === document.documentElement ||
    !focused.isConnected ||
    removedSheet.contains(focused);
  if (!isLost) return;
  const target = openerOf(removedSheet);
  if (isUsableFocusTarget(target)) {
    focusWithoutScroll(target);
    return;
  }
  // The button that opened it may be disabled while what was saved is taken in.
  const top = openOverlays().at(-1);
  const dialog = top && dialogOf(top);
  const next = dialog ? (focusCandidates(dialog)[0] ?? dialog) : document.querySelector('main');
  if (next) focusWithoutScroll(next);
}
