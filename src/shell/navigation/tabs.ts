import type { ShellTextKey } from '../../domain/text/shell-texts';
import { CustomersTabIcon, OperationsTabIcon, ProductsTabIcon, TodayTabIcon } from '../../ui/icons';

export type BottomTab = '/' | '/sales/new' | '/products' | '/customers';

export const bottomNavigationTabs = [
  { root: '/', label: 'navigation.today' },
  { root: '/sales/new', label: 'navigation.operations' },
  { root: '/products', label: 'navigation.products' },
  { root: '/customers', label: 'navigation.customers' },
] as const satisfies readonly { root: BottomTab; label: ShellTextKey }[];

export const bottomTabIcons = {
  '/': TodayTabIcon,
  '/sales/new': OperationsTabIcon,
  '/products': ProductsTabIcon,
  '/customers': CustomersTabIcon,
} as const satisfies Record<BottomTab, unknown>;

export const bottomTabTourIds = {
  '/': 'mobile-nav-today',
  '/sales/new': 'mobile-nav-operations',
  '/products': 'mobile-nav-products',
  '/customers': 'mobile-nav-customers',
} as const satisfies Record<BottomTab, string>;

const isAtOrUnder = (path: string, root: string) => path === root || path.startsWith(`${root}/`);

/** Which tab the bar shows as the current one. */
export function isBottomTabActive(tab: BottomTab, path: string): boolean {
  if (tab === '/') return path === '/';
  if (isAtOrUnder(path, tab)) return true;
  return tab === '/products' && (path.startsWith('/purchases') || path.startsWith('/suppliers/'));
}

const tabAreas: readonly (readonly [area: string, tab: BottomTab])[] = [
  ['/sales/new', '/sales/new'],
  ['/products', '/products'],
  ['/customers', '/customers'],
  ['/inventory', '/products'],
  ['/purchases', '/products'],
];

/** Whose back history a path belongs to; a screen outside the tabs belongs to the one it was opened from. */
export function tabForPath(path: string, fallbackTab: BottomTab): BottomTab {
  if (path === '/') return '/';
  if (path.startsWith('/suppliers/')) return '/products';
  return tabAreas.find(([area]) => isAtOrUnder(path, area))?.[1] ?? fallbackTab;
}
