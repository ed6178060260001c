// The records behind the figures, one list at a time.
import { type ReactNode, useEffect, useState } from 'react';
import { recordCountForms } from '../../accounting/report/report-unit-forms';
import type { SalesHistoryRow } from '../../accounting/report/sales-history-rows';
import { formatCount } from '../../domain/format/numbers';
import { useLocale } from '../../ui/LocaleProvider';
import { ListLoadingState } from '../../ui/loading';
import { TabPanel } from '../../ui/TabStrip';
import { useText } from '../../ui/use-text';
import type { StockSnapshot } from './loading/build-stock-snapshot';
import type { OwnerReport } from './loading/use-owner-report';
import type { ReportDetailTabKey } from './summary/detail-tabs';
import { ExpensesSection, type ExpensesSectionProps } from './tabs/ExpensesSection';
import { MovementsSection } from './tabs/MovementsSection';
import { detailTabsId, ReportDetailTabs } from './tabs/ReportDetailTabs';
import { SalesSection } from './tabs/SalesSection';
import { SettlementsSection } from './tabs/SettlementsSection';
import { StockAlertsSection } from './tabs/StockAlertsSection';
import { TopVariantsSection } from './tabs/TopVariantsSection';
import { type ReportsTextKey, translateReportsText } from './texts/reports-texts';

/** More sales than this are written out after the tab has opened. */
const salesRowsDeferralThreshold = 300;

export interface ReportDetailsProps extends Pick<ExpensesSectionProps, 'onRequestDeleteExpense'> {
  report: OwnerReport;
  stock: StockSnapshot | null;
  /** The goods are always those of the whole business. */
  isOfWholeBusiness: boolean;
  getSalesRows: () => readonly SalesHistoryRow[];
  tab: ReportDetailTabKey;
  onTabChange: (tab: ReportDetailTabKey) => void;
  onRequestVoidSale: (saleId: string) => void;
}

export function ReportDetails(props: ReportDetailsProps) {
  const { report, stock, tab, onTabChange } = props;
  return (
    <>
      <ReportDetailTabs report={report} stock={stock} activeKey={tab} onChange={onTabChange} />
      <TabPanel id={detailTabsId} value={tab}>
        {detailLists[tab](props)}
      </TabPanel>
    </>
  );
}

const detailLists: Record<ReportDetailTabKey, (props: ReportDetailsProps) => ReactNode> = {
  sales: (props) => <PeriodSales {...props} />,
  settlements: ({ report }) => <SettlementsSection rows={report.settlementCustomerRows} />,
  expenses: ({ report, onRequestDeleteExpense }) => (
    <ExpensesSection {...report} onRequestDeleteExpense={onRequestDeleteExpense} />
  ),
  products: ({ report }) => (
    <TopVariantsSection totalSoldQuantity={report.totalSoldQuantity} rows={report.topSoldVariants} />
  ),
  movements: ({ stock }) =>
    stock ? (
      <MovementsSection {...stock} />
    ) : (
      <StockLoadingState title="mobileReports.state.movementsTitle" />
    ),
  stock: ({ stock, isOfWholeBusiness }) =>
    stock ? (
      <StockAlertsSection {...stock} isWiderThanReport={!isOfWholeBusiness} />
    ) : (
      <StockLoadingState title="mobileReports.state.stockTitle" />
    ),
};

function StockLoadingState({ title }: { title: ReportsTextKey }) {
  const t = useText(translateReportsText);
  return <ListLoadingState title={t(title)} detail={t('mobileReports.snapshot.loading')} rows={3} />;
}

function PeriodSales({ report: { salesRowCount }, getSalesRows, onRequestVoidSale }: ReportDetailsProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const isLong = salesRowCount > salesRowsDeferralThreshold;
  const isWrittenOut = useHasBeenDrawn() || !isLong;
  if (isWrittenOut) return <SalesSection salesRows={getSalesRows()} onRequestVoidSale={onRequestVoidSale} />;
  return (
    <ListLoadingState
      title={t('mobileReports.state.salesRowsTitle')}
      detail={t('mobileReports.state.salesRowsDetail', {
        count: formatCount(salesRowCount, locale, recordCountForms),
      })}
    />
  );
}

/** What comes in later changes the list in place: whoever is searching in it keeps his place. */
function useHasBeenDrawn(): boolean {
  const [isDrawn, setDrawn] = useState(false);
  useEffect(() => {
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => setDrawn(true));
    });
    return () => cancelAnimationFrame(frame);
  }, []);
  return isDrawn;
}
