import { scrollIntoRow } from '../../../ui/ScrollRow';

const clearance = 12;

/** The panel covers the lower part of the map: the open cell moves up until it shows over it, also when it grows. */
export function keepCellOverPanel(panel: HTMLElement, cellKey: string): () => void {
  const scroller = panel.closest<HTMLElement>('[data-mobile-sheet-scroll]') ?? document.documentElement;
  function look() {
    if (panel.hidden) return;
    const cell = scroller.querySelector<HTMLElement>(`[data-map-cell="${cellKey}"]`);
    const frame = cell?.closest<HTMLElement>('[data-map-frame]');
    if (!cell || !frame) return;
    scrollIntoRow(frame, cell);
    const box = cell.getBoundingClientRect();
    const hidden = box.bottom + clearance - panel.getBoundingClientRect().top;
    const top = frame.previousElementSibling?.getBoundingClientRect().bottom ?? 0;
    const above = Math.max(top, scroller.getBoundingClientRect().top) + clearance - box.top;
    if (hidden > 0) scroller.scrollBy({ top: hidden, behavior: 'smooth' });
    else if (above > 0) scroller.scrollBy({ top: -above, behavior: 'smooth' });
  }
  const sizes = new ResizeObserver(look);
  sizes.observe(panel);
  return () => sizes.disconnect();
}
