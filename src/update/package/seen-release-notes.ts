/*
 * Remembers across runs which build's release notes were closed, as a decimal string under one
 * key.
 */
import { parseBuildNumber } from '../../platform/build-number';
import { persistentStore } from '../../platform/key-value-store';

/** The highest build whose release notes the user has closed. */
const releaseNotesSeenStorageKey = 'quillet-release-notes-last-seen-version';

export function readSeenReleaseNotesVersion(): number {
  return parseBuildNumber(persistentStore.read(releaseNotesSeenStorageKey));
}

export function storeSeenReleaseNotesVersion(versionCode: number): void {
  // Zero stands for an unknown build and is not written. A lower version would overwrite a higher
  // one.
  if (versionCode >= 1) persistentStore.write(releaseNotesSeenStorageKey, String(versionCode));
}
