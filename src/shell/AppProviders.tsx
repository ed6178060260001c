import { PushNotificationsProvider } from '../session/push/PushNotificationsProvider';
import { SyncProvider } from '../session/SyncProvider';
import type { StartData } from '../session/start-data';
import { ToastProvider } from '../ui/toasts';
import { PwaUpdateProvider } from '../update/PwaUpdateProvider';
import { ApkUpdateProvider } from '../update/package/ApkUpdateProvider';
import { AppRoot } from './AppRoot';

/** The order is fixed: the session hands required updates up, and push notices read the session. */
export function AppProviders({ start }: { start?: StartData | undefined }) {
  return (
    <ToastProvider>
      <PwaUpdateProvider>
        <ApkUpdateProvider>
          <SyncProvider start={start}>
            <PushNotificationsProvider>
              <AppRoot settingsAtStart={start?.settings} />
            </PushNotificationsProvider>
          </SyncProvider>
        </ApkUpdateProvider>
      </PwaUpdateProvider>
    </ToastProvider>
  );
}
