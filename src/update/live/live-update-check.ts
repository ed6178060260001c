/*
 * Compares the manifest offered by the server with the bundles on the phone, and downloads and
 * stages its bundle if it is newer than what was seen for this native build. The highest sequence,
 * kept in the store, and the failed downloads, counted in memory, decide what is passed over. A
 * failing request or plugin call rejects, so the caller has to handle errors.
 */
import type { LiveUpdatePlugin } from '@capawesome/capacitor-live-update';
import type { RequestFunction } from '../../platform/http';
import { type KeyValueStore, persistentStore } from '../../platform/key-value-store';
import { loadLiveUpdatePlugin } from '../../platform/native-shell';
import { liveUpdateBundleSequence, liveUpdateMinNativeVersionCode } from './live-update-channel';
import { fetchLiveUpdateManifest, type LiveUpdateManifest } from './live-update-manifest';
import { readHighestLiveUpdateSequence, recordHighestLiveUpdateSequence } from './live-update-sequence';

export type LiveUpdateOutcome = 'unsupported-native-version' | 'no-update' | 'blocked' | 'current' | 'staged';

export type LiveUpdater = Pick<
  LiveUpdatePlugin,
  | 'getCurrentBundle'
  | 'getNextBundle'
  | 'getDownloadedBundles'
  | 'getBlockedBundles'
  | 'downloadBundle'
  | 'setNextBundle'
>;

/** Stages the server's newest bundle of this native build for the next start of the app. */
export async function checkLiveUpdate(
  nativeVersionCode: number,
  givenUpdater?: LiveUpdater,
  store: KeyValueStore = persistentStore,
  request?: RequestFunction,
): Promise<LiveUpdateOutcome> {
  if (nativeVersionCode < liveUpdateMinNativeVersionCode) return 'unsupported-native-version';
  const manifest = await fetchLiveUpdateManifest(nativeVersionCode, request);
  if (!manifest) return 'no-update';

  const updater = givenUpdater ?? (await loadLiveUpdatePlugin()).LiveUpdate;
  const [current, next, downloaded, blocked] = await Promise.all([
    updater.getCurrentBundle(),
    updater.getNextBundle(),
    updater.getDownloadedBundles(),
    updater.getBlockedBundles(),
  ]);
  const record = (sequence: number) => recordHighestLiveUpdateSequence(nativeVersionCode, sequence, store);
  // A phone that refuses to remember still knows what it runs.
  const highestSequence = Math.max(
    readHighestLiveUpdateSequence(nativeVersionCode, store),
    liveUpdateBundleSequence(current.bundleId, nativeVersionCode),
    liveUpdateBundleSequence(next.bundleId, nativeVersionCode),
  );
  record(highestSequence);

  const { bundleId, sequence } = manifest;
  if (blocked.bundleIds.includes(bundleId)) {
    // A blocked bundle counts as seen: once 7 is recorded here, a manifest with 6 ends as
    // no-update.
    record(sequence);
    return 'blocked';
  }
  // This has to come before the comparison of sequences. The running and the staged bundle are
  // part of highestSequence, so they would otherwise end as no-update.
  if (bundleId === current.bundleId || bundleId === next.bundleId) {
    record(sequence);
    return 'current';
  }
  if (sequence <= highestSequence) return 'no-update';

  if (!downloaded.bundleIds.includes(bundleId)) {
    // This return comes before the next download, so with checks that run one after another the
    // count stops at exactly 3.
    if (failedDownloads.get(bundleId) === maxFailedDownloads) return 'no-update';
    await downloadBundle(updater, manifest);
  }
  await updater.setNextBundle({ bundleId });
  // Recorded only after staging went through; a bundle whose download failed still counts as newer
  // at the next check.
  record(sequence);
  return 'staged';
}

/** A bundle that can't be stored would be loaded again at every check, and cost its whole size each time. */
const maxFailedDownloads = 3;
/**
 * Lives only in memory, so a restart of the app gives each bundle three new tries.
 */
const failedDownloads = new Map<string, number>();

/** The shell checks digest and signature before it keeps the archive. */
async function downloadBundle(updater: LiveUpdater, manifest: LiveUpdateManifest): Promise<void> {
  const { bundleId, sha256: checksum, signature, downloadUrl: url } = manifest;
  try {
    await updater.downloadBundle({ artifactType: 'zip', bundleId, checksum, signature, url });
  } catch (error) {
    failedDownloads.set(bundleId, (failedDownloads.get(bundleId) ?? 0) + 1);
    throw error;
  }
}
