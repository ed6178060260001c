import { useSyncExternalStore } from 'react';
import { isTextField } from './keep-in-view';

/**
 * Whether the keyboard is open: what opens by itself now would swallow the rest of the word. Whoever does not ask is not
 * drawn anew with every field.
 */
export function useIsTyping(isAsked: boolean): boolean {
  return useSyncExternalStore(subscribeToFocus, () => isAsked && isTyping());
}

export function isTyping(): boolean {
  const focused = document.activeElement;
  return isTextField(focused) && !focused.matches('[type="radio"], [type="checkbox"], [type="file"]');
}

function subscribeToFocus(onChange: () => void): () => void {
  document.addEventListener('focusin', onChange);
  document.addEventListener('focusout', onChange);
  return () => {
    document.removeEventListener('focusin', onChange);
    document.removeEventListener('focusout', onChange);
  };
}
