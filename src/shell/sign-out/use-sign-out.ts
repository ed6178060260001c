import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useSyncContext } from '../../session/SyncProvider';
import { requestLogoutEvent } from '../../session/shell-requests';
import { useStateUntil } from '../../ui/use-state-until';
import { type LogoutFailure, logoutFailureOf } from './logout-failure';

export interface SignOutState {
  isAsking: boolean;
  isSigningOut: boolean;
  failure: LogoutFailure | null;
  ask: () => void;
  stay: () => void;
  forgetFailure: () => void;
  signOut: () => Promise<void>;
}

export function useSignOut(path: string, locationKey: string): SignOutState {
  const { logout, authFailure } = useSyncContext();
  const [isAsking, setAsking] = useStateUntil(locationKey, false);
  const [failure, setFailure] = useStateUntil<LogoutFailure | null>(path, null);
  const [isSigningOut, setSigningOut] = useState(false);
  const isSigningOutNow = useRef(false);

  function ask() {
    setFailure(null);
    setAsking(true);
  }

  const onRequest = useEffectEvent(ask);
  useEffect(() => {
    const listener = () => onRequest();
    window.addEventListener(requestLogoutEvent, listener);
    return () => window.removeEventListener(requestLogoutEvent, listener);
  }, []);

  async function signOut() {
    if (isSigningOutNow.current) return;
    isSigningOutNow.current = true;
    setSigningOut(true);
    try {
      await logout();
      setFailure(null);
    } catch (error) {
      setFailure(logoutFailureOf(error));
    }
    setAsking(false);
    isSigningOutNow.current = false;
    setSigningOut(false);
  }

  return {
    isAsking,
    isSigningOut,
    // A session that is gone explains every failure to end it.
    failure: failure && authFailure === 'session-expired' ? { ...failure, kind: 'session-expired' } : failure,
    ask,
    stay: () => setAsking(false),
    forgetFailure: () => setFailure(null),
    signOut,
  };
}
