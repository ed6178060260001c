// What can be done with goods that are on their way.
import { Link } from 'react-router';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import { textButtonStyle } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import type { TransitLineRow } from './overview/procurement-overview';
import { translatePurchasesText } from './purchases-texts';
import { translateReceiveText } from './sheets/receive/receive-texts';
import type { PurchaseSheetsState } from './sheets/use-purchase-sheets';

interface TransitActionsProps {
  row: TransitLineRow;
  sheets: PurchaseSheetsState;
}

export function TransitActions({ row, sheets }: TransitActionsProps) {
  const { locale } = useLocale();
  const t = useText(translatePurchasesText);
  const isWaiting = row.remainingQuantityPieces > 0;
  return (
    <div className="flex flex-wrap items-center gap-2 pt-2">
      {isWaiting && (
        <Button
          look="secondary"
          compact
          disabled={row.hasBlockingSyncIssue || row.hasMergedCatalogLink}
          onClick={() => sheets.openReceive(row)}
        >
          {translateReceiveText(locale, 'mobileProcurement.action.receive')}
        </Button>
      )}
      {row.receiveSource === 'unassigned' && (
        <Button
          look="ghost"
          compact
          className="not-disabled:text-warning!"
          disabled={row.hasBlockingSyncIssue}
          onClick={() => sheets.openShortage(row)}
        >
          {t('mobileProcurement.action.shortage')}
        </Button>
      )}
      <Link to={`/purchases/${row.purchaseId}`} className={`${textButtonStyle} ml-auto`}>
        {t(purchaseLinkKey(row))}
      </Link>
    </div>
  );
}

/** What holds the goods up is put right in their purchase. */
function purchaseLinkKey({ hasBlockingSyncIssue, hasMergedCatalogLink }: TransitLineRow) {
  if (hasBlockingSyncIssue) return 'mobileProcurement.action.fixSync';
  return hasMergedCatalogLink ? 'mobileProcurement.action.fixProduct' : 'mobileProcurement.action.details';
}
