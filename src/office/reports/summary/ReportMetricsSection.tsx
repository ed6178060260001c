// The period in figures, and under it what holds now.
import { useState } from 'react';
import type { DayKey } from '../../../domain/format/days';
import { Button } from '../../../ui/Button';
import { InfoIcon } from '../../../ui/icons';
import { useText } from '../../../ui/use-text';
import type { StockSnapshot } from '../loading/load-stock-snapshot';
import type { OwnerReport } from '../loading/use-owner-report';
import { translateReportsText } from '../texts/reports-texts';
import { CurrentSnapshot } from './CurrentSnapshot';
import { DailySalesTrend } from './DailySalesTrend';
import type { ReportDetailTabKey } from './detail-tabs';
import { PaymentMethodsSection } from './PaymentMethodsSection';
import { PeriodIndicators } from './PeriodIndicators';
import { type ComparedReport, ReceivedMoneyOverview } from './ReceivedMoneyOverview';
import { ReportDefinitionsSheet } from './ReportDefinitionsSheet';
import { ReportSummaryTiles } from './ReportSummaryTiles';
import { SellersSection } from './SellersSection';
import { StoreComparisonSection } from './StoreComparisonSection';

/**
 * Narrows the report to the owner's one, since the sections below need more rows than the money
 * overview does, and carries the comparison fields along unchanged.
 */
export interface ReportMetricsSectionProps extends ComparedReport {
  report: OwnerReport;
  /** Null until it is there. */
  stock: StockSnapshot | null;
  /** Null when the report speaks of the whole business. */
  scopeLabel: string | null;
  todayDayKey: DayKey;
  onOpenDetail: (tab: ReportDetailTabKey) => void;
}

/**
 * Takes out the props that belong to single sections and keeps the report with its comparison
 * together as one group, which the overview and the tiles both receive whole. The remaining
 * sections read their rows from the same report, so all of them speak of the same period and
 * scope. The stock arrives separately and may still be null while everything else is already
 * shown.
 */
export function ReportMetricsSection({
  stock,
  scopeLabel,
  todayDayKey,
  onOpenDetail,
  ...compared
}: ReportMetricsSectionProps) {
  const t = useText(translateReportsText);
  // Two places open the explanations, the tiles and the button at the bottom, and both set this
  // one flag. The sheet is mounted only while it is true.
  const [isExplaining, setExplaining] = useState(false);
  const { report } = compared;
  // Sections may render nothing, as the trend does for fewer than two days, so none should rely on
  // its neighbour being there. Until the stock is loaded, the store comparison gets null for its
  // debts and the snapshot shows its rows as pending.
  return (
    <>
      <ReceivedMoneyOverview {...compared} />
      <ReportSummaryTiles
        {...compared}
        onOpenDetail={onOpenDetail}
        onOpenDefinitions={() => setExplaining(true)}
      />
      <StoreComparisonSection
        rows={report.storeComparisonRows}
        debtByStore={stock?.outstandingDebtByStore ?? null}
      />
      <PaymentMethodsSection report={report} onOpenSettlements={() => onOpenDetail('settlements')} />
      <DailySalesTrend
        rows={report.dailySalesRows}
        grossSalesTotal={report.grossSalesTotal}
        todayDayKey={todayDayKey}
      />
      <SellersSection rows={report.sellerRows} />
      <PeriodIndicators report={report} />
      <CurrentSnapshot stock={stock} scopeLabel={scopeLabel} onOpenStock={() => onOpenDetail('stock')} />
      <div className="px-4 pb-2 text-center">
        <Button look="text" icon={<InfoIcon className="size-5" />} onClick={() => setExplaining(true)}>
          {t('mobileReports.metrics.calculationDetails')}
        </Button>
      </div>
      {isExplaining && <ReportDefinitionsSheet onClose={() => setExplaining(false)} />}
    </>
  );
}
