import { useLayoutEffect } from 'react';
import { useRoomForTyping } from '../../ui/use-room-for-typing';
import { lowWindow, readVisibleArea } from '../../ui/use-visual-viewport';

/** Whether the keyboard leaves a page so little that the navigation has to go. What a search finds comes into view. */
export function useRoomInPage(): boolean {
  const isNeeded = useRoomForTyping(
    (field) => readVisibleArea().height < lowWindow && field.matches('main :not(select)'),
  );
  useLayoutEffect(() => {
    const field = document.activeElement;
    if (isNeeded && field?.matches('[type="search"]'))
      field.scrollIntoView({ block: 'start', behavior: 'instant' });
  }, [isNeeded]);
  return isNeeded;
}
