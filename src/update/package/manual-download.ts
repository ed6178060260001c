import { buildSettings } from '../../platform/build-settings';
import { normalizeAbsoluteUrl } from '../../platform/http-urls';

const manualApkPathPattern = /^\/releases\/sha256\/[0-9a-f]{64}\.apk$/;

/** Only the business's own packages may be offered for a download by hand, whatever the server names. */
export function manualApkDownloadUrl(downloadUrl: string | null): string | null {
  const address = normalizeAbsoluteUrl(downloadUrl);
  const packages = normalizeAbsoluteUrl(buildSettings.packageOrigin);
  if (!address || !packages) return null;
  const { origin, pathname } = new URL(address);
  return origin === new URL(packages).origin && manualApkPathPattern.test(pathname) ? address : null;
}
