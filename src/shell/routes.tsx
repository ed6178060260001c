import { createBrowserRouter, type RouteObject } from 'react-router';
import { keepPhoneFree } from '../platform/idle';
import type { StartData } from '../session/start-data';
import { screensInLayout } from './layout-route';
import { NotFoundPage } from './NotFoundPage';
import { keepPageUnderSheets } from './navigation/browser-back';
import { lazyRouteComponent, type ScreenHandle } from './navigation/screen-loading';
import type { BottomTab } from './navigation/tabs';
import { InventoryPage, OnboardingPage } from './RedirectPages';
import { RouteLoadingFallback } from './RouteLoadingFallback';
import { readStoresAhead } from './store-switcher/use-store-switcher';

const screens: RouteObject[] = [
  { index: true, lazy: lazyRouteComponent(() => import('../daybook/today/TodayPage'), 'TodayPage') },
  { path: 'sales/new', lazy: lazyRouteComponent(() => import('../sales/SalesNewPage'), 'SalesNewPage') },
  {
    path: 'products',
    lazy: lazyRouteComponent(() => import('../catalog/list/ProductsPage'), 'ProductsPage'),
  },
  {
    path: 'products/attributes',
    lazy: lazyRouteComponent(
      () => import('../products/tag-chat/ProductAttributesPage'),
      'ProductAttributesPage',
    ),
  },
  {
    path: 'products/:productId',
    lazy: lazyRouteComponent(() => import('../products/detail/ProductDetailPage'), 'ProductDetailPage'),
  },
  {
    path: 'purchases',
    lazy: lazyRouteComponent(() => import('../procurement/purchases/PurchasesPage'), 'PurchasesPage'),
  },
  {
    path: 'purchases/:purchaseId',
    lazy: lazyRouteComponent(() => import('../procurement/detail/PurchaseDetailPage'), 'PurchaseDetailPage'),
  },
  {
    path: 'suppliers/:supplierId',
    lazy: lazyRouteComponent(
      () => import('../procurement/supplier/SupplierDetailPage'),
      'SupplierDetailPage',
    ),
  },
  {
    path: 'customers',
    lazy: lazyRouteComponent(() => import('../customers/list/CustomersPage'), 'CustomersPage'),
  },
  {
    path: 'customers/:customerId',
    lazy: lazyRouteComponent(() => import('../customers/detail/CustomerDetailPage'), 'CustomerDetailPage'),
  },
  { path: 'settings', lazy: lazyRouteComponent(() => import('../office/SettingsPage'), 'SettingsPage') },
  { path: 'inventory', Component: InventoryPage },
  { path: '*', Component: NotFoundPage },
];

keepPageUnderSheets();
export const appRouter = createBrowserRouter([
  { path: '/onboarding', Component: OnboardingPage, HydrateFallback: RouteLoadingFallback },
  screensInLayout(screens),
]);

appRouter.subscribe(keepPhoneFree);

/** The code of the screen that the app opens on, and what it shows first. */
export async function prepareFirstScreen(startPage: BottomTab, start: StartData): Promise<void> {
  if (appRouter.state.location.pathname === '/' && startPage !== '/') {
    await appRouter.navigate(startPage, { replace: true });
  }
  await untilFirstScreenIsLoaded();
  const handle: ScreenHandle | undefined = appRouter.state.matches.at(-1)?.route.handle;
  await Promise.all([handle?.readAhead?.(start), readStoresAhead(start.session)]);
}

function untilFirstScreenIsLoaded(): Promise<void> {
  return new Promise((resume) => {
    if (appRouter.state.initialized) return resume();
    const end = appRouter.subscribe(({ initialized }) => {
      if (!initialized) return;
      end();
      resume();
    });
  });
}
