import { Navigate } from 'react-router';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { PurchasesScreen } from './PurchasesScreen';

export function PurchasesPage() {
  const { isOwner, defaultRoute } = useCurrentCapabilities();
  if (!isOwner) return <Navigate to={defaultRoute} replace />;
  return <PurchasesScreen />;
}
