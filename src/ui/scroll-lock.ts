// The page must not scroll behind an open sheet. Sheets stack, so the lock counts them.

import { useSyncExternalStore } from 'react';

interface PageState {
  bodyOverflow: string;
  rootOverflow: string;
  left: number;
  top: number;
  route: string;
}

let openSheets = 0;
let savedPage: PageState | null = null;
const watchers = new Set<() => void>();

/** Whether any sheet stands over the page, whoever opened it. */
export const isAnySheetOpen = (): boolean => openSheets > 0;

/** Whoever does not ask is not drawn anew when one opens. */
export function useIsAnySheetOpen(isAsked: boolean): boolean {
  return useSyncExternalStore(subscribeToSheets, () => isAsked && isAnySheetOpen());
}

/** Tells of every sheet that opens or closes. */
export function subscribeToSheets(onChange: () => void): () => void {
  watchers.add(onChange);
  return () => watchers.delete(onChange);
}

function countSheets(count: number): void {
  openSheets = count;
  for (const onChange of watchers) onChange();
}

export function lockBodyScroll(): void {
  const root = document.documentElement;
  // First, because whoever is told may add the entry in the browser's history that the sheet then stands on.
  countSheets(openSheets + 1);
  if (openSheets === 1) {
    savedPage = {
      bodyOverflow: document.body.style.overflow,
      rootOverflow: root.style.overflow,
      left: window.scrollX,
      top: window.scrollY,
      route: routeIdentity(),
    };
    root.style.overflow = 'hidden';
  }
  document.body.style.overflow = 'hidden';
}

export function unlockBodyScroll(): void {
  countSheets(Math.max(openSheets - 1, 0));
  if (openSheets > 0) return;
  const page = savedPage;
  savedPage = null;
  document.body.style.overflow = page?.bodyOverflow ?? '';
  document.documentElement.style.overflow = page?.rootOverflow ?? '';
  if (page === null || page.route !== routeIdentity()) return;
  if (window.scrollX !== page.left || window.scrollY !== page.top) {
    window.scrollTo({ left: page.left, top: page.top, behavior: 'instant' });
  }
}

/** Another page may have opened behind the sheet; its own scroll position must stay. */
function routeIdentity(): string {
  const entry: { key?: unknown; idx?: unknown } | null = window.history.state;
  return [window.location.href, entry?.key ?? '', entry?.idx ?? ''].join('\n');
}
