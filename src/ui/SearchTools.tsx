// What stands between a search and its list, such as filters.
import { type ReactNode, useRef } from 'react';
import { useGivesWay } from './use-room-for-typing';
import { readVisibleArea } from './use-visual-viewport';

/** With large text over an open keyboard they would hide all that the search finds. */
export function SearchTools({ children }: { children: ReactNode }) {
  const ref = useRef<HTMLDivElement>(null);
  const isAway = useGivesWay(
    ref,
    (height, field) => field.matches('main [type="search"]') && height > readVisibleArea().height / 3,
  );
  return (
    <div ref={ref} hidden={isAway}>
      {children}
    </div>
  );
}
