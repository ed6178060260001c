import { useEffect, useMemo, useRef, useState } from 'react';
import { isAndroidApp, isNativePluginAvailable } from '../../platform/native-shell';
import { type SyncContextValue, useSyncContext } from '../SyncProvider';
import { keepPushRegistration, type PushRegistration, type PushReport } from './push-registration';

export interface PushNotificationState extends PushReport {
  /** False wherever this device and user get no notices. */
  supported: boolean;
  enable: () => Promise<void>;
}

const notApplicable: PushReport = { status: 'not-applicable', errorMessage: null };

/** Notices tell an owner of his sellers' sales, on an Android phone. */
export function usePushRegistration(): PushNotificationState {
  const sync = useSyncContext();
  const [state, setState] = useState(notApplicable);
  const registration = useRef<PushRegistration | null>(null);
  const installationId = sync.syncState?.deviceId;
  const owner = ownerKey(sync);
  const supported = owner !== null && installationId !== undefined;

  useEffect(() => {
    if (!owner || !installationId) return;
    const current = keepPushRegistration(installationId, setState);
    registration.current = current;
    return () => {
      current.stop();
      registration.current = null;
      setState(notApplicable);
    };
  }, [owner, installationId]);

  return useMemo(
    () => ({ ...state, supported, enable: async () => registration.current?.enable() }),
    [state, supported],
  );
}

function ownerKey({ remoteEnabled, bootStatus, session }: SyncContextValue): string | null {
  const { role, businessId, membershipId } = session?.user ?? {};
  const isReady = remoteEnabled && bootStatus === 'ready' && role === 'owner';
  if (!isReady || !businessId || !membershipId) return null;
  return isAndroidApp() && isNativePluginAvailable('PushNotifications')
    ? `${businessId}:${membershipId}`
    : null;
}
