import type { ComponentType } from 'react';
import { untilIdle, whenIdle } from '../../platform/idle';
import { readStoredUiLocale } from '../../ui/locale-choice';
import { whenScreenIsRead } from '../../ui/use-live-query';

type ScreenModule<Name extends string> = Record<Name, ComponentType>;

/** The demo promises to start without the network, so its data are fetched along with the screens. */
const screenModules: (() => Promise<unknown>)[] = [() => import('../../store/demo/seed-demo-data')];

/** The screen's code loads on its first visit, or earlier when the phone has nothing else to do. */
export function lazyRouteComponent<Name extends string>(load: () => Promise<ScreenModule<Name>>, name: Name) {
  screenModules.push(load);
  return async () => ({ Component: (await load())[name] });
}

/**
 * A browser keeps no copy of the app's files: what is loaded before the network goes can still be opened. The screen
 * that he is waiting for comes first, and between two others he can tap.
 */
export function preloadScreens(): void {
  whenScreenIsRead(async () => {
    for (const loadScreen of screenModules) {
      await untilIdle(2_000);
      await loadScreen().catch(() => undefined);
    }
    whenScreenIsRead(() => whenIdle(prepareData, 10_000), 10_000);
  }, 10_000);
}

/** The lists of goods and customers count whole years: done beforehand, their first visit is as quick as the next. */
async function prepareData(): Promise<void> {
  const { prepareCatalog } = await import('../../catalog/rows/prepare-catalog');
  const { prepareCustomerList } = await import('../../customers/list/customer-list-index');
  // The lists themselves show what is wrong with the data.
  await prepareCatalog().catch(() => undefined);
  await prepareCustomerList(readStoredUiLocale()).catch(() => undefined);
}
