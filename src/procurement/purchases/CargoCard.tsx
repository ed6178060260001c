import { formatDayKey } from '../../domain/format/dates';
import type { DayKey } from '../../domain/format/days';
import { formatCount, formatNumber } from '../../domain/format/numbers';
import { formatScaledAmountWithCurrency } from '../../domain/format/scaled-decimals';
import { formatVariantLabel } from '../../domain/records/names';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import { Badge } from '../../ui/Badge';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { FactText } from '../../ui/FactText';
import { WarningIcon } from '../../ui/icons';
import { Tally } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import { isOverdueOn } from '../rules/moments';
import { cargoName } from '../ui/labels';
import { ProcurementStatusBadge } from '../ui/ProcurementStatusBadge';
import { purchaseUnitForms } from '../ui/unit-forms';
import type { CargoOverviewRow, TransitLineRow } from './overview/procurement-overview';
import { translatePurchasesText } from './purchases-texts';
import type { PurchaseSheetsState } from './sheets/use-purchase-sheets';
import { TransitActions } from './TransitActions';

interface CargoCardProps {
  cargo: CargoOverviewRow;
  today: DayKey;
  isExpanded: boolean;
  onToggle: () => void;
  sheets: PurchaseSheetsState;
}

const foldedItemCount = 2;

export function CargoCard({ cargo, today, isExpanded, onToggle, sheets }: CargoCardProps) {
  const { locale } = useLocale();
  const t = useText(translatePurchasesText);
  const isOverdue = isOverdueOn(cargo.estimatedArrivalDayKey, today);
  const name = cargoName({ cargoKind: cargo.cargoKind, label: cargo.cargoLabel }, locale);
  return (
    <Band divided aria-label={name} className={isOverdue ? 'bg-danger-tint!' : ''}>
      <div className="px-4 py-2">
        <div className="flex flex-wrap items-center gap-x-3">
          <div className="flex min-w-0 flex-[1_1_10rem] flex-wrap items-center gap-x-2">
            <h3 className="text-heading wrap-anywhere">{name}</h3>
            <ProcurementStatusBadge compact status={cargo.status} />
            <CargoArrival dayKey={cargo.estimatedArrivalDayKey} isOverdue={isOverdue} />
          </div>
          <Button
            look="text"
            className="ml-auto"
            disabled={cargo.hasBlockingSyncIssue}
            onClick={() => sheets.openCargo(cargo)}
          >
            {t('mobileProcurement.action.edit')}
          </Button>
        </div>
        <p className="text-small text-ink-muted">
          <CargoFigures cargo={cargo} />
        </p>
        {cargo.note && <p className="text-small wrap-anywhere">{cargo.note}</p>}
      </div>
      {(isExpanded ? cargo.items : cargo.items.slice(0, foldedItemCount)).map((item) => (
        <CargoItem key={item.cargoItemId} item={item} sheets={sheets} />
      ))}
      {cargo.itemCount > foldedItemCount && (
        <div className="px-4">
          <Button look="text" className="w-full" onClick={onToggle}>
            {isExpanded
              ? t('mobileProcurement.cargo.collapse')
              : t('mobileProcurement.cargo.showAll', { count: formatNumber(cargo.itemCount, locale) })}
          </Button>
        </div>
      )}
    </Band>
  );
}

function CargoArrival({ dayKey, isOverdue }: { dayKey: DayKey | null; isOverdue: boolean }) {
  const { locale } = useLocale();
  const t = useText(translatePurchasesText);
  if (!dayKey) {
    return <span className="text-small text-ink-muted">{t('mobileProcurement.arrival.missing')}</span>;
  }
  const date = formatDayKey(dayKey, locale);
  return isOverdue ? (
    <span className="inline-flex items-center gap-1 text-small font-semibold text-danger">
      <WarningIcon className="size-4" />
      {date}
    </span>
  ) : (
    <span className="text-small text-ink-muted">{`~${date}`}</span>
  );
}

function CargoFigures({ cargo }: { cargo: CargoOverviewRow }) {
  const { locale } = useLocale();
  const t = useText(translatePurchasesText);
  const pieces = (count: number) => formatCount(count, locale, pieceUnitForms);
  const figures = [
    t('mobileProcurement.metric.positions', { count: formatNumber(cargo.itemCount, locale) }),
    t('mobileProcurement.metric.remaining', { pieces: pieces(cargo.outstandingQuantityPieces) }),
    cargo.receivedQuantityPieces > 0 &&
      t('mobileProcurement.metric.received', { pieces: pieces(cargo.receivedQuantityPieces) }),
    formatScaledAmountWithCurrency(cargo.totalCostUsd, 'USD', locale),
    formatCount(cargo.purchaseCount, locale, purchaseUnitForms),
  ];
  return <FactText>{figures.filter(Boolean).join(' · ')}</FactText>;
}

function CargoItem({ item, sheets }: { item: TransitLineRow; sheets: PurchaseSheetsState }) {
  const { locale } = useLocale();
  const t = useText(translatePurchasesText);
  const pieces = (count: number) => formatCount(count, locale, pieceUnitForms);
  const { remainingQuantityPieces, receivedQuantityPieces, cargoQuantityPieces } = item;
  const facts = [
    formatVariantLabel(item.color, item.sizeRangeText),
    item.supplierName,
    formatDayKey(item.orderedDayKey, locale),
  ];
  return (
    <div className="px-4 py-2">
      <div className="flex gap-3">
        <div className="min-w-0 flex-1">
          <h4 className="font-semibold wrap-anywhere">{item.modelName}</h4>
          <p className="text-small text-ink-muted">
            <FactText>{facts.filter(Boolean).join(' · ')}</FactText>
          </p>
          <p className="flex flex-wrap gap-2 pt-1">
            <Badge small>{t('mobileProcurement.cargo.total', { pieces: pieces(cargoQuantityPieces) })}</Badge>
            {receivedQuantityPieces > 0 && (
              <Badge small tone="success">
                {t('mobileProcurement.metric.received', { pieces: pieces(receivedQuantityPieces) })}
              </Badge>
            )}
          </p>
        </div>
        <Tally caption={t('mobileProcurement.metric.remainingShort')}>
          {formatNumber(remainingQuantityPieces, locale)}
        </Tally>
      </div>
      <TransitActions row={item} sheets={sheets} />
    </div>
  );
}
