/*
 * Turns an answer about app versions, or a refusal by the server, into the next state of the app's
 * own package. Both transitions are pure: they take the old state and return a new one, so the
 * caller decides which answer counts. A check recomputes every field, while a refusal keeps the
 * installed version that was known before.
 */
import type { AppVersionRecord } from '../../sync/server/required-update';
import { requiredUpdateMessageRu } from '../../sync/server/required-update';
import type { AppVersionInfo } from '../app-version';
import { hasReleaseInfoContent, type ReleaseText } from '../release-notes';

/** What the app knows of its own newer package. */
export interface PackageState {
  available: boolean;
  /** This build is no longer served; nothing but the update may be shown. */
  required: boolean;
  requiredMessage: string | null;
  downloadUrl: string | null;
  localVersionCode: number;
  releaseInfo: ReleaseInfo | null;
  isReleaseNotesOpen: boolean;
  isInitialCheckPending: boolean;
}

export interface ReleaseInfo extends ReleaseText {
  versionCode: number;
}

export const noPackage: PackageState = {
  available: false,
  required: false,
  requiredMessage: null,
  downloadUrl: null,
  localVersionCode: 0,
  releaseInfo: null,
  isReleaseNotesOpen: false,
  isInitialCheckPending: false,
};

const toReleaseInfo = ({ versionCode, releaseTitle, releaseNotes }: AppVersionInfo): ReleaseInfo => ({
  versionCode,
  releaseTitle,
  releaseNotes,
});

/** The server has refused this build. */
export function requiredUpdateState(state: PackageState, record: AppVersionRecord): PackageState {
  // The spread comes first so that localVersionCode survives, along with any attempt fields the
  // passed object carries.
  return {
    ...state,
    available: record.downloadUrl !== null,
    required: true,
    requiredMessage: record.message ?? requiredUpdateMessageRu,
    downloadUrl: record.downloadUrl,
    releaseInfo: toReleaseInfo(record),
    isReleaseNotesOpen: false,
    isInitialCheckPending: false,
  };
}

interface CheckedVersion {
  info: AppVersionInfo;
  /** 0 when the shell doesn't tell it. */
  installed: number;
  /** The newest build whose notes have been closed. */
  seen: number;
}

export function checkedVersionState(
  state: PackageState,
  { info, installed, seen }: CheckedVersion,
): PackageState {
  const { versionCode, downloadUrl, minSupportedAppVersionCode } = info;
  // An unknown installed build (0) is never refused here. With 150 installed, a minimum of 151
  // makes the update required and a minimum of 150 does not.
  const required = installed > 0 && minSupportedAppVersionCode > installed;
  const releaseInfo = toReleaseInfo(info);
  const hasNotes = hasReleaseInfoContent(releaseInfo);
  // Notes open by themselves just for the build that is running: installed 150 and offered 150
  // with seen 149 opens them, with seen 150 it does not.
  const isNew = !required && versionCode === installed && seen < installed;
  // A recheck must not close notes that are being read, so they stay open while the version they
  // describe is the same.
  const stayOpen =
    !required && state.isReleaseNotesOpen && state.releaseInfo?.versionCode === releaseInfo.versionCode;
  return {
    available: installed > 0 && versionCode > installed && downloadUrl !== null,
    required,
    requiredMessage: required ? requiredUpdateMessageRu : null,
    downloadUrl,
    localVersionCode: installed,
    releaseInfo,
    isReleaseNotesOpen: hasNotes && (isNew || stayOpen),
    isInitialCheckPending: false,
  };
}
