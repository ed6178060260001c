import { Navigate, useParams } from 'react-router';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { SupplierAccountScreen } from './SupplierAccountScreen';

export function SupplierDetailPage() {
  const { isOwner, defaultRoute } = useCurrentCapabilities();
  const { supplierId = '' } = useParams();
  if (!isOwner) return <Navigate to={defaultRoute} replace />;
  return <SupplierAccountScreen key={supplierId} supplierId={supplierId} />;
}
