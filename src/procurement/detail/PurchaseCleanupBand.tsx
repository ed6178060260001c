// For a purchase that should not be there: deleted while nothing has come of it, later only put away.
import { formatNumber } from '../../domain/format/numbers';
import { Alert } from '../../ui/Alert';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { Fold } from '../../ui/Fold';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import { purchaseArchiveMinVersion } from '../../update/client-capabilities';
import type { ClientCapability } from '../../update/use-client-capability';
import type { PurchaseDetailView } from './model/purchase-detail';
import { translatePurchaseDetailText } from './model/purchase-detail-texts';
import type { PurchasePartProps } from './model/purchase-sheet';

interface PurchaseCleanupBandProps extends PurchasePartProps {
  archiveReadiness: ClientCapability;
}

export function PurchaseCleanupBand({ view, archiveReadiness, onOpen }: PurchaseCleanupBandProps) {
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  const { deleteRefusal } = view;
  return (
    <Band>
      <Fold
        title={t('mobilePurchaseDetail.cleanup.title')}
        summary={t(`mobilePurchaseDetail.cleanup.${cleanupSummary(view)}`)}
        defaultOpen={view.isSyncBlocked || view.hasAccountingHistory}
      >
        <div className="grid gap-3 px-4 pt-1 pb-4">
          <p className="text-small text-ink-muted">
            {t(
              deleteRefusal === null
                ? 'mobilePurchaseDetail.cleanup.deleteDetail'
                : `mobilePurchaseDetail.delete.${deleteRefusal}`,
            )}
          </p>
          {deleteRefusal === null && (
            <Button
              look="secondary"
              isDanger
              onClick={() => onOpen({ name: 'confirm', target: { kind: 'purchase' } })}
            >
              {t('mobilePurchaseDetail.cleanup.delete')}
            </Button>
          )}
          {view.archiveOffered && (
            <Button
              look="secondary"
              isDanger
              disabled={archiveReadiness !== 'ready'}
              onClick={() => onOpen({ name: 'archive' })}
            >
              {t('mobilePurchaseDetail.cleanup.archiveButton')}
            </Button>
          )}
          {view.archiveOffered && archiveReadiness !== 'ready' && (
            <Alert tone="info">
              {archiveReadiness === 'update-required'
                ? t('mobilePurchaseDetail.archive.updateRequired', {
                    version: formatNumber(purchaseArchiveMinVersion, locale),
                  })
                : t(`mobilePurchaseDetail.archive.${archiveReadiness}`)}
            </Alert>
          )}
          {!view.isArchived && view.isTravelling && (
            <Alert tone="warning">{t('mobilePurchaseDetail.cleanup.cargoFirst')}</Alert>
          )}
        </div>
      </Fold>
    </Band>
  );
}

function cleanupSummary({ isSyncBlocked, deleteRefusal, isArchived }: PurchaseDetailView) {
  if (isSyncBlocked) return 'syncFirst';
  if (deleteRefusal === null) return 'deleteNoHistory';
  return isArchived ? 'archived' : 'archive';
}
