// Moving the keyboard focus without moving the page, and finding what can take it.

const fields = 'input:not([disabled]):not([type="hidden"]), select:not([disabled]), textarea:not([disabled])';

/** What the update screen's focus trap goes round. */
export const updateDialogFocusableSelector = `a[href], button:not([disabled]), ${fields}, [tabindex]:not([tabindex="-1"])`;

const sheetFocusableSelector = `a[href], button:not([disabled]):not([tabindex="-1"]), ${fields}, [tabindex]:not([tabindex="-1"])`;

/** For a field that gets the focus: what is typed takes the place of all of it. */
export function selectAll(field: HTMLInputElement): void {
  field.select();
  // Safari would put the cursor where the field was pressed, and «25» into the middle of the proposed sum.
  const keepSelected = (event: Event) => event.preventDefault();
  window.addEventListener('mouseup', keepSelected, { once: true });
  // The next press is meant to put it there.
  window.addEventListener('mousedown', () => window.removeEventListener('mouseup', keepSelected), {
    once: true,
  });
}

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

/** The sheet's body, and what scrolls inside it or under it: a long receipt, many warnings. */
const scrollAreaSelector = '.overflow-y-auto';

/** The stops of the Tab key inside a sheet, in order. */
export function focusCandidates(sheet: HTMLElement): HTMLElement[] {
  return [...sheet.querySelectorAll<HTMLElement>(`${sheetFocusableSelector}, ${scrollAreaSelector}`)].filter(
    (element) =>
      !element.hasAttribute('disabled') &&
      element.getAttribute('aria-hidden') !== 'true' &&
      element.getClientRects().length > 0 &&
      !isPassedOption(element) &&
      (!element.matches(scrollAreaSelector) || isScrolledByKeys(element)),
  );
}

/** Tab stops at one of several options: the chosen one, or else the first. */
function isPassedOption(element: HTMLElement): boolean {
  const group = element.closest('[role="radiogroup"]');
  return group !== null && element !== (group.querySelector(':checked') ?? group.querySelector(':enabled'));
}

/** An area that scrolls needs a stop of its own only when nothing inside it can take the focus. */
function isScrolledByKeys(area: HTMLElement): boolean {
  return area.scrollHeight > area.clientHeight && area.querySelector(sheetFocusableSelector) === null;
}

/** Keeps Tab inside a sheet by leading its last stop to its first and the other way round. */
export function trapTab(event: KeyboardEvent, sheet: HTMLElement): void {
  const candidates = focusCandidates(sheet);
  const first = candidates[0];
  const last = candidates.at(-1);
  const { activeElement } = document;
  // It may be none of the candidates: some browsers stop at every area that scrolls.
  const focused = activeElement !== sheet && sheet.contains(activeElement) ? activeElement : null;
  if (first === undefined || last === undefined) {
    event.preventDefault();
    focusWithoutScroll(sheet);
  } else if (event.shiftKey && (focused === null || !isBefore(first, focused))) {
    event.preventDefault();
    last.focus();
  } else if (!event.shiftKey && (focused === null || !isBefore(focused, last))) {
    event.preventDefault();
    first.focus();
  }
}

function isBefore(element: Element, other: Element): boolean {
  return (element.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;
}
