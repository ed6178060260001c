import { parseBuildNumber } from '../../platform/build-number';
import { type KeyValueStore, persistentStore } from '../../platform/key-value-store';

export const liveUpdateSequenceKeyPrefix = 'quillet:live-update:highest-sequence:';

/** The newest bundle that this phone has seen for a native build; it never goes back to an older one. */
export function readHighestLiveUpdateSequence(
  nativeVersionCode: number,
  store: KeyValueStore = persistentStore,
): number {
  return parseBuildNumber(store.read(liveUpdateSequenceKeyPrefix + nativeVersionCode));
}

export function recordHighestLiveUpdateSequence(
  nativeVersionCode: number,
  sequence: number,
  store: KeyValueStore = persistentStore,
): void {
  if (!Number.isSafeInteger(sequence)) return;
  if (sequence <= readHighestLiveUpdateSequence(nativeVersionCode, store)) return;
  store.write(liveUpdateSequenceKeyPrefix + nativeVersionCode, String(sequence));
}
