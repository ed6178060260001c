import { StockSyncTrustBadge } from '../../../inventory/StockSyncTrustBadge';
import { Alert } from '../../../ui/Alert';
import { Band } from '../../../ui/Band';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';
import type { ProductDetail } from '../model/product-detail';

/** What one has to know before one trusts the figures below. */
export function StockNotices({ detail }: { detail: ProductDetail }) {
  const t = useText(translateProductDetailText);
  const { stockSyncTrust, isArchived } = detail.summary;
  if (stockSyncTrust === null && !isArchived) return null;
  return (
    <Band className="grid gap-2 px-4 py-3">
      {stockSyncTrust !== null && (
        <div>
          <StockSyncTrustBadge trust={stockSyncTrust} />
          <p className="mt-1 text-small text-ink-muted">{t('mobileProductDetail.inventory.syncTruth')}</p>
        </div>
      )}
      {isArchived && <Alert tone="info">{t('mobileProductDetail.inventory.archived')}</Alert>}
    </Band>
  );
}
