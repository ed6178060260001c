import { createContext, type ReactNode, useContext } from 'react';

export type PushNotificationStatus =
  | 'not-applicable'
  | 'checking'
  | 'prompt'
  | 'denied'
  | 'registering'
  | 'enabled'
  | 'server-unconfigured'
  | 'error';

export interface PushNotificationState {
  /** False wherever this device and user get no notices. */
  supported: boolean;
  status: PushNotificationStatus;
  errorMessage: string | null;
  /** Asks for the permission and registers the device. */
  enable: () => Promise<void>;
}

const unsupported: PushNotificationState = {
  supported: false,
  status: 'not-applicable',
  errorMessage: null,
  enable: async () => undefined,
};

export const pushNotificationContext = createContext<PushNotificationState>(unsupported);

export function usePushNotifications(): PushNotificationState {
  return useContext(pushNotificationContext);
}

/** Devices are not registered yet, so notices count as unsupported everywhere. */
export function PushNotificationsProvider({ children }: { children: ReactNode }) {
  return <pushNotificationContext.Provider value={unsupported}>{children}</pushNotificationContext.Provider>;
}
