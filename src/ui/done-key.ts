import { isTyping } from './use-is-typing';
import { lowWindow, readVisibleArea } from './use-visual-viewport';

/**
 * «✓» puts the phone's keyboard away: behind it stands what was found, or the rest of a form, such as how it was paid.
 * Only a short form that is seen to its end is sent by it.
 */
export function endTypingWithDone(): () => void {
  document.addEventListener('keydown', onKeyDown);
  return () => document.removeEventListener('keydown', onKeyDown);
}

function onKeyDown(event: KeyboardEvent): void {
  const { key, target, defaultPrevented } = event;
  // A field may have a use of its own for the key.
  if (key !== 'Enter' || defaultPrevented || !(target instanceof HTMLInputElement) || !isTyping()) return;
  const sent = target.form && isSentByDone(target.form) ? target.form : null;
  const hiddenButton = sent && [...sent.elements].find(isHiddenButton);
  if (sent && !hiddenButton) return;
  event.preventDefault();
  const isAtPc = !matchMedia('(pointer: coarse)').matches;
  // There Tab goes on from the field. In a low window the buttons gave way to it, and have to come back.
  if (isAtPc && !hiddenButton && readVisibleArea().height >= lowWindow) return;
  target.blur();
  // It made room for the typing. Beside it stands why the form may be refused.
  hiddenButton?.click();
}

function isSentByDone(form: HTMLFormElement): boolean {
  const sheetBody = form.closest('[data-mobile-sheet-scroll]');
  if (sheetBody === null) return true;
  const goesOnBelow = form.getBoundingClientRect().bottom > sheetBody.getBoundingClientRect().bottom + 1;
  return !goesOnBelow && !form.matches('[data-long-form]');
}

function isHiddenButton(element: Element): element is HTMLButtonElement {
  return element.matches('[type="submit"]') && element.getClientRects().length === 0;
}
