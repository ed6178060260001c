import { persistentStore } from '../../platform/key-value-store';
import { isRemoteSyncEnabled, resolveApiBaseUrl } from '../../platform/run-mode';
import { fetchAppVersion } from '../../update/app-version';
import { customerCreditReturnMinVersion, isClientCapabilityReleased } from '../../update/client-capabilities';

const customerCreditReturnCapabilityKey = 'quillet.capability.customer-credit-return';
const capabilityCheckTimeoutMs = 5_000;

export function isCustomerCreditReturnKnownReady(): boolean {
  return !isRemoteSyncEnabled() || persistentStore.read(customerCreditReturnCapabilityKey) === 'ready';
}

/**
 * Whether every phone of the business can read credit that was paid out or left by a return. Once it was so,
 * it stays so, and the phone no longer asks.
 */
export async function checkCustomerCreditReturnReady(): Promise<boolean> {
  if (isCustomerCreditReturnKnownReady()) return true;
  const apiBaseUrl = resolveApiBaseUrl();
  if (apiBaseUrl === null) return false;
  const version = await fetchAppVersion(apiBaseUrl, capabilityCheckTimeoutMs).catch(() => null);
  const isReady =
    version !== null &&
    isClientCapabilityReleased(
      {
        releasedAppVersionCode: version.versionCode,
        minSupportedAppVersionCode: version.minSupportedAppVersionCode,
      },
      customerCreditReturnMinVersion,
    );
  if (isReady) persistentStore.write(customerCreditReturnCapabilityKey, 'ready');
  return isReady;
}
