import { persistentStore } from '../../platform/key-value-store';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import {
  askClientCapability,
  type ClientCapabilityAnswer,
  customerCreditReturnMinVersion,
} from '../../update/client-capabilities';

const customerCreditReturnCapabilityKey = 'quillet.capability.customer-credit-return';

export function isCustomerCreditReturnKnownReady(): boolean {
  return !isRemoteSyncEnabled() || persistentStore.read(customerCreditReturnCapabilityKey) === 'ready';
}

/**
 * Whether every phone of the business can read credit that was paid out or left by a return. Once it was so,
 * it stays so, and the phone no longer asks.
 */
export async function askCustomerCreditReturn(): Promise<ClientCapabilityAnswer['status']> {
  if (isCustomerCreditReturnKnownReady()) return 'ready';
  const { status } = await askClientCapability(customerCreditReturnMinVersion);
  if (status === 'ready') persistentStore.write(customerCreditReturnCapabilityKey, 'ready');
  return status;
}

export async function checkCustomerCreditReturnReady(): Promise<boolean> {
  return (await askCustomerCreditReturn()) === 'ready';
}
