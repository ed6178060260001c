import { useMemo, useState } from 'react';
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
import { translateReportsText } from '../texts/reports-texts';
import { SaleRowCard } from './SaleRowCard';
import { countSalesByFilter, filterSalesRows, type SalesFilter, salesFilters } from './sales-filter';

/** So few are found at a glance. */
const salesToolbarRowThreshold = 8;
const closedRowHeight = 88;

export interface SalesSectionProps {
  salesRows: readonly SalesHistoryRow[];
  onRequestVoidSale: (saleId: string) => void;
}

export function SalesSection({ salesRows, onRequestVoidSale }: SalesSectionProps) {
  const t = useText(translateReportsText);
  const record = useText(translateSaleRecordText);
  const [filter, setFilter] = useState<SalesFilter>('all');
  const [query, setQuery] = useState('');
  const [openIds, setOpenIds] = useState<ReadonlySet<string>>(new Set());
  const hasToolbar = salesRows.length > salesToolbarRowThreshold;
  const visibleRows = useMemo(
    () => (hasToolbar ? filterSalesRows(salesRows, filter, query) : salesRows),
    [hasToolbar, salesRows, filter, query],
  );

  function toggle(saleId: string) {
    const next = new Set(openIds);
    if (!next.delete(saleId)) next.add(saleId);
    setOpenIds(next);
  }

  return (
    <Band
      headingLevel={3}
      title={record('sales.history.section.title', { count: salesRows.length })}
      caption={record('sales.history.section.description')}
    >
      {hasToolbar && (
        <SalesToolbar
          salesRows={salesRows}
          visibleCount={visibleRows.length}
          filter={filter}
          query={query}
          onFilterChange={setFilter}
          onQueryChange={setQuery}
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
          <SaleRowCard
            sale={sale}
            isOpen={openIds.has(sale.id)}
            onToggle={() => toggle(sale.id)}
            onRequestVoid={onRequestVoidSale}
          />
        )}
      </VirtualRows>
    </Band>
  );
}

interface SalesToolbarProps {
  salesRows: readonly SalesHistoryRow[];
  visibleCount: number;
  filter: SalesFilter;
  query: string;
  onFilterChange: (filter: SalesFilter) => void;
  onQueryChange: (query: string) => void;
}

function SalesToolbar({
  salesRows,
  visibleCount,
  filter,
  query,
  onFilterChange,
  onQueryChange,
}: SalesToolbarProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const counts = useMemo(() => countSalesByFilter(salesRows), [salesRows]);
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
          visible: formatNumber(visibleCount, locale),
          total: formatNumber(salesRows.length, locale),
        })}
      </p>
    </div>
  );
}
