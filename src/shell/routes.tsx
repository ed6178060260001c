import { createBrowserRouter, type RouteObject } from 'react-router';
import { screensInLayout } from './layout-route';
import { NotFoundPage } from './NotFoundPage';
import { keepPageUnderSheets } from './navigation/browser-back';
import { lazyRouteComponent } from './navigation/screen-loading';
import { InventoryPage, OnboardingPage } from './RedirectPages';
import { RouteLoadingFallback } from './RouteLoadingFallback';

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
