import { createContext, type ReactNode, useContext, useEffect } from 'react';
import { isNativeApp } from '../platform/native-shell';
import { removeServiceWorkersAndCaches } from './remove-service-workers';
import { usePageUpdate, type WebUpdateState } from './use-page-update';

export const pwaUpdateContext = createContext<WebUpdateState | null>(null);

export function usePwaUpdate(): WebUpdateState {
  const value = useContext(pwaUpdateContext);
  if (value === null) throw new Error('usePwaUpdate must be used inside PwaUpdateProvider.');
  return value;
}

const nativeShellState: WebUpdateState = {
  needRefresh: false,
  canUpdate: false,
  isUpdating: false,
  updateErrorCode: null,
  update: () => undefined,
};

export function PwaUpdateProvider({ children }: { children: ReactNode }) {
  const pageUpdate = usePageUpdate();
  const state = isNativeApp() ? nativeShellState : pageUpdate;

  useEffect(() => {
    if (isNativeApp()) removeServiceWorkersAndCaches().catch(() => undefined);
  }, []);

  return <pwaUpdateContext.Provider value={state}>{children}</pwaUpdateContext.Provider>;
}
