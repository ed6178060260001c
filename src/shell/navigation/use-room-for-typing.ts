import { useEffect, useLayoutEffect, useState } from 'react';
import { isTyping } from '../../ui/use-is-typing';
import { lowWindow, readVisibleArea } from '../../ui/use-visual-viewport';

/** The tap that ends the typing must not meet what comes back. */
const afterTapMs = 600;

/** Whether the keyboard leaves a page so little that the navigation has to go. What a search finds comes into view. */
export function useRoomForTyping(): boolean {
  const [isNeeded, setNeeded] = useState(false);
  useEffect(() => {
    let timer = 0;
    const look = () => setNeeded(readVisibleArea().height < lowWindow && isTypingInPage());
    const lookLater = () => {
      window.clearTimeout(timer);
      timer = window.setTimeout(look, afterTapMs);
    };
    const { visualViewport } = window;
    visualViewport?.addEventListener('resize', look);
    document.addEventListener('focusin', lookLater);
    document.addEventListener('focusout', lookLater);
    return () => {
      window.clearTimeout(timer);
      visualViewport?.removeEventListener('resize', look);
      document.removeEventListener('focusin', lookLater);
      document.removeEventListener('focusout', lookLater);
    };
  }, []);
  useLayoutEffect(() => {
    const field = document.activeElement;
    if (isNeeded && field?.matches('[type="search"]'))
      field.scrollIntoView({ block: 'start', behavior: 'instant' });
  }, [isNeeded]);
  return isNeeded;
}

const isTypingInPage = () => isTyping() && document.activeElement?.matches('main :not(select)') === true;
