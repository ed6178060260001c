import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { translateSaleRecordText } from '../../../accounting/ledger/sale-record-texts';
import type { SalesHistoryRow } from '../../../accounting/report/sales-history-rows';
import { formatNumber } from '../../../domain/format/numbers';
import { textLengthLimits } from '../../../domain/records/limits';
import { Badge } from '../../../ui/Badge';
import { Band } from '../../../ui/Band';
import { Chip } from '../../../ui/Choice';
import { useLocale } from '../../../ui/LocaleProvider';
import { SearchField } from '../../../ui/SearchField';
import { useText } from '../../../ui/use-text';
import { VirtualRows } from '../../../ui/VirtualRows';
import { newestSales } from '../loading/load-sales-history';
import { countSalesByFilter, filterSalesRows, type SalesFilter, salesFilters } from '../loading/sales-filter';
import type { SalesHistory } from '../loading/use-sales-history';
import { translateReportsText } from '../texts/reports-texts';
import { SaleRowCard } from './SaleRowCard';

/** So few are found at a glance. */
const salesToolbarRowThreshold = 8;
const closedRowHeight = 88;

export interface SalesSectionProps extends Omit<SalesHistory, 'getRows'> {
  salesRows: readonly SalesHistoryRow[];
  onRequestVoidSale: (saleId: string) => void;
}

export function SalesSection({
  salesRows,
  countByFilter,
  wanted,
  onWantedChange,
  onRequestVoidSale,
}: SalesSectionProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const record = useText(translateSaleRecordText);
  const [openIds, setOpenIds] = useState<ReadonlySet<string>>(new Set());
  const { filter, query } = wanted;
  const counts = useMemo(() => countByFilter ?? countSalesByFilter(salesRows), [countByFilter, salesRows]);
  const hasToolbar = counts.all > salesToolbarRowThreshold;
  const visibleRows = useMemo(
    () => (hasToolbar && !countByFilter ? filterSalesRows(salesRows, filter, query) : salesRows),
    [hasToolbar, countByFilter, salesRows, filter, query],
  );
  const lastId = countByFilter && salesRows.length >= wanted.count ? salesRows.at(-1)?.id : null;

  function toggle(saleId: string) {
    const next = new Set(openIds);
    if (!next.delete(saleId)) next.add(saleId);
    setOpenIds(next);
  }

  return (
    <Band
      headingLevel={3}
      title={record('sales.history.section.title', { count: counts.all })}
      caption={record('sales.history.section.description')}
    >
      {hasToolbar && (
        <SalesToolbar
          counts={counts}
          visible={
            query
              ? `${formatNumber(visibleRows.length, locale)}${lastId ? '+' : ''}`
              : formatNumber(counts[filter], locale)
          }
          filter={filter}
          query={query}
          onFilterChange={(next) => onWantedChange({ ...newestSales, query, filter: next })}
          onQueryChange={(next) => onWantedChange({ ...newestSales, filter, query: next })}
        />
      )}
      {visibleRows.length === 0 && (
        <p className="px-4 pb-4 text-ink-muted">
          {hasToolbar ? t('mobileReports.sales.nothingFound') : record('sales.history.section.empty')}
        </p>
      )}
      <VirtualRows
        items={visibleRows}
        keyOf={({ id }) => id}
        estimateHeight={() => closedRowHeight}
        resetKey={`${filter} ${query}`}
      >
        {(sale) => (
          <>
            <SaleRowCard
              sale={sale}
              isOpen={openIds.has(sale.id)}
              onToggle={() => toggle(sale.id)}
              onRequestVoid={onRequestVoidSale}
            />
            {sale.id === lastId && (
              <WhenReached onReach={() => onWantedChange({ ...wanted, count: 2 * wanted.count })} />
            )}
          </>
        )}
      </VirtualRows>
    </Band>
  );
}

function WhenReached({ onReach }: { onReach: () => void }) {
  const reach = useEffectEvent(onReach);
  useEffect(() => reach(), []);
  return null;
}

interface SalesToolbarProps {
  counts: Record<SalesFilter, number>;
  visible: string;
  filter: SalesFilter;
  query: string;
  onFilterChange: (filter: SalesFilter) => void;
  onQueryChange: (query: string) => void;
}

function SalesToolbar({ counts, visible, filter, query, onFilterChange, onQueryChange }: SalesToolbarProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  return (
    <div className="px-4 pb-2">
      <SearchField
        id="report-sales-search"
        label={t('mobileReports.sales.search')}
        autoCorrect="off"
        spellCheck={false}
        maxLength={textLengthLimits.searchQuery}
        value={query}
        onChange={onQueryChange}
      />
      <fieldset
        aria-label={t('mobileReports.sales.filterAria')}
        className="mt-2 grid grid-cols-[repeat(auto-fit,minmax(min(100%,10rem),1fr))] gap-2"
      >
        {salesFilters.map((option) => (
          <Chip
            key={option}
            chosen={option === filter}
            disabled={option !== 'all' && counts[option] === 0}
            className="gap-1.5! px-2! text-small"
            onClick={() => onFilterChange(option)}
          >
            {t(`mobileReports.sales.filter.${option}`)}
            <Badge small tone={option === filter ? 'action' : 'neutral'} className="bg-surface!">
              {formatNumber(counts[option], locale)}
            </Badge>
          </Chip>
        ))}
      </fieldset>
      <p role="status" className="mt-2 text-small text-ink-muted">
        {t('mobileReports.sales.shown', {
          visible,
          total: formatNumber(counts.all, locale),
        })}
      </p>
    </div>
  );
}
