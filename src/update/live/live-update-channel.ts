/*
 * Builds and reads the addresses and ids by which live-update bundles are named, so that an id
 * made from version, sequence and digest can be taken apart again into the first two. The builders
 * throw on malformed input, while the readers answer null or 0, since an id handed to them may be
 * absent or of another form.
 */
import { buildSettings } from '../../platform/build-settings';
import { parseUrlText } from '../../platform/http-urls';

/** Older native builds run only the bundle that they were built with. */
export const liveUpdateMinNativeVersionCode = 140;
export const liveUpdateChannel = 'production';

export const sha256HexPattern = /^[0-9a-f]{64}$/;
export const liveUpdateBundleIdPattern = /^android-([0-9]+)-([0-9]+)-[0-9a-f]{16}$/;

/** The one origin of manifests and bundles; null when the build names none. */
export function liveUpdateBaseUrl(): string | null {
  const url = parseUrlText(buildSettings.liveUpdateOrigin);
  // The href of a bare origin is that origin plus a slash, so a path or query in the setting makes
  // the two differ and gives null. Callers can then append paths that begin with a slash.
  return url?.protocol === 'https:' && url.href === `${url.origin}/` ? url.origin : null;
}

export function isPositiveSafeInteger(value: unknown): value is number {
  return typeof value === 'number' && Number.isSafeInteger(value) && value > 0;
}

export function liveUpdateManifestPath(nativeVersionCode: number): string {
  if (!isPositiveSafeInteger(nativeVersionCode)) {
    throw new Error('Live-update nativeVersionCode must be a positive safe integer.');
  }
  return `/channels/${liveUpdateChannel}/${nativeVersionCode}.json`;
}

export function liveUpdateBundlePath(sha256: string): string {
  if (!sha256HexPattern.test(sha256)) {
    throw new Error('Live-update SHA-256 must be 64 lowercase hexadecimal characters.');
  }
  return `/releases/sha256/${sha256}.zip`;
}

export function liveUpdateBundleId(nativeVersionCode: number, sequence: number, sha256: string): string {
  if (!isPositiveSafeInteger(nativeVersionCode) || !isPositiveSafeInteger(sequence)) {
    throw new Error('Live-update bundle IDs require positive native version and sequence values.');
  }
  if (!sha256HexPattern.test(sha256)) {
    throw new Error('Live-update bundle IDs require a lowercase SHA-256 digest.');
  }
  return `android-${nativeVersionCode}-${sequence}-${sha256.slice(0, 16)}`;
}

export function parseLiveUpdateBundleId(
  bundleId: string,
): { nativeVersionCode: number; sequence: number } | null {
  const match = liveUpdateBundleIdPattern.exec(bundleId);
  // Without a match this is Number(undefined), which is NaN, and the check below turns it into
  // null. Digits beyond the safe integer range end there too.
  const nativeVersionCode = Number(match?.[1]);
  const sequence = Number(match?.[2]);
  if (!isPositiveSafeInteger(nativeVersionCode) || !isPositiveSafeInteger(sequence)) return null;
  return { nativeVersionCode, sequence };
}

/** 0 for no bundle, and for one that belongs to another native build. */
export function liveUpdateBundleSequence(
  bundleId: string | null | undefined,
  nativeVersionCode: number,
): number {
  // For build 154 an id that starts with android-154-7 gives 7, one that starts with android-153-9
  // gives 0. Real sequences start at 1, so 0 loses against each of them.
  const parts = bundleId ? parseLiveUpdateBundleId(bundleId) : null;
  return parts?.nativeVersionCode === nativeVersionCode ? parts.sequence : 0;
}
