import { isRemoteSyncEnabled, requireApiBaseUrl } from '../platform/run-mode';
import { fetchAppVersion } from './app-version';

/**
 * Some operations write records that older builds can't read. They open only when every phone of the business
 * runs a build that knows them: the newest one does, and the server no longer serves any that doesn't.
 */
export interface VersionInfo {
  releasedAppVersionCode: number;
  minSupportedAppVersionCode: number;
}

export const supplierPaymentReversalMinVersion = 149;
export const purchaseArchiveMinVersion = 150;
export const customerCreditReturnMinVersion = 195;

export function isClientCapabilityReleased(
  versionInfo: VersionInfo | null | undefined,
  requiredVersionCode: number,
): boolean {
  if (!versionInfo || !Number.isSafeInteger(requiredVersionCode) || requiredVersionCode < 1) return false;
  return (
    versionInfo.releasedAppVersionCode >= requiredVersionCode &&
    versionInfo.minSupportedAppVersionCode >= requiredVersionCode
  );
}

const capabilityCheckTimeoutMs = 5_000;

/** `versionInfo` is missing when there is no server, and so no other phone that would have to understand. */
export type ClientCapabilityAnswer =
  | { status: 'ready'; versionInfo: VersionInfo | null }
  | { status: 'update-required'; versionInfo: VersionInfo }
  | { status: 'unavailable' };

/** Takes up to five seconds: ask before a change takes its turn, never within it. */
export async function askClientCapability(requiredVersionCode: number): Promise<ClientCapabilityAnswer> {
  if (!isRemoteSyncEnabled()) return { status: 'ready', versionInfo: null };
  const version = await fetchAppVersion(requireApiBaseUrl(), capabilityCheckTimeoutMs).catch(() => null);
  if (version === null) return { status: 'unavailable' };
  const versionInfo = {
    releasedAppVersionCode: version.versionCode,
    minSupportedAppVersionCode: version.minSupportedAppVersionCode,
  };
  const isReleased = isClientCapabilityReleased(versionInfo, requiredVersionCode);
  return { status: isReleased ? 'ready' : 'update-required', versionInfo };
}
