import { useId, useState } from 'react';
import type { StockAlertRow, StockAlerts } from '../../../accounting/report/stock-alerts';
import { formatNumber } from '../../../domain/format/numbers';
import { Band } from '../../../ui/Band';
import { ListRow, RowLine } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { useText } from '../../../ui/use-text';
import { VirtualRows } from '../../../ui/VirtualRows';
import { translateReportsText } from '../texts/reports-texts';
import { ShowMoreButton } from './ShowMoreButton';

const stockAlertRowsShownFirst = 8;
const rowHeight = 59;

export interface StockAlertsSectionProps extends StockAlerts {
  /** For a report that speaks of some stores only: the goods are those of all. */
  isWiderThanReport: boolean;
}

export function StockAlertsSection({
  lowStockVariants,
  outOfStockVariants,
  isWiderThanReport,
}: StockAlertsSectionProps) {
  const t = useText(translateReportsText);
  return (
    <>
      <Band
        headingLevel={3}
        title={t('mobileReports.stockAlerts.title')}
        note={isWiderThanReport && t('mobileReports.storeScope.mode.all.label')}
        caption={t('mobileReports.stockAlerts.description')}
      />
      <StockAlertList kind="low" rows={lowStockVariants} />
      <StockAlertList kind="out" rows={outOfStockVariants} />
    </>
  );
}

function StockAlertList({ kind, rows }: { kind: 'low' | 'out'; rows: readonly StockAlertRow[] }) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const listId = useId();
  const [isExpanded, setExpanded] = useState(false);
  const hiddenCount = rows.length - stockAlertRowsShownFirst;
  return (
    <Band
      headingLevel={3}
      title={t(`mobileReports.stockAlerts.${kind}.title`)}
      note={rows.length > 0 && formatNumber(rows.length, locale)}
      caption={t(`mobileReports.stockAlerts.${kind}.description`)}
    >
      {rows.length === 0 && (
        <p className="px-4 pb-4 text-ink-muted">{t(`mobileReports.stockAlerts.${kind}.empty`)}</p>
      )}
      <div id={listId}>
        <VirtualRows
          items={isExpanded ? rows : rows.slice(0, stockAlertRowsShownFirst)}
          keyOf={({ variantId }) => variantId}
          estimateHeight={() => rowHeight}
          resetKey=""
        >
          {(row) => (
            <ListRow className="border-t border-line">
              <RowLine end={<Money tone={kind === 'low' ? 'owed' : 'out'}>{row.onHandLabel}</Money>}>
                {row.productLabel}
              </RowLine>
              {row.variantLabel && <RowLine quiet>{row.variantLabel}</RowLine>}
            </ListRow>
          )}
        </VirtualRows>
      </div>
      {hiddenCount > 0 && (
        <ShowMoreButton isExpanded={isExpanded} controls={listId} onToggle={() => setExpanded(!isExpanded)}>
          {isExpanded
            ? t('mobileReports.stockAlerts.showLess')
            : t('mobileReports.stockAlerts.showMore', { count: formatNumber(hiddenCount, locale) })}
        </ShowMoreButton>
      )}
    </Band>
  );
}
