import { formatDayKey } from '../../domain/format/dates';
import type { DayKey } from '../../domain/format/days';
import { formatCount, formatNumber } from '../../domain/format/numbers';
import { formatScaledAmountWithCurrency } from '../../domain/format/scaled-decimals';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import { FactText } from '../../ui/FactText';
import { Tally } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { classNames } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { isOverdueOn } from '../rules/moments';
import { purchaseModeLabel } from '../ui/labels';
import type { TransitLineRow } from './overview/procurement-overview';
import { translatePurchasesText } from './purchases-texts';
import type { PurchaseSheetsState } from './sheets/use-purchase-sheets';
import { TransitActions } from './TransitActions';

interface TransitLineCardProps {
  row: TransitLineRow;
  today: DayKey;
  sheets: PurchaseSheetsState;
}

/** One ordered line, as far as it lies in no cargo and has not come. */
export function TransitLineCard({ row, today, sheets }: TransitLineCardProps) {
  const { locale } = useLocale();
  const t = useText(translatePurchasesText);
  const pieces = (count: number) => formatCount(count, locale, pieceUnitForms);
  const isOverdue = isOverdueOn(row.estimatedArrivalDayKey, today);
  const details = [
    row.category,
    row.color,
    row.sizeRangeText,
    t('mobileProcurement.receiving.packSize', { packSize: pieces(row.piecesPerPack) }),
    row.purchaseMode === 'historical' && purchaseModeLabel(row.purchaseMode, locale),
  ];
  return (
    <article
      aria-label={row.modelName}
      className={classNames('border-b border-line px-4 pt-2 pb-2', isOverdue && 'bg-danger-tint')}
    >
      <div className="flex flex-wrap gap-x-3">
        <div className="min-w-0 flex-[1_1_8rem]">
          <p className="text-small wrap-anywhere text-ink-muted">{row.supplierName}</p>
          <h3 className="text-heading wrap-anywhere">{row.modelName}</h3>
          <p className="text-small text-ink-muted">
            <FactText>{details.filter(Boolean).join(' · ')}</FactText>
          </p>
        </div>
        <Tally
          caption={t('mobileProcurement.receiving.ofOrdered', { ordered: pieces(row.orderedQuantityPieces) })}
        >
          {formatNumber(row.unassignedQuantityPieces, locale)}
        </Tally>
      </div>
      <div className="flex flex-wrap items-baseline justify-between gap-x-3 py-1">
        <span className="flex flex-wrap items-baseline gap-x-2 text-small">
          <ArrivalText dayKey={row.estimatedArrivalDayKey} isOverdue={isOverdue} />
          <button
            type="button"
            disabled={row.hasBlockingSyncIssue}
            onClick={() => sheets.openArrival(row)}
            className="tap-44 font-medium text-action-ink disabled:text-on-disabled"
          >
            {t(
              row.estimatedArrivalDayKey
                ? 'mobileProcurement.arrival.change'
                : 'mobileProcurement.arrival.set',
            )}
          </button>
        </span>
        <Money className="ml-auto">
          {formatScaledAmountWithCurrency(row.unassignedAmountLocal, row.supplierCurrency, locale)}
        </Money>
      </div>
      {row.shortageQuantityPieces > 0 && (
        <p className="text-small font-semibold text-warning">
          {t('mobileProcurement.metric.shortage', { pieces: pieces(row.shortageQuantityPieces) })}
        </p>
      )}
      <TransitActions row={row} sheets={sheets} />
    </article>
  );
}

function ArrivalText({ dayKey, isOverdue }: { dayKey: DayKey | null; isOverdue: boolean }) {
  const { locale } = useLocale();
  const t = useText(translatePurchasesText);
  if (!dayKey) return <span className="text-ink-muted">{t('mobileProcurement.arrival.missing')}</span>;
  const date = formatDayKey(dayKey, locale);
  return isOverdue ? (
    <span className="font-semibold text-danger">{t('mobileProcurement.arrival.overdueOn', { date })}</span>
  ) : (
    <span>{t('mobileProcurement.arrival.expectedOn', { date })}</span>
  );
}
