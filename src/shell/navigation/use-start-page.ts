import { useState } from 'react';
import { useLocation } from 'react-router';
import type { BottomTab } from './tabs';

/** Where an app that was just opened has to go first: a seller begins at the till. Null where he is right. */
export function useStartPage(defaultRoute: BottomTab): BottomTab | null {
  const { key, pathname } = useLocation();
  const [firstKey] = useState(key);
  return key === firstKey && pathname === '/' && defaultRoute !== '/' ? defaultRoute : null;
}
