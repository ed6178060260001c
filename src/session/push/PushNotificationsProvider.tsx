import { createContext, type ReactNode, useContext } from 'react';
import { type PushNotificationState, usePushRegistration } from './use-push-registration';

export const pushNotificationContext = createContext<PushNotificationState>({
  supported: false,
  status: 'not-applicable',
  errorMessage: null,
  enable: async () => undefined,
});

export function usePushNotifications(): PushNotificationState {
  return useContext(pushNotificationContext);
}

export function PushNotificationsProvider({ children }: { children: ReactNode }) {
  return (
    <pushNotificationContext.Provider value={usePushRegistration()}>
      {children}
    </pushNotificationContext.Provider>
  );
}
