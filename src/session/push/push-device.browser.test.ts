import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startFakeNativeShell } from '../../platform/fake-native-shell';
import { signInOnDevice, testDeviceId } from '../../store/test-device';
import { answerRequests } from '../../sync/test-network';
import { storeUiLocale } from '../../ui/locale-choice';
import { createSellerSalesChannel, registerPushDevice } from './push-device';

const createChannel = vi.fn();
startFakeNativeShell({ App: { getInfo: () => ({ build: '154' }) }, PushNotifications: { createChannel } });

const registration = {
  installationId: testDeviceId,
  platform: 'android',
  token: 'x'.repeat(40),
  appVersionCode: 154,
} as const;

beforeEach(async () => {
  await signInOnDevice();
});
afterEach(() => {
  vi.restoreAllMocks();
  localStorage.clear();
});

test('the server learns the device and says whether it can send notices', async () => {
  const sent = answerRequests(() => Response.json({ ok: true, serverConfigured: false }));
  expect(await registerPushDevice(registration)).toEqual({ ok: true, serverConfigured: false });
  expect(sent).toMatchObject([{ method: 'POST', path: '/api/push/devices/register', body: registration }]);
});

test('a refusal speaks in the words of the server or in our own, and an unknown answer is no success', async () => {
  answerRequests(() => Response.json({ message: 'Устройство заблокировано.' }, { status: 403 }));
  await expect(registerPushDevice(registration)).rejects.toThrow('Устройство заблокировано.');
  answerRequests(() => new Response('<html>', { status: 500 }));
  await expect(registerPushDevice(registration)).rejects.toThrow(
    'Не удалось подключить устройство к уведомлениям.',
  );
  answerRequests(() => Response.json({ ok: false }));
  await expect(registerPushDevice(registration)).rejects.toThrow();
});

test('the channel is named in the language stored on the phone', async () => {
  storeUiLocale('uz-Latn');
  await createSellerSalesChannel();
  expect(createChannel).toHaveBeenCalledWith(
    expect.objectContaining({
      id: 'seller-sales',
      name: 'Sotuvchilar savdosi',
      importance: 4,
      visibility: 0,
    }),
  );
});
