import { useCallback, useLayoutEffect, useRef } from 'react';
import { useLocation, useNavigate, useNavigationType } from 'react-router';
import {
  customerListReturnState,
  productListReturnState,
  readCustomerListReturnKey,
  readProductListReturnKey,
} from '../../session/list-return';
import {
  initialTabHistory,
  locationKey,
  popTabHistory,
  recordTabNavigation,
  type TabHistory,
} from './tab-history';
import type { BottomTab } from './tabs';

/** A step back that the router has not arrived at yet. */
interface PendingBackNavigation {
  navigationState: unknown;
  sourceRouteKey: string;
  state: TabHistory;
  target: string;
}

const productPath = /^\/products\/[^/]+\/?$/;
const customerPath = /^\/customers\/[^/]+\/?$/;

export const isProductDetailPath = (path: string) => productPath.test(path);

/**
 * Follows where the user goes. Gives the step back within the tab, which answers false when the tab has
 * nothing left to go back to.
 */
export function useTabBack(defaultRoute: BottomTab): () => boolean {
  const location = useLocation();
  const navigationType = useNavigationType();
  const navigate = useNavigate();
  const history = useRef<TabHistory>(initialTabHistory(defaultRoute));
  const pending = useRef<PendingBackNavigation | null>(null);
  /** By location key: a page that he comes back to still knows where it leads back to itself. */
  const openedWith = useRef(new Map<string, unknown>());

  // At once with the new page: a press that came before would take the same step again.
  useLayoutEffect(() => {
    const step = pending.current;
    const here = locationKey(location);
    openedWith.current.set(here, location.state);
    if (step?.target === here) {
      pending.current = null;
      history.current = step.state;
      return;
    }
    if (step?.sourceRouteKey === here) return;
    pending.current = null;
    history.current = recordTabNavigation(
      history.current,
      location,
      defaultRoute,
      navigationType === 'REPLACE',
    );
  }, [location, navigationType, defaultRoute]);

  return useCallback(() => {
    const sourceRouteKey = locationKey(location);
    // A second press before the router has moved repeats the step instead of taking another one.
    if (pending.current?.sourceRouteKey !== sourceRouteKey) {
      const { history: state, target } = popTabHistory(history.current);
      if (target === null) return false;
      const navigationState = listReturnState(location, target) ?? openedWith.current.get(target);
      pending.current = { navigationState, sourceRouteKey, state, target };
    }
    const { target, navigationState } = pending.current;
    navigate(target, { replace: true, state: navigationState });
    return true;
  }, [location, navigate]);
}

/** From an item back to its list: tells the list which of its visits to restore. */
function listReturnState(
  { pathname, key, state }: { pathname: string; key: string; state: unknown },
  target: string,
): object | null {
  const targetPath = target.replace(/[?#].*$/, '').replace(/\/+$/, '') || '/';
  if (isProductDetailPath(pathname) && targetPath === '/products') {
    return productListReturnState(readProductListReturnKey(key, state));
  }
  if (customerPath.test(pathname) && targetPath === '/customers') {
    return customerListReturnState(readCustomerListReturnKey(key, state));
  }
  return null;
}
