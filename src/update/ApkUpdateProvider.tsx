import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import { type AppVersionRecord, requiredUpdateMessageRu } from '../sync/server/required-update';
import { hasReleaseInfoContent } from './release-notes';

export type ApkUpdatePhase = 'idle' | 'downloading' | 'awaiting-permission' | 'opening-installer' | 'failed';

export interface ApkUpdateContextValue {
  available: boolean;
  /** This build is no longer served; nothing but the update may be shown. */
  required: boolean;
  downloading: boolean;
  updatePhase: ApkUpdatePhase;
  /** Whole percent. */
  downloadProgress: number | null;
  updateError: string | null;
  updateErrorCode: string | null;
  isReleaseNotesOpen: boolean;
  isInitialCheckPending: boolean;
  requiredMessage: string | null;
  canStartUpdate: boolean;
  manualDownloadUrl: string | null;
  releaseTitle: string | null;
  releaseNotes: readonly string[];
  hasReleaseNotes: boolean;
  openReleaseNotes: () => void;
  dismissReleaseNotes: () => void;
  /** Takes what a `RequiredAppUpdateError` carries. */
  reportRequiredUpdate: (record: AppVersionRecord) => void;
  startUpdate: () => void;
}

export const apkUpdateContext = createContext<ApkUpdateContextValue | null>(null);

export function useApkUpdateContext(): ApkUpdateContextValue {
  const value = useContext(apkUpdateContext);
  if (value === null) throw new Error('useApkUpdateContext must be used inside ApkUpdateProvider.');
  return value;
}

const doNothing = () => undefined;

const noUpdate = {
  available: false,
  required: false,
  downloading: false,
  updatePhase: 'idle',
  downloadProgress: null,
  updateError: null,
  updateErrorCode: null,
  isReleaseNotesOpen: false,
  isInitialCheckPending: false,
  requiredMessage: null,
  canStartUpdate: false,
  manualDownloadUrl: null,
  releaseTitle: null,
  releaseNotes: [],
  hasReleaseNotes: false,
  openReleaseNotes: doNothing,
  dismissReleaseNotes: doNothing,
  startUpdate: doNothing,
} as const satisfies Partial<ApkUpdateContextValue>;

/**
 * Knows whether the server has refused this build. It neither looks for newer packages nor installs them yet, so
 * it never offers an update by itself.
 */
export function ApkUpdateProvider({ children }: { children: ReactNode }) {
  const [refusal, setRefusal] = useState<AppVersionRecord | null>(null);
  const value = useMemo<ApkUpdateContextValue>(
    () => ({ ...noUpdate, ...(refusal && requiredUpdate(refusal)), reportRequiredUpdate: setRefusal }),
    [refusal],
  );
  return <apkUpdateContext.Provider value={value}>{children}</apkUpdateContext.Provider>;
}

function requiredUpdate({ message, releaseTitle, releaseNotes }: AppVersionRecord) {
  return {
    required: true,
    requiredMessage: message ?? requiredUpdateMessageRu,
    releaseTitle,
    releaseNotes,
    hasReleaseNotes: hasReleaseInfoContent({ releaseTitle, releaseNotes }),
  };
}
