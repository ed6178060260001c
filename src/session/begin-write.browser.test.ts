import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { buildSettings } from '../platform/build-settings';
import { clearDevice, signInOnDevice, testBusinessId, testSession, testStoreId } from '../store/test-device';
import { beginWrite } from './begin-write';

beforeEach(clearDevice);
afterEach(() => vi.restoreAllMocks());

const connectToServer = () =>
  vi.spyOn(buildSettings, 'apiBaseUrl', 'get').mockReturnValue('https://server.test');

test('without a server the owner writes straight into the tables', async () => {
  expect(await beginWrite('canDeleteExpenses')).toEqual({
    session: null,
    user: null,
    role: 'owner',
    businessId: null,
    storeId: null,
    storeContext: null,
  });
});

test('with one, the member writes for his business and the store at work', async () => {
  connectToServer();
  const session = await signInOnDevice();
  expect(await beginWrite('canDeleteExpenses')).toMatchObject({
    session,
    user: session.user,
    role: 'owner',
    businessId: testBusinessId,
    storeId: testStoreId,
  });
});

test('nobody writes without signing in, and a seller only what he may', async () => {
  connectToServer();
  await expect(beginWrite('everyone')).rejects.toThrow('Сначала войдите в систему.');
  await signInOnDevice(testSession({ role: 'seller' }));
  await expect(beginWrite('canDeleteExpenses')).rejects.toThrow('Только владелец может удалять расходы.');
  await expect(beginWrite('everyone')).resolves.toMatchObject({ role: 'seller' });
});
