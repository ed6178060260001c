import type { KeyboardEvent } from 'react';
import { focusWithoutScroll, updateDialogFocusableSelector } from '../../ui/focus';

/** The stops of the Tab key in document order; a radio group is one stop, at its checked option. */
export function listFocusableElements(container: HTMLElement): HTMLElement[] {
  const elements = [...container.querySelectorAll<HTMLElement>(updateDialogFocusableSelector)].filter(
    (element) => element.closest('[aria-hidden="true"]') === null,
  );
  return elements.filter((element) => !isRadio(element) || element === radioStop(element, elements));
}

function isRadio(element: HTMLElement): element is HTMLInputElement {
  return element instanceof HTMLInputElement && element.type === 'radio' && element.name !== '';
}

function radioStop(radio: HTMLInputElement, elements: HTMLElement[]): HTMLInputElement | undefined {
  const group = elements.filter(isRadio).filter((other) => other.name === radio.name);
  return group.find((other) => other.checked) ?? group[0];
}

/** The dialog can't be left: Escape does nothing and Tab goes round. */
export function trapRequiredUpdateFocus(event: KeyboardEvent<HTMLElement>): void {
  if (event.key === 'Escape') {
    event.preventDefault();
    event.stopPropagation();
    return;
  }
  if (event.key !== 'Tab') return;
  const dialog = event.currentTarget;
  const elements = listFocusableElements(dialog);
  const focused = document.activeElement;
  const edge = event.shiftKey ? elements[0] : elements.at(-1);
  if (edge && focused !== edge && focused !== dialog) return;
  event.preventDefault();
  focusWithoutScroll((event.shiftKey ? elements.at(-1) : elements[0]) ?? dialog);
}
