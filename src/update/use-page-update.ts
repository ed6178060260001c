import { useState } from 'react';
import { reloadWhenReachable } from '../platform/reload-page';
import { useSingleRun } from '../ui/use-single-run';

export interface WebUpdateState {
  /** A newer version of the page is waiting to be activated. */
  needRefresh: boolean;
  /** False in the native shell, which updates by package or live bundle. */
  canUpdate: boolean;
  isUpdating: boolean;
  updateErrorCode: 'WEB_UPDATE_FAILED' | null;
  update: () => void;
}

/** Without a service worker every load brings the newest page: there is none to wait for, and reloading updates. */
export function usePageUpdate(): WebUpdateState {
  const [hasFailed, setFailed] = useState(false);
  const { isRunning, run } = useSingleRun();

  async function reload() {
    setFailed(false);
    await reloadWhenReachable();
    setFailed(true);
  }

  return {
    needRefresh: false,
    canUpdate: true,
    isUpdating: isRunning,
    updateErrorCode: hasFailed ? 'WEB_UPDATE_FAILED' : null,
    update: () => void run(reload),
  };
}
