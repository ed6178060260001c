// Each tab keeps its own way back, so that the phone's back button never leaves the tab the user works in.
import type { Location } from 'react-router';
import { type BottomTab, tabForPath } from './tabs';

type Stack = readonly string[];

export interface TabHistory {
  activeTab: BottomTab;
  /** Location keys, oldest first; the last one is where the tab stands. Empty until the first visit. */
  stacks: Readonly<Record<BottomTab, Stack>>;
}

export type RouteLocation = Pick<Location, 'pathname' | 'search' | 'hash'>;

export const emptyTabStacks: TabHistory['stacks'] = {
  '/': [],
  '/sales/new': [],
  '/products': [],
  '/customers': [],
};

export function initialTabHistory(activeTab: BottomTab): TabHistory {
  return { activeTab, stacks: emptyTabStacks };
}

export function locationKey({ pathname, search, hash }: RouteLocation): string {
  return `${pathname}${search}${hash}`;
}

/** Gives the same object when nothing changed. */
export function recordTabNavigation(
  history: TabHistory,
  route: RouteLocation,
  fallbackTab: BottomTab,
  replace = false,
): TabHistory {
  const tab = tabForPath(route.pathname, history.activeTab ?? fallbackTab);
  const isSameTab = tab === history.activeTab;
  const stack = history.stacks[tab];
  const next = stackAfter(stack, tab, route, replace && isSameTab);
  if (next === stack) return isSameTab ? history : { ...history, activeTab: tab };
  return { activeTab: tab, stacks: { ...history.stacks, [tab]: next } };
}

function stackAfter(stack: Stack, tab: BottomTab, route: RouteLocation, replace: boolean): Stack {
  const key = locationKey(route);
  if (key === tab) return stack.length === 1 && stack[0] === tab ? stack : [tab];
  if (stack.length === 0) return [tab, key];
  if (stack.at(-1) === key) return stack;
  // The only entry is the tab's root: it gives way to the root with another query, not to another screen.
  if (!replace || (stack.length === 1 && route.pathname !== tab)) return [...stack, key];
  const below = stack.slice(0, -1);
  return below.at(-1) === key ? below : [...below, key];
}

export function popTabHistory(history: TabHistory): { history: TabHistory; target: string | null } {
  const { activeTab, stacks } = history;
  const below = stacks[activeTab].slice(0, -1);
  const target = below.at(-1);
  if (target === undefined) return { history, target: null };
  return { history: { activeTab, stacks: { ...stacks, [activeTab]: below } }, target };
}
