// How much of the order has come, and when the rest is expected.
import type { ReactNode } from 'react';
import { formatDate, formatDayKey, formatTime } from '../../domain/format/dates';
import { Alert } from '../../ui/Alert';
import { Badge } from '../../ui/Badge';
import { Button } from '../../ui/Button';
import { Hero } from '../../ui/Hero';
import { LinkRow } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { isZeroText } from '../../ui/Money';
import { BackRow } from '../../ui/PageHeader';
import { ShareBar } from '../../ui/ShareBar';
import { classNames } from '../../ui/styles';
import { useLiveTodayDayKey } from '../../ui/use-live-today-day-key';
import { useText } from '../../ui/use-text';
import { purchaseModeLabel } from '../ui/labels';
import { ProcurementStatusBadge } from '../ui/ProcurementStatusBadge';
import { useWayToPurchases } from '../ui/use-way-to-purchases';
import { isArrivalOverdue } from './model/purchase-detail';
import { translatePurchaseDetailText } from './model/purchase-detail-texts';
import type { PurchasePartProps } from './model/purchase-sheet';
import { piecesText, signedPiecesText } from './model/wording';

export function PurchaseHero({ view, onOpen }: PurchasePartProps) {
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  const toPurchases = useWayToPurchases();
  const { supplier, status, isArchived, isEditBlocked } = view;
  const { purchase } = view.bundle;
  const supplierName = supplier?.name ?? t('mobilePurchaseDetail.supplierFallback');
  return (
    <Hero>
      <BackRow
        label={t('mobilePurchaseDetail.back')}
        onBack={toPurchases}
        action={
          !isArchived && (
            <Button look="text" disabled={isEditBlocked} onClick={() => onOpen({ name: 'edit' })}>
              {t('mobilePurchaseDetail.edit')}
            </Button>
          )
        }
      />
      <p className="text-small text-ink-muted wrap-anywhere">
        {`${supplierName} · ${purchaseModeLabel(purchase.mode, locale)}`}
      </p>
      <div className="flex flex-wrap items-center justify-between gap-x-3">
        <h1 className="text-title">
          {t('mobilePurchaseDetail.title', { date: formatDayKey(purchase.orderedDayKey, locale) })}
        </h1>
        {isArchived ? (
          <Badge>{t('mobilePurchaseDetail.archived')}</Badge>
        ) : (
          <ProcurementStatusBadge status={status} />
        )}
      </div>
      {purchase.note && <p className="text-small text-ink-muted wrap-anywhere">{purchase.note}</p>}
      {purchase.archivedAt !== null && (
        <Alert tone="info" role="note" className="my-2">
          <p className="font-medium">{t('mobilePurchaseDetail.archivedNotice')}</p>
          <p className="wrap-anywhere">
            {`${purchase.archiveReason} · ${formatDate(purchase.archivedAt, locale)} ${formatTime(purchase.archivedAt)}`}
          </p>
        </Alert>
      )}
      {!isArchived && status !== 'closed' && <ArrivalRow view={view} onOpen={onOpen} />}
      <Progress view={view} />
      {supplier && (
        <LinkRow
          to={`/suppliers/${supplier.id}`}
          className="-mx-4 mt-2 -mb-4 w-[calc(100%+32px)]! border-t border-line font-medium text-action-ink"
        >
          {t('mobilePurchaseDetail.supplierAccount')}
        </LinkRow>
      )}
    </Hero>
  );
}

function ArrivalRow({ view, onOpen }: PurchasePartProps) {
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  const today = useLiveTodayDayKey();
  const { estimatedArrivalDayKey } = view.bundle.purchase;
  const date = estimatedArrivalDayKey && formatDayKey(estimatedArrivalDayKey, locale);
  const isOverdue = isArrivalOverdue(view, today);
  return (
    <div className="flex min-h-11 flex-wrap items-center gap-x-3">
      <span className="text-ink-muted">{t('mobilePurchaseDetail.arrival.title')}</span>
      <span
        className={classNames(
          'font-semibold',
          isOverdue && 'text-warning',
          estimatedArrivalDayKey === null && 'text-ink-faint',
        )}
      >
        {isOverdue && date
          ? t('mobilePurchaseDetail.arrival.overdue', { date })
          : (date ?? t('mobilePurchaseDetail.arrival.missing'))}
      </span>
      <Button
        look="text"
        disabled={view.isSyncBlocked}
        onClick={() => onOpen({ name: 'arrival' })}
        className="ml-auto"
      >
        {t(date ? 'mobilePurchaseDetail.arrival.change' : 'mobilePurchaseDetail.arrival.set')}
      </Button>
    </div>
  );
}

const figureColumns = 'grid grid-cols-[repeat(auto-fit,minmax(min(100%,9.5rem),1fr))] gap-x-4';

function Progress({ view }: Pick<PurchasePartProps, 'view'>) {
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  return (
    <>
      <div className={classNames(figureColumns, 'mt-1')}>
        <LargeFigure label={t('mobilePurchaseDetail.metric.ordered')}>
          {piecesText(view.totalOrderedQuantity, locale)}
        </LargeFigure>
        <LargeFigure label={t('mobilePurchaseDetail.metric.received')} tone="text-success">
          {piecesText(view.totalReceivedQuantity, locale)}
        </LargeFigure>
      </div>
      <ShareBar
        className="mt-2"
        parts={[
          { color: 'cash', share: view.receivedShare },
          { color: 'warning', share: view.shortageShare },
        ]}
      />
      <div className={classNames(figureColumns, 'mt-1')}>
        <SmallFigure label={t('mobilePurchaseDetail.metric.shortage')} tone="text-warning">
          {piecesText(view.totalShortageQuantity, locale)}
        </SmallFigure>
        <SmallFigure label={t('mobilePurchaseDetail.metric.corrections')}>
          {signedPiecesText(view.totalCorrectionQuantity, locale)}
        </SmallFigure>
      </div>
    </>
  );
}

interface FigureProps {
  label: ReactNode;
  tone?: string;
  children: string;
}

const figureTone = ({ children, tone }: FigureProps) => (isZeroText(children) ? 'text-ink-faint' : tone);

function LargeFigure(figure: FigureProps) {
  return (
    <div>
      <div className="text-small text-ink-muted">{figure.label}</div>
      <div className={classNames('text-title', figureTone(figure))}>{figure.children}</div>
    </div>
  );
}

function SmallFigure(figure: FigureProps) {
  return (
    <div className="flex min-h-8 flex-wrap items-baseline gap-x-2 py-1 text-small">
      <span className="text-ink-muted">{figure.label}</span>
      <span className={classNames('font-semibold', figureTone(figure))}>{figure.children}</span>
    </div>
  );
}
