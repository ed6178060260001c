import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { isTyping } from './use-is-typing';

/** The tap that ends the typing must not meet what comes back. */
const afterTapMs = 600;

/** Whether something has to go while the keyboard leaves too little room, as `isInTheWay` finds for the typed field. */
export function useRoomForTyping(isInTheWay: (field: Element) => boolean): boolean {
  const [isNeeded, setNeeded] = useState(false);
  const look = useEffectEvent(() => {
    const field = document.activeElement;
    setNeeded(field !== null && isTyping() && isInTheWay(field));
  });
  useEffect(() => {
    let timer = 0;
    const lookNow = () => look();
    const lookLater = () => {
      window.clearTimeout(timer);
      timer = window.setTimeout(lookNow, afterTapMs);
    };
    // The keyboard may be open already, with the focus in a field that has just come.
    look();
    const { visualViewport } = window;
    visualViewport?.addEventListener('resize', lookNow);
    document.addEventListener('focusin', lookLater);
    document.addEventListener('focusout', lookLater);
    return () => {
      window.clearTimeout(timer);
      visualViewport?.removeEventListener('resize', lookNow);
      document.removeEventListener('focusin', lookLater);
      document.removeEventListener('focusout', lookLater);
    };
  }, []);
  return isNeeded;
}

/** The same for an element whose height decides. Its owner hides it meanwhile. */
export function useGivesWay(
  element: RefObject<HTMLElement | null>,
  isInTheWay: (height: number, field: Element) => boolean,
): boolean {
  /** While it is hidden it has none. */
  const height = useRef(0);
  return useRoomForTyping((field) => {
    height.current = element.current?.offsetHeight || height.current;
    return isInTheWay(height.current, field);
  });
}
