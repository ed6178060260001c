// Where the owner goes on with what is still to come of a line.
import { PackageCheck, Truck } from 'lucide-react';
import { Link } from 'react-router';
import { Alert } from '../../ui/Alert';
import { Button } from '../../ui/Button';
import { LinkRow } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { classNames, secondaryButtonStyle } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { translatePurchaseDetailText } from './model/purchase-detail-texts';
import type { PurchaseLinePartProps } from './model/purchase-sheet';
import { piecesText } from './model/wording';

const cargoAddress = '/purchases?tab=cargo';

export function LineNextStep(part: PurchaseLinePartProps) {
  const { row } = part;
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  if (row.hasMergedProduct || row.hasMergedVariant) return <MergedProductNotice {...part} />;
  const isInCargo = row.cargoQuantity > 0;
  const Icon = isInCargo ? Truck : PackageCheck;
  const label = t(isInCargo ? 'mobilePurchaseDetail.line.goCargo' : 'mobilePurchaseDetail.line.goReceiving');
  return (
    <LinkRow
      to={isInCargo ? cargoAddress : '/purchases'}
      className="min-h-11! border-t border-line font-semibold text-action-ink"
    >
      <span className="flex items-center gap-2">
        <Icon className="size-5" />
        {`${label} · ${piecesText(row.remainingQuantity, locale)}`}
      </span>
    </LinkRow>
  );
}

function MergedProductNotice({ row, onOpen }: PurchaseLinePartProps) {
  const t = useText(translatePurchaseDetailText);
  const canRelink = row.lock === null;
  const isOnlyInCargo = row.lock === 'cargo';
  return (
    <Alert
      tone="warning"
      className="mx-4 mb-3"
      action={
        (canRelink && (
          <Button look="secondary" compact onClick={() => onOpen({ name: 'edit' })}>
            {t('mobilePurchaseDetail.line.fixCatalogLink')}
          </Button>
        )) ||
        (isOnlyInCargo && (
          <Link to={cargoAddress} className={classNames(secondaryButtonStyle, '[--button-height:2.75rem]')}>
            {t('mobilePurchaseDetail.line.goCargo')}
          </Link>
        ))
      }
    >
      <p>{t('mobilePurchaseDetail.line.mergedWarning')}</p>
      {!canRelink && (
        <p className="mt-1">
          {t(`mobilePurchaseDetail.line.${isOnlyInCargo ? 'removeFromCargoFirst' : 'accountingLocked'}`)}
        </p>
      )}
    </Alert>
  );
}
