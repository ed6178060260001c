import { ClipboardList } from 'lucide-react';
import { formatDayKey } from '../../domain/format/dates';
import { formatCount, formatNumber } from '../../domain/format/numbers';
import { formatScaledAmountWithCurrency } from '../../domain/format/scaled-decimals';
import { textLengthLimits } from '../../domain/records/limits';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import { Badge } from '../../ui/Badge';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { FactText } from '../../ui/FactText';
import { LinkRow, RowLine } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { SearchField } from '../../ui/SearchField';
import { TabStrip } from '../../ui/TabStrip';
import { useText } from '../../ui/use-text';
import { VirtualRows } from '../../ui/VirtualRows';
import { isArchivedPurchase } from '../rules/statuses';
import { purchaseModeLabel } from '../ui/labels';
import { ProcurementStatusBadge } from '../ui/ProcurementStatusBadge';
import type { PurchaseOverviewRow } from './overview/procurement-overview';
import { translatePurchasesText } from './purchases-texts';
import { type PurchaseList, purchaseStates } from './use-purchase-list';

interface PurchasesSectionProps {
  list: PurchaseList;
  isFiltered: boolean;
  onResetFilters: () => void;
}

export function PurchasesSection({ list, isFiltered, onResetFilters }: PurchasesSectionProps) {
  const t = useText(translatePurchasesText);
  const { query, state, rowsOf } = list;
  if (list.filteredRows.length === 0) {
    return <NoPurchases isFiltered={isFiltered} onResetFilters={onResetFilters} />;
  }
  const shown = rowsOf[state];
  return (
    <>
      <SearchField
        label={t('mobileProcurement.purchases.searchLabel')}
        placeholder={t('mobileProcurement.purchases.searchPlaceholder')}
        clearLabel={t('mobileProcurement.purchases.searchClear')}
        maxLength={textLengthLimits.searchQuery}
        value={query}
        onChange={list.setQuery}
        className="mx-4"
      />
      <TabStrip
        label={t('mobileProcurement.purchases.stateLabel')}
        tabs={purchaseStates.map((value) => ({
          value,
          label: t(`mobileProcurement.purchases.state.${value}`),
          count: rowsOf[value].length,
        }))}
        value={state}
        onChange={list.setState}
      />
      <div className="border-t border-line">
        {shown.length > 0 ? (
          <VirtualRows
            items={shown}
            keyOf={({ purchaseId }) => purchaseId}
            estimateHeight={({ items }) => 84 + 20 * items.length}
            resetKey={`${query}\n${state}`}
          >
            {(row) => <PurchaseRow row={row} />}
          </VirtualRows>
        ) : query !== '' ? (
          <EmptyState
            icon={<ClipboardList className="size-7" />}
            title={t('mobileProcurement.purchases.empty.search')}
          >
            {t('mobileProcurement.purchases.searchHint')}
          </EmptyState>
        ) : (
          <EmptyState
            icon={<ClipboardList className="size-7" />}
            title={t(`mobileProcurement.purchases.empty.${state}`)}
          />
        )}
      </div>
    </>
  );
}

function NoPurchases({ isFiltered, onResetFilters }: Omit<PurchasesSectionProps, 'list'>) {
  const t = useText(translatePurchasesText);
  const icon = <ClipboardList className="size-7" />;
  return isFiltered ? (
    <EmptyState
      icon={icon}
      title={t('mobileProcurement.purchases.empty.filtered')}
      action={
        <Button look="secondary" onClick={onResetFilters}>
          {t('mobileProcurement.purchases.filters.reset')}
        </Button>
      }
    >
      {t('mobileProcurement.purchases.empty.filteredHint')}
    </EmptyState>
  ) : (
    <EmptyState icon={icon} title={t('mobileProcurement.purchases.empty.none')}>
      {t('mobileProcurement.purchases.empty.createHint')}
    </EmptyState>
  );
}

function PurchaseRow({ row }: { row: PurchaseOverviewRow }) {
  const { locale } = useLocale();
  const t = useText(translatePurchasesText);
  const orderedDay = formatDayKey(row.orderedDayKey, locale);
  const received = t('mobileProcurement.purchases.receivedLines', {
    received: formatNumber(row.receivedLineCount, locale),
    total: formatNumber(row.lineCount, locale),
  });
  return (
    <LinkRow to={`/purchases/${row.purchaseId}`} className="border-b border-line">
      <RowLine
        end={<Money>{formatScaledAmountWithCurrency(row.orderedTotalLocal, row.currency, locale)}</Money>}
      >
        {row.supplierName}
      </RowLine>
      <span className="flex flex-wrap items-center gap-x-2 text-small text-ink-muted">
        {isArchivedPurchase(row) ? (
          <Badge>{t('mobileProcurement.purchases.archived')}</Badge>
        ) : (
          <ProcurementStatusBadge status={row.status} />
        )}
        {row.mode === 'historical' ? `${orderedDay} · ${purchaseModeLabel(row.mode, locale)}` : orderedDay}
      </span>
      {row.items.map((item) => (
        <span key={item.id} className="flex items-baseline justify-between gap-3 text-small">
          <span className="min-w-0 wrap-anywhere">
            <FactText>{item.label}</FactText>
          </span>
          <span className="whitespace-nowrap">
            {formatCount(item.orderedQuantityPieces, locale, pieceUnitForms)}
          </span>
        </span>
      ))}
      <span className="flex flex-wrap gap-x-3 text-small">
        {row.hiddenItemCount > 0 && (
          <span>
            {t('mobileProcurement.purchases.moreLines', { count: formatNumber(row.hiddenItemCount, locale) })}
          </span>
        )}
        <span className="min-w-0 text-ink-muted wrap-anywhere">
          {[received, row.note].filter(Boolean).join(' · ')}
        </span>
      </span>
      {row.archiveReason && (
        <span className="block text-small text-ink-muted wrap-anywhere">
          {t('mobileProcurement.purchases.archiveReason', { reason: row.archiveReason })}
        </span>
      )}
    </LinkRow>
  );
}
