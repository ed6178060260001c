import { useSyncExternalStore } from 'react';
import { isTextField } from './keep-in-view';

/** Whether the keyboard is open: what opens by itself now would swallow the rest of the word. */
export function useIsTyping(): boolean {
  return useSyncExternalStore(subscribeToFocus, isTyping);
}

function isTyping(): boolean {
  const focused = document.activeElement;
  return isTextField(focused) && !focused.matches('[type="radio"], [type="checkbox"]');
}

function subscribeToFocus(onChange: () => void): () => void {
  document.addEventListener('focusin', onChange);
  document.addEventListener('focusout', onChange);
  return () => {
    document.removeEventListener('focusin', onChange);
    document.removeEventListener('focusout', onChange);
  };
}
