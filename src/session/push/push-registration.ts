import type { PluginListenerHandle } from '@capacitor/core';
import { readAppBuildNumber } from '../../platform/build-number';
import { readPlainErrorMessage } from '../../platform/http';
import { loadPushPlugin } from '../../platform/native-shell';
import {
  createSellerSalesChannel,
  isPushPermissionGranted,
  pushNotificationOpenEvent,
  registerPushDevice,
} from './push-device';

export type PushNotificationStatus =
  | 'not-applicable'
  | 'checking'
  | 'prompt'
  | 'denied'
  | 'registering'
  | 'enabled'
  | 'server-unconfigured'
  | 'error';

export interface PushReport {
  status: PushNotificationStatus;
  errorMessage: string | null;
}

export interface PushRegistration {
  /** Asks for the permission, which nothing else does, and registers the phone. */
  enable: () => Promise<void>;
  stop: () => void;
}

/** Has the phone registered at every start once notices are allowed, and says how far that is. */
export function keepPushRegistration(
  installationId: string,
  report: (state: PushReport) => void,
): PushRegistration {
  const listeners: PluginListenerHandle[] = [];
  let isStopped = false;
  let status: PushNotificationStatus = 'checking';

  function tell(next: PushNotificationStatus, errorMessage: string | null = null): void {
    if (isStopped) return;
    status = next;
    report({ status, errorMessage });
  }

  const tellFailure = (error: unknown) => tell('error', readPlainErrorMessage(error));

  async function sendToken(token: string): Promise<void> {
    try {
      const appVersionCode = await readAppBuildNumber();
      const registration = { installationId, platform: 'android', token, appVersionCode } as const;
      const { serverConfigured } = await registerPushDevice(registration);
      tell(serverConfigured ? 'enabled' : 'server-unconfigured');
    } catch (error) {
      tellFailure(error);
    }
  }

  async function listen(): Promise<void> {
    const { PushNotifications } = await loadPushPlugin();
    const listenTo = [
      () => PushNotifications.addListener('registration', ({ value }) => void sendToken(value)),
      () => PushNotifications.addListener('registrationError', tellFailure),
      () =>
        PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
          openNotice(notification.data),
        ),
    ];
    for (const add of listenTo) {
      const listener = await add();
      if (isStopped) return await listener.remove();
      listeners.push(listener);
    }
  }

  /** Whoever has not decided yet is asked only when he wants notices. */
  async function register(mayAsk: boolean): Promise<void> {
    const { PushNotifications } = await loadPushPlugin();
    let permission = await PushNotifications.checkPermissions();
    if (mayAsk && !isStopped && !isPushPermissionGranted(permission)) {
      permission = await PushNotifications.requestPermissions();
    }
    if (isStopped) return;
    if (!isPushPermissionGranted(permission)) {
      return tell(mayAsk || permission.receive === 'denied' ? 'denied' : 'prompt');
    }
    await createSellerSalesChannel();
    tell('registering');
    await PushNotifications.register();
  }

  const registerAgain = () => {
    if (status === 'error') register(false).catch(tellFailure);
  };

  tell('checking');
  listen()
    .then(() => (isStopped ? undefined : register(false)))
    .catch(tellFailure);
  window.addEventListener('online', registerAgain);

  return {
    enable: async () => {
      tell('checking');
      await register(true).catch(tellFailure);
    },
    stop: () => {
      isStopped = true;
      window.removeEventListener('online', registerAgain);
      for (const listener of listeners) void listener.remove();
    },
  };
}

/** The only screen that a notice leads to is the day's. */
function openNotice(data: { route?: unknown } | undefined): void {
  if (data?.route !== '/') return;
  window.dispatchEvent(new CustomEvent(pushNotificationOpenEvent, { detail: { route: '/' } }));
}
