// Moving the keyboard focus without moving the page, and finding what can take it.

const fields = 'input:not([disabled]):not([type="hidden"]), select:not([disabled]), textarea:not([disabled])';

/** What the update screen's focus trap goes round. */
export const updateDialogFocusableSelector = `a[href], button:not([disabled]), ${fields}, [tabindex]:not([tabindex="-1"])`;

const sheetFocusableSelector = `a[href], button:not([disabled]):not([tabindex="-1"]), ${fields}, [tabindex]:not([tabindex="-1"])`;

export function focusWithoutScroll(element: HTMLElement): void {
  try {
    element.focus({ preventScroll: true });
  } catch {
    element.focus();
  }
}

/** Whether an element can take the focus now: still in the document, enabled and not hidden away. */
export function isUsableFocusTarget(element: HTMLElement | null | undefined): element is HTMLElement {
  return (
    element?.isConnected === true &&
    !element.hasAttribute('disabled') &&
    element.getAttribute('aria-disabled') !== 'true' &&
    element.closest('[hidden], [inert], [aria-hidden="true"]') === null
  );
}

const scrollAreaSelector = '[data-mobile-sheet-scroll]';

/** The stops of the Tab key inside a sheet, in order. */
export function focusCandidates(sheet: HTMLElement): HTMLElement[] {
  return [...sheet.querySelectorAll<HTMLElement>(`${sheetFocusableSelector}, ${scrollAreaSelector}`)].filter(
    (element) =>
      !element.hasAttribute('disabled') &&
      element.getAttribute('aria-hidden') !== 'true' &&
      element.getClientRects().length > 0 &&
      (!element.matches(scrollAreaSelector) || isScrolledByKeys(element)),
  );
}

/** Browsers stop at an area that scrolls only when nothing inside it can take the focus. */
function isScrolledByKeys(area: HTMLElement): boolean {
  return area.scrollHeight > area.clientHeight && area.querySelector(sheetFocusableSelector) === null;
}

/** Keeps Tab inside a sheet by leading its last stop to its first and the other way round. */
export function trapTab(event: KeyboardEvent, sheet: HTMLElement): void {
  const candidates = focusCandidates(sheet);
  const first = candidates[0];
  const last = candidates.at(-1);
  const focused = candidates.find((candidate) => candidate === document.activeElement);
  if (first === undefined || last === undefined) {
    event.preventDefault();
    focusWithoutScroll(sheet);
  } else if (event.shiftKey && (focused === undefined || focused === first)) {
    event.preventDefault();
    last.focus();
  } else if (!event.shiftKey && (focused === undefined || focused === last)) {
    event.preventDefault();
    first.focus();
  }
}
