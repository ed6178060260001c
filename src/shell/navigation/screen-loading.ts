import type { ComponentType } from 'react';
import { untilIdle } from '../../platform/idle';
import type { StartData } from '../../session/start-data';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { checkAhead } from '../../store/pending-changes';
import { readStoredUiLocale } from '../../ui/locale-choice';
import { untilScreenIsRead } from '../../ui/use-live-query';

type ScreenModule<Name extends string> = Record<Name, ComponentType> & ScreenHandle;

export interface ScreenHandle {
  /** Reads what the screen shows first, for an app that opens on it. */
  readAhead?: (start: StartData) => Promise<void>;
}

/**
 * The demo promises to start without the network, so its data are fetched along with the screens; so is what makes a
 * refused command anew or brings it back into its form.
 */
const screenModules: (() => Promise<unknown>)[] = [
  () => import('../../store/demo/seed-demo-data'),
  () => import('../sync-sheet/returned-forms'),
  () => import('../sync-sheet/command-renewals'),
  () => import('../../sales/checkout/returned-cart'),
];

/** The screen's code loads on its first visit, or earlier when the phone has nothing else to do. */
export function lazyRouteComponent<Name extends string>(load: () => Promise<ScreenModule<Name>>, name: Name) {
  screenModules.push(load);
  return async () => {
    const screen = await load();
    return { Component: screen[name], handle: { readAhead: screen.readAhead } satisfies ScreenHandle };
  };
}

export function preloadScreens(): void {
  // What the network does not give now is loaded when its screen is opened.
  loadAhead().catch(() => undefined);
}

/**
 * A browser keeps no copy of the app's files: what is loaded before the network goes can still be opened. The screen
 * that he is waiting for comes first, and between two others he can tap.
 */
async function loadAhead(): Promise<void> {
  await untilScreenIsRead();
  void loadOverlayPendingChanges()
    .then(checkAhead)
    .catch(() => undefined);
  for (const loadScreen of screenModules) {
    await untilIdle(2_000);
    await loadScreen().catch(() => undefined);
  }
  const { prepareCatalog } = await import('../../catalog/rows/prepare-catalog');
  const { prepareCustomerList } = await import('../../customers/list/customer-list-index');
  const { prepareOffers } = await import('../../customers/offers/prepare-offers');
  const { prepareReports } = await import('../../office/reports/loading/prepare-reports');
  // These lists have thousands of rows: described beforehand, their first visit is as quick as the next. What is wrong
  // with the data they show themselves.
  const prepareCustomers = () => prepareCustomerList(readStoredUiLocale());
  for (const prepare of [prepareCatalog, prepareCustomers, prepareOffers, prepareReports]) {
    await untilScreenIsRead(60_000);
    await prepare().catch(() => undefined);
  }
}
