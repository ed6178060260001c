import { createContext, type ReactNode, useContext, useEffect } from 'react';
import { isNativeApp } from '../platform/native-shell';
import { removeServiceWorkersAndCaches } from './remove-service-workers';

export interface WebUpdateState {
  /** A newer version of the page is waiting to be activated. */
  needRefresh: boolean;
  /** False in the native shell, which updates by package or live bundle. */
  canUpdate: boolean;
  isUpdating: boolean;
  updateErrorCode: 'WEB_UPDATE_FAILED' | null;
  update: () => void;
}

export const pwaUpdateContext = createContext<WebUpdateState | null>(null);

export function usePwaUpdate(): WebUpdateState {
  const value = useContext(pwaUpdateContext);
  if (value === null) throw new Error('usePwaUpdate must be used inside PwaUpdateProvider.');
  return value;
}

const idle = { needRefresh: false, isUpdating: false, updateErrorCode: null } as const;
const nativeShellState: WebUpdateState = { ...idle, canUpdate: false, update: () => undefined };

/** Without a service worker every load brings the newest page: there is none to wait for, and reloading updates. */
const browserState: WebUpdateState = { ...idle, canUpdate: true, update: () => window.location.reload() };

export function PwaUpdateProvider({ children }: { children: ReactNode }) {
  const state = isNativeApp() ? nativeShellState : browserState;
  useEffect(() => {
    if (isNativeApp()) removeServiceWorkersAndCaches().catch(() => undefined);
  }, []);
  return <pwaUpdateContext.Provider value={state}>{children}</pwaUpdateContext.Provider>;
}
