// A list that draws only what can be seen: a catalogue has thousands of rows. In a sheet it scrolls with the sheet, on a
// page with the page.
import {
  elementScroll,
  observeElementOffset,
  observeElementRect,
  observeWindowOffset,
  observeWindowRect,
  useVirtualizer,
  type VirtualItem,
  type Virtualizer,
  windowScroll,
} from '@tanstack/react-virtual';
import { type ReactNode, useContext, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { sheetBodyContext } from './BottomSheet';

/** Holds the heights of the rows for a list that is left and comes back to the very same place. */
export interface MeasuredRows {
  rows: VirtualItem[];
}

export interface VirtualRowsProps<Item> {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  estimateHeight: (item: Item) => number;
  /** Another value starts the list from its top again. */
  resetKey: string;
  /** Side by side, where there is room for it. */
  columns?: number;
  /** Kept by the screen beyond its own life. */
  measured?: MeasuredRows;
  children: (item: Item) => ReactNode;
}

export function VirtualRows<Item>({
  items,
  keyOf,
  estimateHeight,
  resetKey,
  columns = 1,
  measured,
  children,
}: VirtualRowsProps<Item>) {
  const listRef = useRef<HTMLUListElement>(null);
  const [offsetTop, setOffsetTop] = useState(0);
  const findScroller = () => listRef.current && scrollerOf(listRef.current);
  const sheetBody = useContext(sheetBodyContext);
  const virtualizer = useVirtualizer<Element, HTMLLIElement>({
    ...eitherScroller,
    count: items.length,
    lanes: columns,
    getScrollElement: () => findScroller() as Element | null,
    // Asked before the list is there. A new sheet stands at its top, however far the page behind it is scrolled.
    initialOffset: () => (sheetBody ? (sheetBody.current?.scrollTop ?? 0) : window.scrollY),
    getItemKey: (index) => {
      const item = items[index];
      return item === undefined ? index : keyOf(item);
    },
    estimateSize: (index) => {
      const item = items[index];
      return item === undefined ? 0 : estimateHeight(item);
    },
    // A typed letter waits for every card that is drawn, so only a list under way draws ahead. The next one is always
    // there: whoever goes from control to control would otherwise leave the list at its last drawn row.
    overscan: scrolledBy(findScroller()) > 0 ? 2 : 1,
    scrollMargin: offsetTop,
    initialMeasurementsCache: measured?.rows ?? [],
  });
  useEffect(() => {
    if (!measured) return;
    return () => {
      measured.rows = virtualizer.takeSnapshot();
    };
  }, [measured, virtualizer]);

  // Notices above the list come and go and push it down.
  useLayoutEffect(() => {
    const list = listRef.current;
    const scroller = findScroller();
    if (list === null || scroller === null) return;
    const distance = list.getBoundingClientRect().top - topOf(scroller);
    setOffsetTop(Math.round(distance + scrolledBy(scroller)));
  });

  const shownKey = useRef(resetKey);
  useLayoutEffect(() => {
    if (shownKey.current === resetKey) return;
    shownKey.current = resetKey;
    const list = listRef.current;
    if (list === null) return;
    const scroller = scrollerOf(list);
    // In a sheet the search stays at the top and covers what is under it.
    const covered = isElement(scroller) ? Number.parseFloat(getComputedStyle(list).scrollMarginTop) : 0;
    // Nothing moves while the list's beginning is in sight, and what stands over it, the search, is kept in view.
    if (list.getBoundingClientRect().top < topOf(scroller) + covered) list.scrollIntoView();
  }, [resetKey]);

  return (
    <ul
      ref={listRef}
      className="relative scroll-mt-48 in-sheet:-mx-4 in-sheet:scroll-mt-24"
      style={{ height: virtualizer.getTotalSize() }}
    >
      {virtualizer.getVirtualItems().map(({ index, key, start, lane }) => {
        const item = items[index];
        if (item === undefined) return null;
        return (
          <li
            key={key}
            ref={virtualizer.measureElement}
            data-index={index}
            aria-setsize={items.length}
            aria-posinset={index + 1}
            className="absolute top-0"
            style={{
              left: `${(100 * lane) / columns}%`,
              width: `${100 / columns}%`,
              translate: `0 ${start - offsetTop}px`,
            }}
          >
            {children(item)}
          </li>
        );
      })}
    </ul>
  );
}

type Scroller = Element | Window;

function scrollerOf(list: HTMLElement): Scroller {
  return list.closest('[data-mobile-sheet-scroll]') ?? window;
}

function isElement(scroller: Scroller | null): scroller is Element {
  return scroller instanceof Element;
}

function scrolledBy(scroller: Scroller | null): number {
  return isElement(scroller) ? scroller.scrollTop : window.scrollY;
}

function topOf(scroller: Scroller): number {
  return isElement(scroller) ? scroller.getBoundingClientRect().top : 0;
}

type Rows = Virtualizer<Element, HTMLLIElement>;
type PageRows = Virtualizer<Window, HTMLLIElement>;

/** The library watches a page in another way than an element; which one it is shows only once the list is drawn. */
const eitherScroller = {
  observeElementRect: (rows: Rows, report: Parameters<typeof observeElementRect>[1]) =>
    isElement(rows.scrollElement)
      ? observeElementRect(rows, report)
      : observeWindowRect(rows as unknown as PageRows, report),
  observeElementOffset: (rows: Rows, report: Parameters<typeof observeElementOffset>[1]) =>
    isElement(rows.scrollElement)
      ? observeElementOffset(rows, report)
      : observeWindowOffset(rows as unknown as PageRows, report),
  scrollToFn: (offset: number, options: Parameters<typeof elementScroll>[1], rows: Rows) =>
    isElement(rows.scrollElement)
      ? elementScroll(offset, options, rows)
      : windowScroll(offset, options, rows as unknown as PageRows),
};
