// A list inside a sheet that draws only what can be seen: a catalogue has thousands of rows.
import { useVirtualizer } from '@tanstack/react-virtual';
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';

export interface VirtualRowsProps<Item> {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  estimateHeight: (item: Item) => number;
  /** Another value starts the list from its top again. */
  resetKey: string;
  children: (item: Item) => ReactNode;
}

export function VirtualRows<Item>({
  items,
  keyOf,
  estimateHeight,
  resetKey,
  children,
}: VirtualRowsProps<Item>) {
  const listRef = useRef<HTMLUListElement>(null);
  const [offsetTop, setOffsetTop] = useState(0);
  const findScroller = () => listRef.current?.closest('[data-mobile-sheet-scroll]') ?? null;
  const virtualizer = useVirtualizer({
    count: items.length,
    getScrollElement: findScroller,
    getItemKey: (index) => {
      const item = items[index];
      return item === undefined ? index : keyOf(item);
    },
    estimateSize: (index) => {
      const item = items[index];
      return item === undefined ? 0 : estimateHeight(item);
    },
    // A typed letter waits for every card that is drawn, so only a list under way draws ahead.
    overscan: findScroller()?.scrollTop ? 2 : 0,
    scrollMargin: offsetTop,
  });

  // Notices above the list come and go and push it down.
  useLayoutEffect(() => {
    const scroller = findScroller();
    if (!scroller || !listRef.current) return;
    const distance = listRef.current.getBoundingClientRect().top - scroller.getBoundingClientRect().top;
    setOffsetTop(Math.round(distance + scroller.scrollTop));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the new key is the reason to go up
  useLayoutEffect(() => {
    findScroller()?.scrollTo({ top: 0 });
  }, [resetKey]);

  return (
    <ul ref={listRef} className="relative -mx-4" style={{ height: virtualizer.getTotalSize() }}>
      {virtualizer.getVirtualItems().map(({ index, key, start }) => {
        const item = items[index];
        if (item === undefined) return null;
        return (
          <li
            key={key}
            ref={virtualizer.measureElement}
            data-index={index}
            aria-setsize={items.length}
            aria-posinset={index + 1}
            className="absolute inset-x-0 top-0"
            style={{ translate: `0 ${start - offsetTop}px` }}
          >
            {children(item)}
          </li>
        );
      })}
    </ul>
  );
}
