import type { ComponentType } from 'react';
import { whenIdle } from '../../platform/idle';
import { whenScreenIsRead } from '../../ui/use-live-query';

type ScreenModule<Name extends string> = Record<Name, ComponentType>;

/** The demo promises to start without the network, so its data are fetched along with the screens. */
const screenModules: (() => Promise<unknown>)[] = [() => import('../../store/demo/seed-demo-data')];

/** The screen's code loads on its first visit, or earlier when the phone has nothing else to do. */
export function lazyRouteComponent<Name extends string>(load: () => Promise<ScreenModule<Name>>, name: Name) {
  screenModules.push(load);
  return async () => ({ Component: (await load())[name] });
}

/** A browser keeps no copy of the app's files: what is loaded before the network goes can still be opened. */
export function preloadScreens(): void {
  whenIdle(async () => {
    await Promise.allSettled(screenModules.map((loadScreen) => loadScreen()));
    whenScreenIsRead(() => whenIdle(prepareData, 10_000), 10_000);
  }, 10_000);
}

/** The catalogue's list counts a whole year: done beforehand, its first visit is as quick as the next. */
async function prepareData(): Promise<void> {
  const { prepareCatalog } = await import('../../catalog/rows/prepare-catalog');
  // The list itself shows what is wrong with the data.
  await prepareCatalog().catch(() => undefined);
}
