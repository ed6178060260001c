// A line of chips or tabs that is longer than the screen is wide: it fades where more is to come, and the chosen one
// comes into sight.
import { type ComponentProps, useLayoutEffect, useRef } from 'react';
import { classNames } from './styles';

export interface ScrollRowProps extends ComponentProps<'div'> {
  /** Another value brings the chosen one into sight again. */
  chosen?: string | null;
}

export function ScrollRow({ chosen, className, ...row }: ScrollRowProps) {
  const rowRef = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another choice is the reason to look
  useLayoutEffect(() => {
    const item = rowRef.current?.querySelector<HTMLElement>(
      '[aria-selected="true"], [aria-pressed="true"], [aria-current="true"]',
    );
    if (rowRef.current && item) scrollIntoRow(rowRef.current, item);
  }, [chosen]);
  return (
    <div
      {...row}
      ref={rowRef}
      className={classNames('fading-edges flex overflow-x-auto [scrollbar-width:none]', className)}
    />
  );
}

/** The smallest move that shows the item whole and clear of the row's padding. */
export function scrollIntoRow(row: HTMLElement, item: HTMLElement): void {
  const { paddingLeft, paddingRight } = getComputedStyle(row);
  const rowBox = row.getBoundingClientRect();
  const itemBox = item.getBoundingClientRect();
  const before = rowBox.left + Number.parseFloat(paddingLeft) - itemBox.left;
  const beyond = itemBox.right - (rowBox.right - Number.parseFloat(paddingRight));
  if (before > 0) row.scrollLeft -= before;
  else if (beyond > 0) row.scrollLeft += beyond;
}
