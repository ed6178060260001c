import { type RefObject, useEffect, useRef } from 'react';
import { focusWithoutScroll } from './focus';

/** For the field that something was opened for; what stands around it does not move. */
export function useFocusOnOpen<Field extends HTMLElement = HTMLInputElement>(): RefObject<Field | null> {
  const fieldRef = useRef<Field>(null);
  useEffect(() => {
    if (fieldRef.current) focusWithoutScroll(fieldRef.current);
  }, []);
  return fieldRef;
}
