import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startFakeNativeShell } from '../../platform/fake-native-shell';
import { signInOnDevice, testDeviceId } from '../../store/test-device';
import { answerRequests } from '../../sync/test-network';
import { pushNotificationOpenEvent } from './push-device';
import { keepPushRegistration, type PushRegistration, type PushReport } from './push-registration';

const push = {
  checkPermissions: vi.fn(),
  requestPermissions: vi.fn(),
  createChannel: vi.fn(),
  register: vi.fn(),
};
const shell = startFakeNativeShell({ App: { getInfo: () => ({ build: '154' }) }, PushNotifications: push });
const token = 'x'.repeat(40);

let registration: PushRegistration;
const report = vi.fn<(state: PushReport) => void>();
const told = (state: Partial<PushReport>) =>
  expect.poll(() => report.mock.lastCall?.[0]).toMatchObject(state);

beforeEach(async () => {
  vi.resetAllMocks();
  await signInOnDevice();
  push.checkPermissions.mockReturnValue({ receive: 'granted' });
  push.register.mockImplementation(() => shell.emit('PushNotifications', 'registration', { value: token }));
});

afterEach(() => {
  registration.stop();
  vi.restoreAllMocks();
});

test('nobody is asked for the permission before he wants notices', async () => {
  push.checkPermissions.mockReturnValue({ receive: 'prompt' });
  registration = keepPushRegistration(testDeviceId, report);
  await told({ status: 'prompt' });
  expect(push.requestPermissions).not.toHaveBeenCalled();

  push.requestPermissions.mockReturnValue({ receive: 'denied' });
  await registration.enable();
  await told({ status: 'denied' });

  const sent = answerRequests(() => Response.json({ ok: true, serverConfigured: true }));
  push.requestPermissions.mockReturnValue({ receive: 'granted' });
  await registration.enable();
  await told({ status: 'enabled' });
  expect(sent).toMatchObject([{ body: { installationId: testDeviceId, token, appVersionCode: 154 } }]);
});

test('a phone that started without a network is registered when it is back', async () => {
  answerRequests(() => Promise.reject(new TypeError('Failed to fetch')));
  registration = keepPushRegistration(testDeviceId, report);
  await told({ status: 'error' });
  answerRequests(() => Response.json({ ok: true, serverConfigured: false }));
  window.dispatchEvent(new Event('online'));
  await told({ status: 'server-unconfigured' });
});

test('what arrives after the owner has left is not told, and no listener stays', async () => {
  registration = keepPushRegistration(testDeviceId, report);
  registration.stop();
  await expect.poll(() => shell.listenerCount('PushNotifications', 'registration')).toBe(0);
  expect(report.mock.calls).toEqual([[{ status: 'checking', errorMessage: null }]]);
});

test('a tapped notice opens the day, and nothing else', async () => {
  const opened = vi.fn();
  window.addEventListener(pushNotificationOpenEvent, opened);
  registration = keepPushRegistration(testDeviceId, report);
  await expect
    .poll(() => shell.listenerCount('PushNotifications', 'pushNotificationActionPerformed'))
    .toBe(1);
  const tap = (data: object) =>
    shell.emit('PushNotifications', 'pushNotificationActionPerformed', { notification: { data } });
  tap({ route: 'https://example.com' });
  tap({ route: '/' });
  expect(opened).toHaveBeenCalledTimes(1);
  window.removeEventListener(pushNotificationOpenEvent, opened);
});
