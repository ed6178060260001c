// One ordered line: how much of it is still to come, the next step, what happened to it, and what can be set right.

import { formatNumber } from '../../domain/format/numbers';
import { formatScaledAmountWithCurrency } from '../../domain/format/scaled-decimals';
import { Badge } from '../../ui/Badge';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { Fact, Facts } from '../../ui/Columns';
import { FactText } from '../../ui/FactText';
import { Fold } from '../../ui/Fold';
import { Tally } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import { ProcurementStatusBadge } from '../ui/ProcurementStatusBadge';
import { LineHistory } from './LineHistory';
import { LineNextStep } from './LineNextStep';
import { translatePurchaseDetailText } from './model/purchase-detail-texts';
import type { PurchaseLinePartProps } from './model/purchase-sheet';
import { piecesText } from './model/wording';

export function PurchaseLineCard(part: PurchaseLinePartProps) {
  const { row, view } = part;
  const hasHistory = row.receipts.length + row.shortages.length + row.corrections.length > 0;
  return (
    <Band aria-label={row.line.modelName}>
      <div className="px-4 py-3">
        <LineHeading {...part} />
        <LineFacts row={row} />
      </div>
      {row.remainingQuantity > 0 && !view.isSyncBlocked && !view.isArchived && <LineNextStep {...part} />}
      {hasHistory && <LineHistory {...part} />}
      <LineActions {...part} />
    </Band>
  );
}

function LineHeading({ row, view }: PurchaseLinePartProps) {
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  const { line, status, remainingQuantity } = row;
  const attributes = [line.category, line.color, line.sizeRangeText].filter(Boolean).join(' · ');
  return (
    <div className="flex gap-3">
      <div className="min-w-0 flex-1">
        <div className="flex flex-wrap items-center gap-x-2">
          <h3 className="text-heading wrap-anywhere">{line.modelName}</h3>
          <ProcurementStatusBadge compact status={status} />
          {line.note && <Badge small>{t('mobilePurchaseDetail.line.hasNote')}</Badge>}
        </div>
        {line.note && (
          <p className="text-small wrap-anywhere">
            {t('mobilePurchaseDetail.line.note', { note: line.note })}
          </p>
        )}
        {attributes && (
          <p className="text-small text-ink-muted wrap-anywhere">
            <FactText>{attributes}</FactText>
          </p>
        )}
        <p className="text-small text-ink-muted">
          <FactText>
            {t('mobilePurchaseDetail.line.packPrice', {
              packSize: formatNumber(line.piecesPerPack, locale),
              price: formatScaledAmountWithCurrency(
                line.orderedUnitPriceLocal,
                view.supplierCurrency,
                locale,
              ),
            })}
          </FactText>
        </p>
      </div>
      <Tally
        tone={remainingQuantity === 0 ? 'success' : 'warning'}
        caption={t('mobilePurchaseDetail.line.remaining')}
      >
        {formatNumber(remainingQuantity, locale)}
      </Tally>
    </div>
  );
}

function LineFacts({ row }: Pick<PurchaseLinePartProps, 'row'>) {
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  return (
    <Facts className="mt-2">
      <Fact label={t('mobilePurchaseDetail.metric.ordered')}>
        {piecesText(row.line.orderedQuantityPieces, locale)}
      </Fact>
      <Fact label={t('mobilePurchaseDetail.metric.received')}>
        {piecesText(row.receivedQuantity, locale)}
      </Fact>
      {row.cargoQuantity > 0 && (
        <Fact label={t('mobilePurchaseDetail.line.inCargo')}>{piecesText(row.cargoQuantity, locale)}</Fact>
      )}
      {row.shortageQuantity > 0 && (
        <Fact label={t('mobilePurchaseDetail.metric.shortage')}>
          {piecesText(row.shortageQuantity, locale)}
        </Fact>
      )}
    </Facts>
  );
}

function LineActions({ row, view, onOpen }: PurchaseLinePartProps) {
  const t = useText(translatePurchaseDetailText);
  const summaryKey = row.canDeleteLine ? 'correctOrDelete' : 'correct';
  return (
    <Fold
      title={t('mobilePurchaseDetail.actions.title')}
      summary={t(`mobilePurchaseDetail.actions.${view.isSyncBlocked ? 'syncBlocked' : summaryKey}`)}
    >
      <div className="flex flex-wrap items-center gap-x-4 gap-y-2 px-4 pb-3">
        <Button
          look="secondary"
          compact
          disabled={view.isSyncBlocked}
          onClick={() => onOpen({ name: 'correction', lineId: row.line.id })}
        >
          {t('mobilePurchaseDetail.actions.correct')}
        </Button>
        {row.canDeleteLine && (
          <Button
            look="text"
            isDanger
            onClick={() => onOpen({ name: 'confirm', target: { kind: 'line', lineId: row.line.id } })}
          >
            {t('mobilePurchaseDetail.actions.deleteLine')}
          </Button>
        )}
        {!row.canDeleteLine && view.lineRows.length > 1 && (
          <p className="text-small text-ink-muted">{t('mobilePurchaseDetail.actions.deleteUnavailable')}</p>
        )}
      </div>
    </Fold>
  );
}
