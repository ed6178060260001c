import type { ComponentType } from 'react';

type ScreenModule<Name extends string> = Record<Name, ComponentType>;

const screenModules: (() => Promise<unknown>)[] = [];

/** The screen's code loads on its first visit, or earlier when the phone has nothing else to do. */
export function lazyRouteComponent<Name extends string>(load: () => Promise<ScreenModule<Name>>, name: Name) {
  screenModules.push(load);
  return async () => ({ Component: (await load())[name] });
}

/** A browser keeps no copy of the app's files: what is loaded before the network goes can still be opened. */
export function preloadScreens(): void {
  const load = () => {
    for (const loadScreen of screenModules) loadScreen().catch(() => undefined);
  };
  if ('requestIdleCallback' in window) window.requestIdleCallback(load, { timeout: 10_000 });
  else setTimeout(load, 2_000);
}
