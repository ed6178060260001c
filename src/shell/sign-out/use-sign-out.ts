import { useEffect, useEffectEvent } from 'react';
import { useNavigate } from 'react-router';
import { useSyncContext } from '../../session/SyncProvider';
import { requestLogoutEvent } from '../../session/shell-requests';
import { useSingleRun } from '../../ui/use-single-run';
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
  const navigate = useNavigate();
  const [isAsking, setAsking] = useStateUntil(locationKey, false);
  const [failure, setFailure] = useStateUntil<LogoutFailure | null>(path, null);
  const signingOut = useSingleRun();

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
    try {
      await logout();
      setFailure(null);
      // Whoever signs in next begins his own day, not where this one has ended.
      navigate('/', { replace: true });
    } catch (error) {
      setFailure(logoutFailureOf(error));
    }
    setAsking(false);
  }

  return {
    isAsking,
    isSigningOut: signingOut.isRunning,
    // A session that is gone explains every failure to end it.
    failure: failure && authFailure === 'session-expired' ? { ...failure, kind: 'session-expired' } : failure,
    ask,
    stay: () => setAsking(false),
    forgetFailure: () => setFailure(null),
    signOut: () => signingOut.run(signOut),
  };
}
