import { afterEach, expect, test, vi } from 'vitest';
import { clearDevice, signInOnDevice, testSession } from '../store/test-device';
import { answerRequests } from '../sync/test-network';
import { loadCurrentCapabilities, requireCapability } from './write-guard';

afterEach(async () => {
  vi.restoreAllMocks();
  await clearDevice();
});

test('a seller is refused what only the owner may do, an unknown person everything of the owner', async () => {
  answerRequests(() => new Response(null, { status: 500 }));
  await signInOnDevice(testSession({ role: 'seller' }));
  await expect(requireCapability('canVoidSales')).resolves.toBeUndefined();
  await expect(requireCapability('canVoidPayments')).rejects.toThrow(
    'Только владелец может аннулировать погашение долга.',
  );

  await clearDevice();
  expect((await loadCurrentCapabilities()).isSeller).toBe(true);
});

test('without a server whoever holds the phone is the owner', async () => {
  await expect(requireCapability('canDeleteExpenses')).resolves.toBeUndefined();
});
