/*
 * Hands the state and actions of the package updates to the components below through a React
 * context. The source is created with the provider, started in an effect and read through
 * useSyncExternalStore. What can be derived from its state is added in a memo, so the context
 * value changes only when state or actions do.
 */
import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react';
import { hasReleaseInfoContent, type ReleaseText } from '../release-notes';
import { manualApkDownloadUrl } from './manual-download';
import type { AttemptState } from './package-attempts';
import type { PackageState } from './package-state';
import { followPackageUpdates, type PackageUpdateActions } from './package-updates';

export interface ApkUpdateContextValue
  extends AttemptState,
    Pick<
      PackageState,
      'available' | 'required' | 'requiredMessage' | 'isReleaseNotesOpen' | 'isInitialCheckPending'
    >,
    PackageUpdateActions,
    ReleaseText {
  canStartUpdate: boolean;
  manualDownloadUrl: string | null;
  hasReleaseNotes: boolean;
}

export const apkUpdateContext = createContext<ApkUpdateContextValue | null>(null);

export function useApkUpdateContext(): ApkUpdateContextValue {
  const value = useContext(apkUpdateContext);
  if (value === null) throw new Error('useApkUpdateContext must be used inside ApkUpdateProvider.');
  return value;
}

const noRelease: ReleaseText = { releaseTitle: null, releaseNotes: [] };

export function ApkUpdateProvider({ children }: { children: ReactNode }) {
  // React keeps the result of the first render, so start and subscribe stay the same and a later
  // render neither starts nor subscribes anew.
  const [{ start, subscribe, read, actions }] = useState(followPackageUpdates);
  useEffect(start, [start]);
  // React requires read to return the same object until something has changed; a new one each time
  // would make it render without end.
  const state = useSyncExternalStore(subscribe, read);

  const value = useMemo<ApkUpdateContextValue>(() => {
    // The plain address and the installed version are left out of the context value. Components
    // learn whether an address exists and, if it qualifies, the link for a download by hand.
    const { downloadUrl, releaseInfo, localVersionCode: _installed, ...shown } = state;
    const { releaseTitle, releaseNotes } = releaseInfo ?? noRelease;
    return {
      ...actions,
      ...shown,
      canStartUpdate: downloadUrl !== null,
      manualDownloadUrl: manualApkDownloadUrl(downloadUrl),
      releaseTitle,
      releaseNotes,
      hasReleaseNotes: hasReleaseInfoContent({ releaseTitle, releaseNotes }),
    };
  }, [actions, state]);
  return <apkUpdateContext.Provider value={value}>{children}</apkUpdateContext.Provider>;
}
