import { Navigate, useLocation } from 'react-router';
import { useSyncContext } from '../session/SyncProvider';
import { onboardingIdentity } from './onboarding/onboarding-identity';

export function InventoryPage() {
  const { search } = useLocation();
  return <Navigate to={`/products${search}`} replace />;
}

export function OnboardingPage() {
  const { session, remoteEnabled } = useSyncContext();
  const identity = onboardingIdentity(session, remoteEnabled);
  return <Navigate to={identity === null || identity.role === 'owner' ? '/' : '/sales/new'} replace />;
}
