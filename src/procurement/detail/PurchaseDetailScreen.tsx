// One purchase: what of it has come, what became of every line, and what can still be set right.
import { PackageX } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { DetailLoadingState } from '../../ui/loading';
import { PageFrame } from '../../ui/PageFrame';
import { useAskedForm } from '../../ui/use-asked-form';
import { useLiveQuery } from '../../ui/use-live-query';
import { useText } from '../../ui/use-text';
import { purchaseArchiveMinVersion } from '../../update/client-capabilities';
import { useClientCapability } from '../../update/use-client-capability';
import { purchaseEditName } from '../purchases/sheets/returned-forms';
import { useWayToPurchases } from '../ui/use-way-to-purchases';
import { loadPurchaseDetail } from './model/load-purchase-detail';
import type { PurchaseDetailView } from './model/purchase-detail';
import { translatePurchaseDetailText } from './model/purchase-detail-texts';
import type { PurchaseSheet } from './model/purchase-sheet';
import { PurchaseCleanupBand } from './PurchaseCleanupBand';
import { PurchaseDetailSheets } from './PurchaseDetailSheets';
import { PurchaseHero } from './PurchaseHero';
import { PurchaseLines } from './PurchaseLines';
import { PurchaseTimelineBand } from './PurchaseTimelineBand';
import { RefusedChangesBand } from './RefusedChangesBand';

export function PurchaseDetailScreen({ purchaseId }: { purchaseId: string }) {
  const t = useText(translatePurchaseDetailText);
  const toPurchases = useWayToPurchases();
  const archiveReadiness = useClientCapability(purchaseArchiveMinVersion);
  const view = useLiveQuery(() => loadPurchaseDetail(purchaseId), [purchaseId]);
  return (
    <PageFrame
      data={view}
      loading={
        <DetailLoadingState
          title={t('mobilePurchaseDetail.loading.title')}
          detail={t('mobilePurchaseDetail.loading.detail')}
        />
      }
      empty={
        view === null && (
          <EmptyState
            icon={<PackageX className="size-7" />}
            title={t('mobilePurchaseDetail.missing.title')}
            action={<Button onClick={toPurchases}>{t('mobilePurchaseDetail.back')}</Button>}
          >
            {t('mobilePurchaseDetail.missing.detail')}
          </EmptyState>
        )
      }
    >
      {(found) => found && <PurchaseDetail view={found} archiveReadiness={archiveReadiness} />}
    </PageFrame>
  );
}

interface PurchaseDetailProps {
  view: PurchaseDetailView;
  archiveReadiness: ReturnType<typeof useClientCapability>;
}

function PurchaseDetail({ view, archiveReadiness }: PurchaseDetailProps) {
  const [sheet, setSheet] = useState<PurchaseSheet | null>(null);
  const part = { view, onOpen: setSheet };
  useAskedForm((name) => {
    if (name !== purchaseEditName(view.bundle.purchase.id) || view.isEditBlocked) return false;
    setSheet({ name: 'edit' });
    return true;
  });
  return (
    <>
      <PurchaseHero {...part} />
      {view.isSyncBlocked && <RefusedChangesBand mutations={view.blockingMutations} />}
      <PurchaseLines {...part} />
      <PurchaseTimelineBand view={view} />
      <PurchaseCleanupBand {...part} archiveReadiness={archiveReadiness} />
      {sheet && <PurchaseDetailSheets {...part} sheet={sheet} onClose={() => setSheet(null)} />}
    </>
  );
}
