import { createBrowserRouter, type RouteObject } from 'react-router';
import { screensInLayout } from './layout-route';
import { NotFoundPage } from './NotFoundPage';
import { lazyRouteComponent } from './navigation/screen-loading';
import { InventoryPage, OnboardingPage } from './RedirectPages';
import { RouteLoadingFallback } from './RouteLoadingFallback';

const comingPage = lazyRouteComponent(() => import('./ComingPage'), 'ComingPage');

const screens: RouteObject[] = [
  { index: true, lazy: lazyRouteComponent(() => import('../daybook/today/TodayPage'), 'TodayPage') },
  { path: 'sales/new', lazy: lazyRouteComponent(() => import('../sales/SalesNewPage'), 'SalesNewPage') },
  {
    path: 'products',
    lazy: lazyRouteComponent(() => import('../catalog/list/ProductsPage'), 'ProductsPage'),
  },
  { path: 'products/attributes', lazy: comingPage },
  { path: 'products/:productId', lazy: comingPage },
  { path: 'purchases', lazy: comingPage },
  { path: 'purchases/:purchaseId', lazy: comingPage },
  {
    path: 'suppliers/:supplierId',
    lazy: lazyRouteComponent(
      () => import('../procurement/supplier/SupplierDetailPage'),
      'SupplierDetailPage',
    ),
  },
  { path: 'customers', lazy: comingPage },
  { path: 'customers/:customerId', lazy: comingPage },
  { path: 'settings', lazy: comingPage },
  { path: 'inventory', Component: InventoryPage },
  { path: '*', Component: NotFoundPage },
];

export const appRouter = createBrowserRouter([
  { path: '/onboarding', Component: OnboardingPage, HydrateFallback: RouteLoadingFallback },
  screensInLayout(screens),
]);
