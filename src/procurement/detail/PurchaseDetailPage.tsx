import { Navigate, useParams } from 'react-router';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { PurchaseDetailScreen } from './PurchaseDetailScreen';

export function PurchaseDetailPage() {
  const { isOwner, defaultRoute } = useCurrentCapabilities();
  const { purchaseId = '' } = useParams();
  if (!isOwner) return <Navigate to={defaultRoute} replace />;
  return <PurchaseDetailScreen key={purchaseId} purchaseId={purchaseId} />;
}
