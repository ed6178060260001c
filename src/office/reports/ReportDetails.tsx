// The records behind the figures, one list at a time.
import type { ReactNode } from 'react';
import { recordCountForms } from '../../accounting/report/report-unit-forms';
import type { MovementFigures } from '../../accounting/report/stock-figures';
import { formatCount } from '../../domain/format/numbers';
import { useLocale } from '../../ui/LocaleProvider';
import { ListLoadingState } from '../../ui/loading';
import { TabPanel } from '../../ui/TabStrip';
import { useText } from '../../ui/use-text';
import type { StockSnapshot } from './loading/load-stock-snapshot';
import type { OwnerReport } from './loading/use-owner-report';
import type { SalesHistory } from './loading/use-sales-history';
import type { ReportDetailTabKey } from './summary/detail-tabs';
import { ExpensesSection, type ExpensesSectionProps } from './tabs/ExpensesSection';
import { MovementsSection } from './tabs/MovementsSection';
import { detailTabsId, ReportDetailTabs } from './tabs/ReportDetailTabs';
import { SalesSection } from './tabs/SalesSection';
import { SettlementsSection } from './tabs/SettlementsSection';
import { StockAlertsSection } from './tabs/StockAlertsSection';
import { TopVariantsSection } from './tabs/TopVariantsSection';
import { type ReportsTextKey, translateReportsText } from './texts/reports-texts';

export interface ReportDetailsProps extends Pick<ExpensesSectionProps, 'onRequestDeleteExpense'> {
  report: OwnerReport;
  stock: StockSnapshot | null;
  movements: MovementFigures | null;
  /** The goods are always those of the whole business. */
  isOfWholeBusiness: boolean;
  sales: SalesHistory;
  tab: ReportDetailTabKey;
  onTabChange: (tab: ReportDetailTabKey) => void;
  onRequestVoidSale: (saleId: string) => void;
}

export function ReportDetails(props: ReportDetailsProps) {
  const { report, stock, movements, tab, onTabChange } = props;
  return (
    <>
      <ReportDetailTabs
        report={report}
        stock={stock}
        movements={movements}
        activeKey={tab}
        onChange={onTabChange}
      />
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
  products: ({ report: { totalSoldQuantity, topSoldVariants } }) =>
    topSoldVariants ? (
      <TopVariantsSection totalSoldQuantity={totalSoldQuantity} rows={topSoldVariants} />
    ) : (
      <StockLoadingState title="mobileReports.state.soldTitle" />
    ),
  movements: ({ movements }) =>
    movements ? (
      <MovementsSection {...movements} />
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

function PeriodSales({
  report: { salesRowCount },
  sales: { getRows, ...sales },
  onRequestVoidSale,
}: ReportDetailsProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  if (getRows) {
    return <SalesSection {...sales} salesRows={getRows()} onRequestVoidSale={onRequestVoidSale} />;
  }
  return (
    <ListLoadingState
      title={t('mobileReports.state.salesRowsTitle')}
      detail={t('mobileReports.state.salesRowsDetail', {
        count: formatCount(salesRowCount, locale, recordCountForms),
      })}
    />
  );
}
