import { vi } from 'vitest';
import { setPhoneDemoEnabled } from '../platform/run-mode';
import { posDatabase } from '../store/database';
import {
  clearDevice,
  signInOnDevice,
  testBusinessId,
  testId,
  testNow,
  testSession,
  testStoreId,
} from '../store/test-device';
import { answerRequests } from './test-network';

/** Without a server, or signed in to one that can't be reached. */
export type DeviceMode = 'demo' | 'owner' | 'seller';

/** An empty device at `testNow`. A rule of the books is tested in the demo and with a server. */
export async function openDevice(mode: DeviceMode): Promise<void> {
  vi.useFakeTimers({ toFake: ['Date'], now: testNow });
  setPhoneDemoEnabled(mode === 'demo');
  if (mode === 'demo') return clearDevice();
  answerRequests(() => Promise.reject(new TypeError('Failed to fetch')));
  await signInOnDevice(testSession({ role: mode }));
  await posDatabase.businessMembershipStoreAssignments.put({
    id: testId(41),
    businessId: testBusinessId,
    membershipId: testId(5),
    storeId: testStoreId,
    isActive: true,
    assignedByUserId: null,
    createdAt: 1,
    updatedAt: 1,
  });
}

export function closeDevice(): void {
  vi.useRealTimers();
  vi.restoreAllMocks();
  setPhoneDemoEnabled(false);
}
