import type { UiLocale } from '../../domain/text/translate';
import type { ApkUpdatePhase } from '../package/package-attempts';
import { translateUpdateText, type UpdateTextKey } from '../update-texts';

/** What gets newer: the Android package or the page in the browser. */
export type UpdateTarget = 'apk' | 'web';

export interface UpdateProgress {
  updateTarget: UpdateTarget;
  updatePhase: ApkUpdatePhase;
  isUpdating: boolean;
  /** Whole percent, null while unknown. */
  progress: number | null;
}

export function updateActionLabel(locale: UiLocale, update: UpdateProgress, hasError: boolean): string {
  const { updateTarget, updatePhase, isUpdating, progress } = update;
  if (updateTarget === 'web') {
    if (isUpdating) return translateUpdateText(locale, 'update.action.webUpdating');
    return translateUpdateText(locale, hasError ? 'update.action.webRetry' : 'update.action.webStart');
  }
  switch (updatePhase) {
    case 'downloading':
      return progress === null
        ? translateUpdateText(locale, 'update.action.apkDownloading')
        : translateUpdateText(locale, 'update.action.apkDownloadingWithProgress', { progress });
    case 'awaiting-permission':
      return translateUpdateText(locale, 'update.action.apkPermission');
    case 'opening-installer':
      return translateUpdateText(locale, 'update.action.apkOpeningInstaller');
    default:
      return translateUpdateText(locale, hasError ? 'update.action.apkRetry' : 'update.action.apkStart');
  }
}

export function updateProgressCopy(
  locale: UiLocale,
  updateTarget: UpdateTarget,
  updatePhase: ApkUpdatePhase,
): { title: string; detail: string } {
  const topic = progressTopic(updateTarget, updatePhase);
  return {
    title: translateUpdateText(locale, `update.optional.${topic}Title`),
    detail: translateUpdateText(locale, `update.optional.${topic}Detail`),
  };
}

function progressTopic(updateTarget: UpdateTarget, updatePhase: ApkUpdatePhase) {
  if (updateTarget === 'web') return 'webProgress';
  if (updatePhase === 'awaiting-permission') return 'permission';
  return updatePhase === 'opening-installer' ? 'installer' : 'apkProgress';
}

export function downloadProgressText(locale: UiLocale, progress: number | null): string {
  return progress === null
    ? translateUpdateText(locale, 'update.downloadProgressIndeterminate')
    : translateUpdateText(locale, 'update.downloadProgressValue', { progress });
}

const failureTexts: Readonly<Record<string, UpdateTextKey>> = {
  DOWNLOAD_FAILED: 'update.error.download',
  DOWNLOAD_NOT_FOUND: 'update.error.download',
  DOWNLOAD_QUERY_FAILED: 'update.error.download',
  DOWNLOAD_START_FAILED: 'update.error.download',
  DOWNLOAD_DIRECTORY_UNAVAILABLE: 'update.error.downloadUnavailable',
  DOWNLOAD_MANAGER_UNAVAILABLE: 'update.error.downloadUnavailable',
  UPDATE_CANCELLED: 'update.error.interrupted',
  UPDATE_INTERRUPTED: 'update.error.interrupted',
  ATTEMPT_ID_UNAVAILABLE: 'update.error.preparation',
  INSTALLED_PACKAGE_NOT_FOUND: 'update.error.preparation',
  INVALID_ATTEMPT_ID: 'update.error.preparation',
  INVALID_DOWNLOAD_URL: 'update.error.preparation',
  INVALID_VERSION_CODE: 'update.error.preparation',
  UPDATE_IN_PROGRESS: 'update.error.preparation',
  VERSION_NOT_NEWER: 'update.error.preparation',
  INSTALL_PERMISSION_DENIED: 'update.error.permission',
  INSTALL_PERMISSION_SETTINGS_UNAVAILABLE: 'update.error.permissionSettings',
  INSTALLER_OPEN_FAILED: 'update.error.installer',
  INSTALLER_UNAVAILABLE: 'update.error.installer',
  NATIVE_UPDATE_TIMEOUT: 'update.error.timeout',
  APK_FILE_MISSING: 'update.error.package',
  APK_METADATA_UNREADABLE: 'update.error.package',
  APK_TOO_LARGE: 'update.error.package',
  INVALID_APK_FORMAT: 'update.error.package',
  PACKAGE_MISMATCH: 'update.error.package',
  SIGNATURE_CHECK_FAILED: 'update.error.package',
  SIGNATURE_MISMATCH: 'update.error.package',
  VERSION_MISMATCH: 'update.error.package',
};

export function nativeUpdateErrorMessage(
  locale: UiLocale,
  code: string | null,
  updateTarget: UpdateTarget,
): string {
  if (updateTarget === 'web') return translateUpdateText(locale, 'update.error.web');
  const isKnown = code !== null && Object.hasOwn(failureTexts, code);
  return translateUpdateText(locale, (isKnown && failureTexts[code]) || 'update.error.generic');
}
