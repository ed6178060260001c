// The session around a view under test: an owner at work, with a server.
import type { ReactNode } from 'react';
import { testSession } from '../store/test-device';
import { type SyncContextValue, syncContext } from './SyncProvider';

const notExpected = () => Promise.reject(new Error('This test does not expect that.'));

const ownerAtWork: SyncContextValue = {
  remoteEnabled: true,
  bootStatus: 'ready',
  bootProgress: null,
  isAuthenticating: false,
  authFailure: null,
  errorMessage: null,
  session: testSession(),
  syncState: null,
  currentStoreContext: null,
  login: notExpected,
  startDemo: notExpected,
  changePassword: notExpected,
  logout: notExpected,
  sync: notExpected,
  selectCurrentStore: notExpected,
};

interface SessionInTestProps {
  session?: Partial<SyncContextValue>;
  children: ReactNode;
}

export function SessionInTest({ session, children }: SessionInTestProps) {
  return <syncContext.Provider value={{ ...ownerAtWork, ...session }}>{children}</syncContext.Provider>;
}
